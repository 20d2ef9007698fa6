#pragma once

#include "OutputPolarityBackend.h"

#include "app/channels/ChannelBackends.h"

/// The backends of the routing pages, in the order of making.
struct sRoutingBackends {
    cPageContext &mContext;
    sChannelBackends &mChannels;

    cOutputPolarityBackend mOutputPolarity{mContext};
};
