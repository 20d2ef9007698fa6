#pragma once

#include "NonLinearLookup.h"

/// The fader law: gain words of the positions 0 (off) to 255 (+10 dB). Position 196 is 0 dB.
class cFaderLookup : public cNonLinearLookup {
public:
    explicit cFaderLookup(UBYTE TopIndex);
};
