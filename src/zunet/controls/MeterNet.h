#pragma once

#include "MeterDisplayDriverBase.h"

enum eMeterMethod : UWORD {
    /// Level, snap byte: the display moves towards the level.
    M_METER_VALUE = PARAMETER_BASE,
    /// Display, peak: both are shown as they are.
    M_METER_VALUE_NO_BALLISTICS,
    M_METER_ATTACK_STEP,
    M_METER_DECAY_STEP,
    M_METER_PEAK_HOLD_TIME,
    M_METER_PEAK_HOLD_ENABLED,
    M_METER_FLAG,
};

/// The net object of a meter. It has no present value to give: link to it without sync.
class cMeterNet : public cNetObject {
public:
    cMeterNet(const std::string &Name, cMeterDisplayDriverBase &Driver) : cNetObject(Name, 7), mDriver(Driver) { }
    ~cMeterNet() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    bool Apply(const cZuNetMessage &Message);
    void MoveTowards(SWORD Level);

    cMeterDisplayDriverBase &mDriver;
    SWORD mDisplay = GAIN_OFF;
    SWORD mPeak = GAIN_OFF;
    UBYTE mPeakHoldCounter = 0;
    /// The next level is shown at once.
    bool mSnap = true;
};
