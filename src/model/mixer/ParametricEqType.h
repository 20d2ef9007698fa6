#pragma once

#include "base/Types.h"

namespace nPEQ {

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

} // namespace nPEQ
