/*
 * Turns a raw 16-bit word into the number and unit that the user reads. InterpretValue hands the
 * word to Show, which picks a conversion by display type, and Separated then sets the space before
 * the unit. The helpers differ in how they drop digits: Cut goes toward zero, Rounded to the
 * nearest, and Fixed leaves it to Qt's printing. The functions at the end serve callers that have
 * a frequency or a gain instead of a display type.
 */
#include "ZuCCFormat.h"

#include "base/Convert.h"

#include <algorithm>
#include <cmath>

using namespace ZuCCValueInterpreter;

namespace {

/// The word of 0 dB, of 0 degrees, of no offset.
constexpr int ZERO = 0x8000;
constexpr double STEPS_PER_DB = 256.0;

/// What a number of that many decimals is an integer of; 0 for decimals that are left alone.
double PowerOfTen(int DecimalPlaces)
{
    constexpr double POWERS[] = {1.0, 10.0, 100.0, 1000.0, 10000.0};
    return DecimalPlaces >= 0 && DecimalPlaces <= 4 ? POWERS[DecimalPlaces] : 0.0;
}

QString Fixed(double Number, int Decimals)
{
    return QString::number(Number, 'f', Decimals);
}

QString Cut(double Number, int Decimals)
{
    return Fixed(Truncate(Decimals, Number), Decimals);
}

QString Rounded(double Number, int Decimals)
{
    return Fixed(RoundAndTruncate(Decimals, Number), Decimals);
}

// 0x8600 is 1536 steps above ZERO and reads as 6 dB. Raw 0 would come to -128 dB, but it stands
// for off and gets the text instead.
QString Gain(UWORD Raw, int Decimals, const char *Off = "-Inf")
{
    return Raw == 0 ? Off : Cut((Raw - ZERO) / STEPS_PER_DB, Decimals);
}

QString PaddedGain(UWORD Raw, int Decimals, double Exponent)
{
    // The gain is cut before the pad is added, so the pad keeps its fraction until printing.
    // Exponent counts 1/256 dB: -5120 is a pad of -20 dB.
    return Fixed(Truncate(Decimals, UWORDToGain(Raw) / STEPS_PER_DB) + Exponent / STEPS_PER_DB, Decimals);
}

QString GainWithWideZero(UWORD Raw, int Decimals)
{
    // In steps, just under 0.2 dB: 0x8033 reads as 0.0 and not 0.1, while 0x8034 reads as 0.2. Off
    // is far outside this width and still comes out as such.
    constexpr int WIDTH = 51;
    return std::abs(Raw - ZERO) <= WIDTH ? Fixed(0, Decimals) : Gain(Raw, Decimals);
}

QString Hexadecimal(UWORD Raw)
{
    return QStringLiteral("0x%1").arg(Raw, 4, 16, QLatin1Char('0'));
}

/// Three digits and the unit that fits. Unit and decimals change with the code and not with the rounded number, one
/// code before the time itself comes to the next decade.
cValueUnitStrings Time(UWORD Code, int Factor = 1)
{
    struct sUnit {
        double mPerSecond;
        const char *mName;
    };
    constexpr sUnit UNITS[] = {{1e6, "µs"}, {1e3, "ms"}, {1.0, "s"}};
    constexpr double DECADES_PER_CODE = 11.0 / 65536.0;

    // Decades count from 1 µs, three to a unit. Code 32768 gives 5.5, so decade 5: milliseconds
    // without decimals. Code 0 gives microseconds with two. From decade 9 on the unit stays
    // seconds and the decimals stay 0, hence the two limits below.
    const int Decade = int(Code * DECADES_PER_CODE + std::log10(Factor));
    const int Unit = std::min(Decade / 3, 2);
    const int Decimals = std::max(2 - (Decade - 3 * Unit), 0);
    return {Rounded(Factor * UWORDToTime(Code) * UNITS[Unit].mPerSecond, Decimals), UNITS[Unit].mName};
}

cValueUnitStrings FrequencyStrings(double Hertz, int KilohertzDecimals, const char *Kilohertz)
{
    // The unit is chosen before rounding: 999.6 still counts as hertz and reads 1000 Hz, while
    // 1234 reads 1.23 with two decimals.
    if (Hertz >= 1000)
        return {Rounded(Hertz / 1000, KilohertzDecimals), Kilohertz};
    return {Rounded(Hertz, Hertz >= 100 ? 0 : 1), "Hz"};
}

/// A percent sign follows its number at once.
cValueUnitStrings Separated(cValueUnitStrings Strings, bool CompressUnits)
{
    // An empty unit gets no space either, so a bare number has nothing trailing it.
    if (!CompressUnits && !Strings.units.isEmpty() && Strings.units != "%")
        Strings.units.prepend(' ');
    return Strings;
}

/// What a display type makes of a raw word.
cValueUnitStrings Show(cZuCCFormat::eZuCCType Type, UWORD Raw, int Decimals, double Exponent)
{
    const int Offset = Raw - ZERO;
    switch (Type) {
    case cZuCCFormat::GAIN_OFFSET_DB:
        return {Gain(Raw, Decimals), "dB"};
    case cZuCCFormat::PADDED_GAIN_OFFSET_DB:
        return {PaddedGain(Raw, Decimals, Exponent), "dB"};
    case cZuCCFormat::GAIN_OFFSET_DB_FORCE_ZERO:
        return {GainWithWideZero(Raw, Decimals), "dB"};
    case cZuCCFormat::GAIN_OFFSET_DB_NO_UNITS:
        return {Gain(Raw, Decimals), ""};
    case cZuCCFormat::GAIN_OFFSET_DB_SUB_40:
        return {Gain(Raw, Decimals, "<-40"), "dB"};
    case cZuCCFormat::TIME_SEC:
        return Time(Raw);
    case cZuCCFormat::TIME_SEC_INVERTED:
        // The complement turns the scale round: raw 0 shows the time of code 65535.
        return Time(UWORD(~Raw));
    case cZuCCFormat::TIME_SEC_DOUBLED:
        return Time(Raw, 2);
    case cZuCCFormat::FREQ_HZ:
        // Compressed here, because InterpretValue sets the space itself; otherwise there would be
        // two.
        return GetFrequencyStrings(UWORDToFreq(Raw), true);
    case cZuCCFormat::FREQ_HZ_COMPACT:
        return GetCompactFrequencyStrings(UWORDToFreq(Raw), true);
    case cZuCCFormat::DELAY_TIME_SAMPLES:
        return {QString::number(Raw), "S"};
    case cZuCCFormat::TEMP_C:
        return {Cut(Offset / 256.0, Decimals), "°C"};
    case cZuCCFormat::TEMP_F:
        return {Cut(float(Offset / 256.0 * 1.8) + 32.0F, Decimals), "°F"};
    case cZuCCFormat::DOUBLED_VALUE:
        return {QString::number(2 * Raw), ""};
    case cZuCCFormat::TIME_8_DOT_8_SECONDS:
        return {Cut(Raw / 256.0, Decimals), "s"};
    case cZuCCFormat::RAW_DIVIDED_10:
        return {Fixed(Raw / 10.0, Decimals), ""};
    case cZuCCFormat::RAW_DIVIDED_100:
        // Fixed rounds where Cut would not: 1239 with one decimal reads 12.4, not 12.3.
        return {Fixed(Raw / 100.0, Decimals), ""};
    case cZuCCFormat::RAW_DIVIDED_1000:
        return {Fixed(Raw / 1000.0, Decimals), ""};
    case cZuCCFormat::RAW_DIVIDED_10000:
        return {Fixed(Raw / 10000.0, Decimals), ""};
    case cZuCCFormat::RAW_PLUS_1:
        // The sum is an int, so 65535 reads 65536 and does not wrap to 0.
        return {QString::number(Raw + 1), ""};
    case cZuCCFormat::RAW_OFFSET:
        return {QString::number(Offset), ""};
    case cZuCCFormat::RAW_OFFSET_DIVIDED_10:
        return {Fixed(Offset / 10.0, Decimals), ""};
    case cZuCCFormat::RAW_OFFSET_DIVIDED_100:
        return {Fixed(Offset / 100.0, Decimals), ""};
    case cZuCCFormat::RAW_HEX:
        return {Hexadecimal(Raw), ""};
    case cZuCCFormat::RAW_HEX_SHIFTED_1:
        return {Hexadecimal(Raw) + '0', ""};
    case cZuCCFormat::PERCENTAGE:
        return {QString::number(Raw), "%"};
    default:
        return {QString::number(Raw), ""};
    }
}

} // namespace

