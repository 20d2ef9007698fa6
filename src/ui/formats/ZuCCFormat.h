#pragma once

#include "base/Types.h"

#include <QObject>

/// A value as people read it. The unit begins with a blank unless the format is compressed.
struct cValueUnitStrings {
    QString value;
    QString units;

    bool operator==(const cValueUnitStrings &) const = default;
};

/// How a raw word is shown: what it stands for, with how many decimals, and whether its unit follows without a blank.
class cZuCCFormat : public QObject {
    Q_OBJECT

public:
    /// QML may set any number.
    enum eZuCCType : int {
        NO_UNITS = 0,
        GAIN_OFFSET_DB = 1,
        PADDED_GAIN_OFFSET_DB = 2,
        GAIN_OFFSET_DB_FORCE_ZERO = 3,
        GAIN_OFFSET_DB_NO_UNITS = 4,
        GAIN_OFFSET_DB_SUB_40 = 5,
        TIME_SEC = 6,
        TIME_SEC_INVERTED = 7,
        TIME_SEC_DOUBLED = 8,
        FREQ_HZ = 9,
        FREQ_HZ_COMPACT = 10,
        DELAY_TIME_SAMPLES = 11,
        TEMP_C = 12,
        TEMP_F = 13,
        DOUBLED_VALUE = 14,
        DONT_INTERPRET = 15,
        TIME_8_DOT_8_SECONDS = 16,
        RAW_DIVIDED_10 = 17,
        RAW_DIVIDED_100 = 18,
        RAW_DIVIDED_1000 = 19,
        RAW_DIVIDED_10000 = 20,
        RAW_PLUS_1 = 21,
        RAW_OFFSET = 22,
        RAW_OFFSET_DIVIDED_10 = 23,
        RAW_OFFSET_DIVIDED_100 = 24,
        RAW_HEX = 25,
        RAW_HEX_SHIFTED_1 = 26,
        DERIVED_TYPE = 27,
        PERCENTAGE = 28,
    };
    Q_ENUM(eZuCCType)

    enum eZuCCTypeDecimalPlaces : int {
        NO_DECIMAL_PLACES = 0,
        ONE_DECIMAL_PLACE = 1,
        TWO_DECIMAL_PLACES = 2,
        THREE_DECIMAL_PLACES = 3,
        FOUR_DECIMAL_PLACES = 4,
    };
    Q_ENUM(eZuCCTypeDecimalPlaces)

private:
    Q_PROPERTY(eZuCCType zuCCType MEMBER mType)
    Q_PROPERTY(eZuCCTypeDecimalPlaces decimalPlaces MEMBER mDecimalPlaces)
    Q_PROPERTY(bool compressUnits MEMBER mCompressUnits)

public:
    explicit cZuCCFormat(eZuCCType Type = NO_UNITS, eZuCCTypeDecimalPlaces DecimalPlaces = NO_DECIMAL_PLACES,
                         bool CompressUnits = false)
        : mType(Type), mDecimalPlaces(DecimalPlaces), mCompressUnits(CompressUnits)
    {
    }

    /// The exponent is an offset in 1/256 dB, and only PADDED_GAIN_OFFSET_DB adds it.
    static cValueUnitStrings InterpretValue(UWORD Value, double Exponent, eZuCCType Type,
                                            eZuCCTypeDecimalPlaces DecimalPlaces, bool CompressUnits);
    virtual cValueUnitStrings InterpretValue(UWORD Value, double Exponent) const
    {
        return InterpretValue(Value, Exponent, mType, mDecimalPlaces, mCompressUnits);
    }

    Q_INVOKABLE QString interpretValue(UWORD Value, double Exponent, eZuCCType Type) const
    {
        return InterpretValue(Value, Exponent, Type, mDecimalPlaces, mCompressUnits).value;
    }
    Q_INVOKABLE QString interpretUnits(UWORD Value, double Exponent, eZuCCType Type) const
    {
        return InterpretValue(Value, Exponent, Type, mDecimalPlaces, mCompressUnits).units;
    }
    Q_INVOKABLE QString interpretValue(UWORD Value, double Exponent = 1.0) const
    {
        return InterpretValue(Value, Exponent).value;
    }
    Q_INVOKABLE QString interpretUnits(UWORD Value, double Exponent = 1.0) const
    {
        return InterpretValue(Value, Exponent).units;
    }

private:
    eZuCCType mType;
    eZuCCTypeDecimalPlaces mDecimalPlaces;
    bool mCompressUnits;
};

/// The rounding and the frequency texts of the formats, also for texts without one. Decimals outside 0 to 4 leave the
/// number as it is.
namespace ZuCCValueInterpreter {

/// Towards zero, so that a level never reads higher than it is.
double Truncate(int DecimalPlaces, double Number);
/// Halves away from zero.
double RoundAndTruncate(int DecimalPlaces, double Number);

cValueUnitStrings GetFrequencyStrings(double Frequency, bool CompressUnits);
/// With a "k" for kilohertz, and one decimal less.
cValueUnitStrings GetCompactFrequencyStrings(double Frequency, bool CompressUnits);
/// For a scale: "100", "1.23k".
QString GetFrequencyString(double Frequency, bool WholeNumbers);
/// For a scale: "+3", "0", "-128".
QString GetOffsetGainString(UWORD Value, float Scale);

} // namespace ZuCCValueInterpreter
