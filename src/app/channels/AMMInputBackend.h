/*
 * Presents one input's mixer settings along with two values that the manager supplies: its AMM and
 * its output gain. Whether it is bypassed is not stored but worked out from the presence and two
 * switches, so bypassedChanged has to follow a change of any of these three.
 */
#pragma once

#include "app/hub/OnDemand.h"
#include "model/protocol/AutoMicMixer.h"

class cInputChannelBackend;

/// What the automatic mic mixers do with one input.
class cAMMInputBackend : public cQObjectCppOwned {
    Q_OBJECT

    cParamHub &mHub;
    // Selects this input's entry in each parameter array below.
    const int mInput;

    HUB_ON_DEMAND(mHub, onDriver, nAutoMicMixer::INPUT_ON[mInput])
    HUB_ON_DEMAND(mHub, soloDriver, nAutoMicMixer::SOLO[mInput])
    HUB_ON_DEMAND(mHub, chairDriver, nAutoMicMixer::CHAIR[mInput])
    HUB_ON_DEMAND(mHub, priorityLevelDriver, nAutoMicMixer::PRIORITY[mInput])
    Q_PROPERTY(QObject *inputChannelBackend MEMBER mChannel CONSTANT)
    /// From -60 to +10 dB.
    Q_PROPERTY(float outputGainZeroToOne READ outputGainZeroToOne NOTIFY outputGainZeroToOneChanged)
    /// The index of its AMM, or NO_AMM.
    Q_PROPERTY(int ammPresence READ ammPresence NOTIFY ammPresenceChanged)
    /// No AMM works on it.
    Q_PROPERTY(bool bypassed READ bypassed NOTIFY bypassedChanged)

public:
    static constexpr int NO_AMM = -1;

    cAMMInputBackend(cParamHub &Hub, cInputChannelBackend &Channel, int Input);

    float outputGainZeroToOne() const { return mOutputGain; }
    void SetOutputGain(int Gain);
    int ammPresence() const { return mPresence; }
    void SetPresence(int AMM);
    // The presence is tested first because BypassOfAMM() must not be called without an AMM: it
    // would index the array with -1.
    bool bypassed() const { return mPresence == NO_AMM || BypassOfAMM()->value() || !onDriver()->value(); }

signals:
    void outputGainZeroToOneChanged();
    void ammPresenceChanged();
    void bypassedChanged();

private:
    cParamHubBoolDriver *BypassOfAMM() const { return mHub.Driver(nAutoMicMixer::BYPASS[mPresence]); }

    QObject *const mChannel;
    // A position from 0 to 1, not a gain; the constructor sets it to where a gain of 0 lies.
    float mOutputGain = 0;
    int mPresence = NO_AMM;
};
