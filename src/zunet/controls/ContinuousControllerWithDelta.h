#pragma once

#include "ContinuousController.h"
#include "ContinuousControllerWithDeltaDriver.h"

/// The net object of a continuous control that has movements, too.
class cContinuousControllerWithDelta : public cContinuousController {
public:
    cContinuousControllerWithDelta(const std::string &Name, cContinuousControllerWithDeltaDriver &Driver);
    ~cContinuousControllerWithDelta() override { Unregister(); }

    void UseSlowDeltaGeneration() { mSlowDelta = true; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

private:
    void ReportDelta();

    cContinuousControllerWithDeltaDriver &mDriver;
    std::atomic<bool> mSlowDelta = false;
    /// In slow mode: what the last tick found and has not reported. 0 for nothing.
    SWORD mPendingDelta = 0;
};
