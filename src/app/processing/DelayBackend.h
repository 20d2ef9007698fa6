#pragma once

#include "BlockBackend.h"

#include "model/protocol/Delay.h"

/// The delay of an input, a zone or a crossover way.
class cDelayBackend : public cBlockBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, bypassDriver, nDelay::BYPASS)
    HUB_PARAMETER(mHub, valueDriver, nDelay::DELAY)

public:
    cDelayBackend(cPageContext &Context, sPlace Place) : cBlockBackend(Context, nDelay::BLOCKS[Place], Place) { }
};
