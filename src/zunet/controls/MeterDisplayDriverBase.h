#pragma once

#include "AudioDriver.h"

/// How a meter follows its level. Steps are gains per update.
struct sMeterBallistics {
    static constexpr SWORD INSTANT_ATTACK = 32767;
    static constexpr SWORD INSTANT_DECAY = GAIN_OFF;

    SWORD mAttackStep = INSTANT_ATTACK;
    SWORD mDecayStep = INSTANT_DECAY;
    bool mPeakHold = false;
    /// How many updates a peak is held for.
    UBYTE mPeakHoldTime = 0;
};

/// A display of a level and its peak, both in 1/256 dB. Its net object is a cMeterNet.
class cMeterDisplayDriverBase : public cAudioDriver {
public:
    /// With a name it makes the net object at once: build under a cPollLock.
    cMeterDisplayDriverBase(const std::string &Name, const sMeterBallistics &Ballistics);
    ~cMeterDisplayDriverBase() override { DestroyAudioObject(); }

    /// Messages to the net object change them.
    sMeterBallistics &Ballistics() { return mBallistics; }

    /// Called by the net object.
    virtual void NewMeterValueLog(SWORD Level, SWORD Peak) = 0;
    virtual void WriteMeterFlag(bool) { }

private:
    sMeterBallistics mBallistics;
};
