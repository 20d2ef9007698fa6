/*
 * Keeps one input's gain position and its AMM, and tells the pages when either changes. The
 * manager sets both values.
 */
#include "AMMInputBackend.h"

#include "InputChannelBackend.h"

cAMMInputBackend::cAMMInputBackend(cParamHub &Hub, cInputChannelBackend &Channel, int Input)
    : mHub(Hub), mInput(Input), mChannel(&Channel)
{
    SetOutputGain(0);
    Channel.SetAMMInput(this);
}

void cAMMInputBackend::SetOutputGain(int Gain)
{
    constexpr int BOTTOM = GainOf(-60);
    constexpr int TOP = GainOf(10);
    // Gains outside the range are clamped, so BOTTOM and below give 0, TOP and above give 1.
    const float Position = float(std::clamp(Gain, BOTTOM, TOP) - BOTTOM) / (TOP - BOTTOM);
    if (std::exchange(mOutputGain, Position) != Position)
        emit outputGainZeroToOneChanged();
}

void cAMMInputBackend::SetPresence(int AMM)
{
    if (AMM == mPresence)
        return;
    // Must happen before mPresence changes, since BypassOfAMM() finds the driver by it. The
    // input's own switch stays connected; the unique connection below keeps it from being
    // connected twice.
    if (mPresence != NO_AMM)
        BypassOfAMM()->disconnect(this);
    mPresence = AMM;
    if (mPresence != NO_AMM) {
        for (const cParamHubDriver *Switch : {BypassOfAMM(), onDriver()})
            connect(Switch, &cParamHubDriver::valueChanged, this, &cAMMInputBackend::bypassedChanged,
                    Qt::UniqueConnection);
    }
    emit ammPresenceChanged();
    emit bypassedChanged();
}
