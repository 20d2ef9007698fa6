#pragma once

#include "AudioClockBackend.h"
#include "AudioPlaybackBackend.h"
#include "DateTimeUIManager.h"
#include "EmailNotificationBackend.h"
#include "PortBBackend.h"
#include "PSUStatusBackend.h"
#include "SSLMIDIBackend.h"
#include "TetherPortBackend.h"

/// The backends of the unit's services, in the order of making.
struct sServiceBackends {
    cPageContext &mContext;

    cAudioClockBackend mAudioClock{mContext};
    cPSUStatusBackend mPSUStatus{mContext};
    cPortBBackend mPortB{mContext};
    cTetherPortBackend mTether{mContext};
    cAudioPlaybackBackend mAudioPlayback{mContext};
    cDateTimeUIManager mDateTime{mContext};
    cEmailNotificationBackend mEmail{mContext};
    cSSLMIDIBackend mSSLMIDI{mContext};
};
