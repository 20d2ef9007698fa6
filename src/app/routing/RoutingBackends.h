#pragma once

#include "AssignGridBackend.h"
#include "IOGridBackend.h"
#include "SceneCrossfadeBackend.h"

#include "app/channels/ChannelBackends.h"

/// The backends of the routing pages, in the order of making.
struct sRoutingBackends {
    cPageContext &mContext;
    sChannelBackends &mChannels;

    cAssignGridBackend mAssignGrid{mContext, mChannels.mAssigns};
    cSceneCrossfadeBackend mCrossfades{mContext, mChannels.mAssigns};
    cIOGridBackend mIOGrid{mContext};
};
