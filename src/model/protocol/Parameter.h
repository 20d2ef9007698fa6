#pragma once

#include "base/Convert.h"

#include <optional>

/// The kinds of parameters that unit objects have. The kind says how a value travels, which row it makes in the unit's
/// table (Setting) and which driver a page gets for it (HUB_PARAMETER). Ranges bind the user's hand; the unit keeps
/// what it is sent.

/// A byte, 0 or 1.
struct sFlagParameter {
    UWORD mId;
    bool mDefault = false;
    bool mInverted = false;

    /// For a control that shows the opposite of what the unit holds: "bypass" for "enable".
    constexpr sFlagParameter Inverted() const { return {mId, mDefault, !mInverted}; }
};

/// A byte: a choice or a small number.
struct sByteParameter {
    UWORD mId;
    UBYTE mDefault = 0;
};

/// A word in a range: a time, a frequency, a position.
struct sWordParameter {
    UWORD mId;
    UWORD mMin = 0;
    UWORD mMax = 0xFFFF;
    UWORD mDefault = 0;
    /// At the bottom the word is 0 instead of the minimum: off.
    bool mZeroAtMin = false;
    /// Above the top the word is 0: infinite.
    bool mZeroInfAtMax = false;
};

struct sSignedParameter {
    UWORD mId;
    SWORD mMin = -0x8000;
    SWORD mMax = 0x7FFF;
    SWORD mDefault = 0;
};

/// Four bytes. Pages have no driver for it.
struct sLongParameter {
    UWORD mId;
    SLONG mDefault = 0;
};

inline constexpr double dB_OFF = GAIN_OFF / 256.0;
inline constexpr double dB_HIGHEST = 0x7FFF / 256.0;

constexpr GAIN GainOf(double dB)
{
    return GAIN(dB * 256);
}

/// As a gain travels: 0x8000 is 0 dB, 0 is off.
constexpr UWORD GainWordOf(double dB)
{
    return dB <= dB_OFF ? 0 : UWORD(GainOf(dB) + 0x8000);
}

/// What std::log2 is not: a constant.
constexpr double Log2(double Value)
{
    double Result = 0;
    for (; Value >= 2; Value /= 2)
        ++Result;
    for (; Value < 1; Value *= 2)
        --Result;
    for (double Bit = 0.5; Bit > 1e-12; Bit /= 2) {
        Value *= Value;
        if (Value >= 2) {
            Value /= 2;
            Result += Bit;
        }
    }
    return Result;
}

/// As a frequency travels: the nearest word. That of 1000 Hz is a little lower and reads "1000 Hz"; 1000.1 has the
/// first one that reads "1.00 kHz".
constexpr UWORD FrequencyWordOf(double Hertz)
{
    using namespace nWordScale;
    return UWORD(CODES_PER_OCTAVE * Log2(Hertz / LOWEST_FREQUENCY) + 0.5);
}

/// As a time travels: the last word that is not longer.
constexpr UWORD TimeWordOf(double Milliseconds)
{
    using namespace nWordScale;
    return UWORD(LOG10_OF_2 * Log2(Milliseconds / 1000 / SHORTEST_TIME) / DECADES_PER_TIME_STEP + 1);
}

/// A gain word. Its figures are given in dB.
struct sGainParameter {
    UWORD mId;
    double mMin = dB_OFF;
    double mMax = dB_HIGHEST;
    double mDefault = 0;
    /// At the bottom it is off, as a fader is.
    bool mZeroAtMin = false;

    /// The same parameter in words.
    constexpr sWordParameter AsWord() const
    {
        return {mId, GainWordOf(mMin), GainWordOf(mMax), GainWordOf(mDefault), mZeroAtMin};
    }
};

/// Latin-1 with a terminating 0.
struct sTextParameter {
    UWORD mId;
    /// The letters that the unit keeps.
    int mLength = 0;
};

/// Several numbers: tItem is UBYTE, UWORD or SWORD.
template <class tItem>
struct sListParameter {
    UWORD mId;
    int mCount = 0;
};

/// A level in 1/256 dB that a metering repeater tells again and again.
struct sMeterParameter {
    UWORD mId;
    /// Where its bar begins, in dB; it ends at 0.
    double mBottom = -48;
    /// Its object answers who asks for the present value, and then tells those of its own process only of changes.
    bool mSync = true;
};

/// The range that the unit gives another parameter: two words and the flag "zero at minimum". It is only told.
struct sRangeParameter {
    UWORD mId;
};

/// A record with a field list of its own, or an event without data. Hubs have no driver for it.
struct sRecordParameter {
    UWORD mId;
};

/// One parameter for each channel, band or the like: FADER[Input] is a parameter of its kind.
template <class tParameter>
struct sIndexed {
    tParameter mFirst;
    int mCount;
    /// From one number to the next.
    int mStep = 1;

    constexpr tParameter operator[](int Index) const
    {
        tParameter Parameter = mFirst;
        Parameter.mId = UWORD(mFirst.mId + Index * mStep);
        return Parameter;
    }

    /// None when the number is not one of these.
    constexpr std::optional<int> IndexOf(UWORD Id) const
    {
        const int Offset = Id - mFirst.mId;
        if (Offset < 0 || Offset % mStep != 0 || Offset / mStep >= mCount)
            return {};
        return Offset / mStep;
    }
};

struct sGridCell {
    int mRow;
    int mColumn;
};

/// One parameter for each cell of a matrix, numbered row by row: SEND[Input][Zone].
template <class tParameter>
struct sGrid {
    tParameter mFirst;
    int mRows;
    int mColumns;

    constexpr sIndexed<tParameter> operator[](int Row) const
    {
        return {sIndexed<tParameter>{mFirst, mRows, mColumns}[Row], mColumns};
    }

    /// None when the number is not one of these.
    constexpr std::optional<sGridCell> CellOf(UWORD Id) const
    {
        const int Offset = Id - mFirst.mId;
        if (Offset < 0 || Offset >= mRows * mColumns)
            return {};
        return sGridCell{Offset / mColumns, Offset % mColumns};
    }
};
