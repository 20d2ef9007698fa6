#pragma once

#include "base/Types.h"

/// Positions of a pan or balance control, from left to right, as two gains.
class cPanLookup {
public:
    static constexpr UBYTE RIGHTMOST = 74;

    /// A position beyond the right end leaves a trace and the gains as they are.
    static void GetPanGains(GAIN &Left, GAIN &Right, UBYTE Position);
    static void GetBalanceGains(GAIN &Left, GAIN &Right, UBYTE Position);
};
