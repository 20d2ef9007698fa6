#pragma once

#include "Object.h"

#include <QObject>

namespace nPEQ {
Q_NAMESPACE

/// What a band of an equaliser, a side-chain filter or a crossover does, as unit and pages know it. Two neighbouring
/// bands of the same cut, an even one and the odd one behind it, make one steeper filter.
enum eParametricEqType : UBYTE {
    PEQ_BELL = 0,
    PEQ_BELL_CONSTANT_Q = 1,
    PEQ_LFSHELF = 2,
    PEQ_HFSHELF = 3,
    PEQ_LPASS_BUTT_12 = 4,
    PEQ_LPASS_BUTT_18 = 5,
    PEQ_LPASS_BUTT_24 = 6,
    PEQ_LPASS_LWR_12 = 7,
    PEQ_LPASS_LWR_24 = 8,
    PEQ_LPASS_1ST_ORDER = 9,
    PEQ_HPASS_BUTT_12 = 10,
    PEQ_HPASS_BUTT_18 = 11,
    PEQ_HPASS_BUTT_24 = 12,
    PEQ_HPASS_LWR_12 = 13,
    PEQ_HPASS_LWR_24 = 14,
    PEQ_HPASS_1ST_ORDER = 15,
    PEQ_NOTCH = 16,
    PEQ_LOW_CONTOUR = 17,
    PEQ_HIGH_CONTOUR = 18,
};
Q_ENUM_NS(eParametricEqType)

/// The Qs of a cut's two sections; 0 for one of first order.
struct sCut {
    double mEvenQ;
    double mOddQ;
    /// The even section alone is the filter.
    bool mSingle;
};

constexpr bool IsCut(int Type)
{
    return Type >= PEQ_LPASS_BUTT_12 && Type <= PEQ_HPASS_1ST_ORDER;
}

inline constexpr double BUTTERWORTH_Q = 0.707106781187;

/// In the order of the types: low-passes, then high-passes.
inline constexpr sCut CUTS[] = {
    {BUTTERWORTH_Q, BUTTERWORTH_Q, true},    // Butterworth, 12 dB per octave
    {1.0, 0, false},                         // 18 dB
    {0.541196100146, 1.306562964876, false}, // 24 dB
    {0, 0, false},                           // Linkwitz-Riley, 12 dB
    {BUTTERWORTH_Q, BUTTERWORTH_Q, false},   // 24 dB
    {0, 0, true},                            // first order
};

constexpr const sCut &CutOf(int Type)
{
    return CUTS[(Type - PEQ_LPASS_BUTT_12) % std::size(CUTS)];
}

} // namespace nPEQ

/// The parametric equaliser of an input, a zone or a crossover way, and the second one that zones and ways can have in
/// place of their graphic equaliser.
namespace nParametricEQ {

inline constexpr int BANDS = 8;
inline constexpr UWORD LOWEST_FREQUENCY = FrequencyWordOf(20);
inline constexpr UWORD HIGHEST_FREQUENCY = FrequencyWordOf(20000);

inline constexpr sBlock OF_INPUT{"Parametric EQ, Input Channel ", 62};
inline constexpr sBlock OF_ZONE{"Parametric EQ, Zone ", 62, "Parametric EQ, Zone Channel "};
/// A way's equaliser makes the way's cuts: pages edit it through nXOver.
inline constexpr sBlock OF_WAY{"Parametric EQ, XOver Zone ", 62, nullptr};
inline constexpr sBlocks BLOCKS{OF_INPUT, OF_ZONE, OF_WAY};

inline constexpr sBlock SECOND_OF_ZONE{"GEQ-PEQ, Zone ", 62, "Second Parametric EQ, Zone Channel "};
inline constexpr sBlock SECOND_OF_WAY{"GEQ-PEQ, XOver Zone ", 62, "Second Parametric EQ,, XOver "};
inline constexpr sBlocks SECOND_BLOCKS{.mOfZone = SECOND_OF_ZONE, .mOfWay = SECOND_OF_WAY};

// Between an equaliser, which has only these three, and its intermediate.
/// One band with its section; it can't be read.
inline constexpr sRecordParameter ONE_BAND{0x1000};
inline constexpr sRecordParameter ALL_BANDS{0x1001};
inline constexpr sFlagParameter STORED_BYPASS{0x1002};

// Between the intermediate and the pages. With fewer bands the rows move together.
inline constexpr sFlagParameter BYPASS{0x1003};
/// Only set: the unit does not tell it.
inline constexpr sFlagParameter FULL_FREQUENCY_RANGE{0x1005};
inline constexpr sIndexed<sGainParameter> BAND_GAIN{{.mId = 0x1006, .mMin = -15, .mMax = 15}, BANDS};
inline constexpr sIndexed<sWordParameter> BAND_FREQUENCY{{0x100E, LOWEST_FREQUENCY, HIGHEST_FREQUENCY}, BANDS};
/// Q in 1/256.
inline constexpr sIndexed<sWordParameter> BAND_WIDTH{{.mId = 0x1016, .mMin = 128, .mMax = 1536}, BANDS};
/// An nPEQ::eParametricEqType.
inline constexpr sIndexed<sByteParameter> BAND_TYPE{{0x101E}, BANDS};
inline constexpr sIndexed<sFlagParameter> BAND_BYPASS{{0x1026}, BANDS};
inline constexpr sIndexed<sRangeParameter> FREQUENCY_RANGE{{0x102E}, BANDS};
inline constexpr sIndexed<sRangeParameter> WIDTH_RANGE{{0x1036}, BANDS};

} // namespace nParametricEQ
