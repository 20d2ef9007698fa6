/*
 * Holds the tool backends as members, built on one page context and destroyed in reverse order.
 */
#pragma once

#include "ChromaticMeterBackend.h"
#include "CopyResetBackend.h"
#include "MeteringBallisticsBackend.h"
#include "MonitoringNetObject.h"
#include "RTABackend.h"
#include "SignalGeneratorBackend.h"

/// The backends for listening, measuring and copying, in the order of making.
struct sToolBackends {
    // Both references must stay above the backends: members are initialised in order of
    // declaration, and the initialisers below use them.
    cPageContext &mContext;
    sChannelBackends &mChannels;

    cCopyResetBackend mCopyReset{mContext, mChannels};
    cMonitoringNetObject mMonitoring{mContext};
    cRTABackend mAnalyser{mContext};
    cSignalGeneratorBackend mGenerators{mContext};
    cMeteringBallisticsBackend mBallistics{mContext, mChannels};
    cChromaticMeterBackend mChromaticMeter{mContext};
};
