#pragma once

#include "InputChannels.h"

/// The backends of inputs, zones and groups, in the order of making.
struct sChannelBackends {
    cPageContext &mContext;

    cInputChannels mInputs{mContext};
};