cValueUnitStrings cZuCCFormat::InterpretValue(UWORD Value, double Exponent, eZuCCType Type,
                                              eZuCCTypeDecimalPlaces DecimalPlaces, bool CompressUnits)
{
    return Separated(Show(Type, Value, DecimalPlaces, Exponent), CompressUnits);
}

double ZuCCValueInterpreter::Truncate(int DecimalPlaces, double Number)
{
    // With one decimal 1.29 becomes 12.9, then 12, then 1.2, and -0.04 becomes a plain 0. Outside
    // 0 to 4 decimals the number passes unchanged.
    const double Power = PowerOfTen(DecimalPlaces);
    // Adding 0 turns the negative zero into the plain one.
    return Power == 0.0 ? Number : std::trunc(Number * Power) / Power + 0.0;
}

double ZuCCValueInterpreter::RoundAndTruncate(int DecimalPlaces, double Number)
{
    const double Power = PowerOfTen(DecimalPlaces);
    // Halves go away from zero: 0.25 with one decimal gives 0.3, and -0.25 gives -0.3.
    return Power == 0.0 ? Number : std::round(Number * Power) / Power + 0.0;
}

cValueUnitStrings ZuCCValueInterpreter::GetFrequencyStrings(double Frequency, bool CompressUnits)
{
    return Separated(FrequencyStrings(Frequency, 2, "kHz"), CompressUnits);
}

cValueUnitStrings ZuCCValueInterpreter::GetCompactFrequencyStrings(double Frequency, bool CompressUnits)
{
    return Separated(FrequencyStrings(Frequency, 1, "k"), CompressUnits);
}

QString ZuCCValueInterpreter::GetFrequencyString(double Frequency, bool WholeNumbers)
{
    if (Frequency >= 1000)
        return Rounded(Frequency / 1000, WholeNumbers ? 0 : 2) + 'k';
    // The limit is 99.95 and not 100, since 99.96 would round up to 100.0; so it reads 100.
    return Rounded(Frequency, WholeNumbers || Frequency >= 99.95 ? 0 : 1);
}

QString ZuCCValueInterpreter::GetOffsetGainString(UWORD Value, float Scale)
{
    // Scale stretches the gain before printing: 6 dB at 0.5 reads +3. A negative number brings its
    // own sign, and 0 gets none.
    const float Decibels = float(Scale * UWORDToGain(Value) / STEPS_PER_DB);
    return (Decibels > 0 ? "+" : "") + Fixed(Decibels, 0);
}
