#pragma once

#include "AudioClockBackend.h"
#include "AudioPlaybackBackend.h"
#include "DateTimeUIManager.h"
#include "PSUStatusBackend.h"
#include "SSLMIDIBackend.h"

/// The backends of the unit's services, in the order of making.
struct sServiceBackends {
    cPageContext &mContext;

    cAudioClockBackend mAudioClock{mContext};
    cPSUStatusBackend mPSUStatus{mContext};
    cAudioPlaybackBackend mAudioPlayback{mContext};
    cDateTimeUIManager mDateTime{mContext};
    cSSLMIDIBackend mSSLMIDI{mContext};
};
