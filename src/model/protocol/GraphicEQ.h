#pragma once

#include "Object.h"

/// How the bands of a graphic equaliser sound together.
enum eGraphicEQType : UBYTE {
    GEQ_CONSTANT_Q = 0,
    GEQ_NON_CONSTANT_Q = 1,
    GEQ_TIGHT_CONSTANT_Q = 2,
    GEQ_HYBRID = 3,
    /// No graphic equaliser at all: a parametric one works in its place.
    GEQ_PARAMETRIC = 4,
};

/// The graphic equaliser of a zone or a crossover way.
namespace nGraphicEQ {

inline constexpr int BANDS = 28;

inline constexpr sBlock OF_ZONE{"GEQ, Zone ", 61, "GEQ, Zone Channel "};
inline constexpr sBlock OF_WAY{"GEQ, XOver Zone ", 61, "GEQ, XOver "};
inline constexpr sBlocks BLOCKS{.mOfZone = OF_ZONE, .mOfWay = OF_WAY};

// Of the equaliser and of its intermediate.
inline constexpr sFlagParameter BYPASS{0x1000};
/// All that the equaliser holds.
inline constexpr sRecordParameter SETTINGS{0x1001};
inline constexpr sByteParameter TYPE{.mId = 0x1002, .mDefault = GEQ_CONSTANT_Q};
/// Only told, for response graphs: a band's number and the five words of its section.
inline constexpr sRecordParameter SECTION{0x1003};

// Of the intermediate.
/// Only told, always 0: time to draw the response again.
inline constexpr sByteParameter GRAPH_CHANGED{0x1004};
/// A fader and its section, on their way from the left equaliser of a pair to the right one.
inline constexpr sIndexed<sRecordParameter> BAND{{0x1005}, BANDS};
inline constexpr sIndexed<sGainParameter> FADER{{.mId = 0x1021, .mMin = -12, .mMax = 12}, BANDS};

// The equaliser has those two rows one number lower.
inline constexpr sIndexed<sRecordParameter> STORED_BAND{{0x1004}, BANDS};
inline constexpr sIndexed<sGainParameter> STORED_FADER{{0x1020}, BANDS};

} // namespace nGraphicEQ
