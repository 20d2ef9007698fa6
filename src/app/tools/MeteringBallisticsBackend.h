#pragma once

#include "app/hub/HubBackend.h"
#include "model/protocol/Metering.h"
#include "ui/drivers/AdaptingDrivers.h"

class cPageContext;
struct sChannelBackends;

/// The step by which meters move with each reading, as the time word of what they then take for 40 dB.
class cMeterTimeDriver : public cAdaptingCCDriver {
public:
    cMeterTimeDriver(cParamHubCCDriver &Step, QObject *Parent);

    int networkValue() const override;
    void setNetworkValue(int Time) override;

private:
    int StepOf(int Time) const;

    cParamHubCCDriver &mStep;
    /// Steps are coarser than times. It is shown as long as it is the present step's.
    int mTime = 0;
};

/// How fast meters rise and fall. It keeps the application's metering repeater in step with the unit's, and edits that.
class cMeteringBallisticsBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, attackDriver, nMetering::ATTACK)
    HUB_PARAMETER(mHub, decayDriver, nMetering::DECAY)
    HUB_PARAMETER(mHub, peakHoldDriver, nMetering::PEAK_HOLD)
    Q_PROPERTY(QObject *attackTimeDriver MEMBER mAttackTime CONSTANT)
    Q_PROPERTY(QObject *decayTimeDriver MEMBER mDecayTime CONSTANT)
    /// The input or zone whose meter the page shows.
    Q_PROPERTY(QObject *exampleChannelBackend READ exampleChannelBackend NOTIFY exampleChannelBackendChanged)

public:
    cMeteringBallisticsBackend(cPageContext &Context, sChannelBackends &Channels);

    QObject *exampleChannelBackend() const;
    Q_INVOKABLE QObject *createMeterSourceSelection();
    Q_INVOKABLE void gridItemChosen(int GridType, int Channel, int Kind);
    Q_INVOKABLE void peakHoldReset() { Command(nMetering::PEAK_RESET.mId); }
    Q_INVOKABLE void reset() { Command(M_ALL_COPY_DEFAULT_TO_CURRENT_STORE); }

    cMeterTimeDriver *const mAttackTime = new cMeterTimeDriver(*attackDriver, this);
    cMeterTimeDriver *const mDecayTime = new cMeterTimeDriver(*decayDriver, this);

signals:
    void exampleChannelBackendChanged();

private:
    void Command(UWORD Method);
    /// The first input stands in for a channel that is gone, and a pair for its right half.
    void ShowExample(sPlace Place);

    cPageContext &mContext;
    sChannelBackends &mChannels;
    sPlace mExample;
};
