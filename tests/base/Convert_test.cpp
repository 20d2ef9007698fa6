/*
 * Checks the conversions of booleans, gains, frequencies and times to and from bytes and words,
 * with tables of pairs that include the ends of the ranges and values outside them. Codes for
 * frequencies and times are logarithmic; they are cut, not rounded, and wrap when a positive value
 * is too small.
 */
#include "ErrorTraces.h"

#include "base/Convert.h"

#include <gtest/gtest.h>

namespace {

TEST(Convert, BooleansAreOneAndZero)
{
    EXPECT_FALSE(UBYTEToBool(BoolToUBYTE(false)));
    EXPECT_EQ(1, BoolToUBYTE(true));
    EXPECT_TRUE(UBYTEToBool(1));
    ExpectErrorTrace("Bad conversion to boolean for UBYTE with value 0xAB");
    EXPECT_TRUE(UBYTEToBool(0xAB));
}

TEST(Convert, GainWordsAreExcess32768)
{
    const struct {
        UWORD mWord;
        GAIN mGain;
    } Cases[] = {{0, GAIN_OFF}, {1, -32767}, {0x7F00, -256}, {0x8000, 0}, {0x8100, 256}, {0xFFFF, 32767}};
    for (const auto &[Word, Gain] : Cases) {
        EXPECT_EQ(Gain, UWORDToGain(Word));
        // For word 1 one way is enough: nothing here promises that -32767 becomes 1 again.
        if (Word != 1)
            EXPECT_EQ(Word, GainToUWORD(Gain));
    }
    EXPECT_EQ(0, GainToUWORD(-32768));
}

TEST(Convert, FrequenciesHave4608CodesForEachOctave)
{
    const struct {
        UWORD mWord;
        double mFrequency;
    } Frequencies[] = {{0, 4}, {4608, 8}, {10699, 19.9987}, {56622, 20000.67}, {65535, 76438}};
    for (const auto &[Word, Frequency] : Frequencies)
        EXPECT_NEAR(Frequency, UWORDToFreq(Word), Frequency * 1e-5);

    // 20000 gives 4608 * log2(20000 / 4) = 56621.8, cut to 56621. 2 lies an octave below code 0,
    // so -4608 wraps to 60928.
    const struct {
        double mFrequency;
        UWORD mWord;
    } Words[] = {{20, 10699}, {1000, 36706}, {20000, 56621}, {2, 60928}, {0, 0}, {-1, 0}};
    for (const auto &[Frequency, Word] : Words)
        EXPECT_EQ(Word, FreqToUWORD(Frequency)) << Frequency;
}

TEST(Convert, TimesHave11StepsOf65536thsOfADecade)
{
    const struct {
        UWORD mWord;
        double mTime;
    } Times[] = {{0, 0}, {1, 0.000001}, {35747, 0.99965}, {35748, 1.00004}, {65535, 99922.7}};
    for (const auto &[Word, Time] : Times)
        EXPECT_NEAR(Time, UWORDToTime(Word), Time * 1e-5);

    // Word 0 is kept for no time, so 0.000001 is word 1. A tenth of it gives 1 - 65536 / 11 =
    // -5956.8, cut to -5956, which wraps to 59580.
    const struct {
        double mTime;
        UWORD mWord;
    } Words[] = {{0, 0}, {0.000001, 1}, {0.001, 17874}, {1, 35747}, {0.0000001, 59580}, {-1, 0}};
    for (const auto &[Time, Word] : Words)
        EXPECT_EQ(Word, TimeToUWORD(Time)) << Time;
}

} // namespace
