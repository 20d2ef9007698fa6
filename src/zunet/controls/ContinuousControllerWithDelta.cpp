/*
 * Adds movements to the continuous controller: delta messages go to the driver and on to other
 * objects, and a tick reports the driver's movement before the base class looks at value and
 * touch.
 */
#include "ContinuousControllerWithDelta.h"

cContinuousControllerWithDelta::cContinuousControllerWithDelta(const std::string &Name,
                                                               cContinuousControllerWithDeltaDriver &Driver)
    : cContinuousController(Name, Driver, 5), mDriver(Driver)
{
}

void cContinuousControllerWithDelta::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_CONTINUOUS_CONTROLLER_DELTA) {
        cContinuousController::EntrypointMessage(Message);
        return;
    }
    if (SWORD Delta = 0; Message.GetValues(Delta)) {
        mDriver.WriteControllerDelta(Delta);
        InformOtherObjects(Message);
    }
}

void cContinuousControllerWithDelta::ActionTick()
{
    ReportDelta();
    cContinuousController::ActionTick();
}

void cContinuousControllerWithDelta::ReportDelta()
{
    SWORD Delta = mDriver.ReadControllerDelta();
    // In slow mode a movement waits for the next tick: 3 and then 2 are reported once, as 5. A
    // pending 0 means that nothing waits.
    if (mSlowDelta && mPendingDelta == 0) {
        mPendingDelta = Delta;
        return;
    }
    Delta = SWORD(Delta + mPendingDelta);
    mPendingDelta = 0;
    if (Delta != 0)
        InformEverybody(M_CONTINUOUS_CONTROLLER_DELTA, Delta);
}
