/*
 * Checks how raw 16-bit words become text for the user. One table pairs a format and a raw word
 * with the expected number and units, which are asked for separately; the second test calls the
 * underlying number functions directly. Many rows sit in pairs on both sides of a limit where the
 * precision, the unit or a special text changes.
 */
#include "ui/formats/ZuCCFormats.h"

#include <gtest/gtest.h>
#include <QVariant>

namespace {

// Only refers to its format, so formats made in the test have to be declared before the table and
// outlive it.
struct sCase {
    const cZuCCFormat &mFormat;
    UWORD mRaw;
    const char *mValue;
    const char *mUnits;
    double mExponent = 1.0;
};

TEST(cZuCCFormatTest, ShowsRawWords)
{
    const cZuCCFormat DoubledTime(cZuCCFormat::TIME_SEC_DOUBLED);
    const cZuCCFormat FahrenheitTenths(cZuCCFormat::TEMP_F, cZuCCFormat::ONE_DECIMAL_PLACE);
    // A type outside the known ones is shown as a plain decimal number without units.
    const cZuCCFormat UnknownType(cZuCCFormat::eZuCCType(40));
    // Gains are (raw - 32768) / 256 dB, cut and not rounded: 1 gives -127.996 and shows "-127.9".
    // The format that forces zero shows "0.0" below 0.2 dB: 51 / 256 is 0.199, 52 / 256 is 0.203.
    // Temperatures use the same scale in °C, so 58368 is 100 °C or 212 °F. Doubled times choose
    // their unit after doubling, which is why milliseconds begin at 16080 and not at 17874.
    const sCase CASES[] = {
        {NO_UNITS_FORMAT, 1234, "1234", ""},
        {UnknownType, 1234, "1234", ""},
        {RAW_PLUS_1_FORMAT, 65535, "65536", ""},
        {DONT_INTERPRET_FORMAT, 5, "5", ""},

        {GAIN_OFFSET_DB_1DP_FORMAT, 0, "-Inf", " dB"},
        {GAIN_OFFSET_DB_1DP_FORMAT, 1, "-127.9", " dB"},
        {GAIN_OFFSET_DB_1DP_FORMAT, 32704, "-0.2", " dB"},
        {GAIN_OFFSET_DB_1DP_FORMAT, 32767, "0.0", " dB"},
        {GAIN_OFFSET_DB_1DP_FORMAT, 65535, "127.9", " dB"},
        {GAIN_OFFSET_DB_2DP_FORMAT, 32704, "-0.25", " dB"},
        {GAIN_OFFSET_DB_COMPRESSED_FORMAT, 33024, "1.0", "dB"},
        {GAIN_OFFSET_DB_NO_UNITS_FORMAT, 0, "-Inf", ""},
        {GAIN_OFFSET_DB_SUB_40_FORMAT, 0, "<-40", " dB"},
        {GAIN_OFFSET_DB_FORCE_ZERO_FORMAT, 0, "-Inf", " dB"},
        {GAIN_OFFSET_DB_FORCE_ZERO_FORMAT, 32716, "-0.2", " dB"},
        {GAIN_OFFSET_DB_FORCE_ZERO_FORMAT, 32717, "0.0", " dB"},
        {GAIN_OFFSET_DB_FORCE_ZERO_FORMAT, 32819, "0.0", " dB"},
        {GAIN_OFFSET_DB_FORCE_ZERO_FORMAT, 32820, "0.2", " dB"},
        {PADDED_GAIN_OFFSET_DB_FORMAT, 33536, "4", " dB", 256},
        {PADDED_GAIN_OFFSET_DB_FORMAT, 0, "-127", " dB", 0},

        {TIME_SEC_FORMAT, 0, "0.00", " µs"},
        {TIME_SEC_FORMAT, 5957, "9.99", " µs"},
        {TIME_SEC_FORMAT, 5958, "10.0", " µs"},
        {TIME_SEC_FORMAT, 17873, "999", " µs"},
        {TIME_SEC_FORMAT, 17874, "1.00", " ms"},
        {TIME_SEC_FORMAT, 23831, "10.00", " ms"},
        {TIME_SEC_FORMAT, 35746, "999", " ms"},
        {TIME_SEC_FORMAT, 35747, "1.00", " s"},
        {TIME_SEC_FORMAT, 65535, "99923", " s"},
        {TIME_SEC_INVERTED_FORMAT, 65535, "0.00", " µs"},
        {DoubledTime, 1, "2.00", " µs"},
        {DoubledTime, 16079, "999", " µs"},
        {DoubledTime, 16080, "1.00", " ms"},
        {DoubledTime, 65535, "199845", " s"},
        {TIME_8_DOT_8_SECONDS_FORMAT, 383, "1.4", " s"},
        {DELAY_TIME_SAMPLES_FORMAT, 480, "480", " S"},

        {FREQ_HZ_FORMAT, 0, "4.0", " Hz"},
        {FREQ_HZ_FORMAT, 21398, "100.0", " Hz"},
        {FREQ_HZ_FORMAT, 21399, "100", " Hz"},
        {FREQ_HZ_FORMAT, 36706, "1000", " Hz"},
        {FREQ_HZ_FORMAT, 36707, "1.00", " kHz"},
        {FREQ_HZ_COMPACT_FORMAT, 56622, "20.0", "k"},

        {TEMP_C_FORMAT, 42240, "37", " °C"},
        {TEMP_F_FORMAT, 58368, "212", " °F"},
        {FahrenheitTenths, 42240, "98.5", " °F"},

        {DOUBLED_VALUE_FORMAT, 65535, "131070", ""},
        {RAW_DIVIDED_10_FORMAT, 1234, "123.4", ""},
        {RAW_DIVIDED_100_FORMAT, 1234, "12.34", ""},
        {RAW_DIVIDED_1000_FORMAT, 1234, "1.234", ""},
        {RAW_DIVIDED_10000_FORMAT, 1234, "0.1234", ""},
        {RAW_OFFSET_FORMAT, 0, "-32768", ""},
        {RAW_OFFSET_DIVIDED_10_FORMAT, 32763, "-0.5", ""},
        {RAW_OFFSET_DIVIDED_100_FORMAT, 32773, "0.05", ""},
        {RAW_HEX_FORMAT, 255, "0x00ff", ""},
        {RAW_HEX_SHIFTED_1_FORMAT, 255, "0x00ff0", ""},
        {PERCENTAGE_FORMAT, 50, "50", "%"},
    };
    for (const sCase &Case : CASES) {
        // A failure in the loop would not tell its row, so the type and raw word are added.
        SCOPED_TRACE(testing::Message() << Case.mFormat.property("zuCCType").toInt() << " of " << Case.mRaw);
        EXPECT_EQ(Case.mFormat.interpretValue(Case.mRaw, Case.mExponent), Case.mValue);
        EXPECT_EQ(Case.mFormat.interpretUnits(Case.mRaw, Case.mExponent), Case.mUnits);
    }
}

TEST(cZuCCFormatTest, ShowsNumbersOfScales)
{
    using namespace ZuCCValueInterpreter;
    // 99.96 would round to "100.0"; the decimal is dropped from there on.
    EXPECT_EQ(GetFrequencyString(99.94, false), "99.9");
    EXPECT_EQ(GetFrequencyString(99.96, false), "100");
    EXPECT_EQ(GetFrequencyString(1234.5, false), "1.23k");
    EXPECT_EQ(GetFrequencyString(1234.5, true), "1k");
    // 33024 is +1 and is multiplied by 3. Zero carries no sign, and raw 0 is -128 here, not
    // "-Inf".
    EXPECT_EQ(GetOffsetGainString(33024, 3), "+3");
    EXPECT_EQ(GetOffsetGainString(32768, 1), "0");
    EXPECT_EQ(GetOffsetGainString(0, 1), "-128");
}

} // namespace
