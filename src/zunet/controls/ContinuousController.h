#pragma once

#include "ContinuousControllerDriver.h"

enum eContinuousControllerMethod : UWORD {
    M_CONTINUOUS_CONTROLLER_VALUE = PARAMETER_BASE,
    /// Whether somebody holds the control. Read only.
    M_CONTINUOUS_CONTROLLER_TOUCHED,
    /// Minimum, maximum, level-type byte, and a value if the sender likes.
    M_CONTINUOUS_CONTROLLER_RANGE,
    M_CONTINUOUS_CONTROLLER_FADER_NULL,
    /// A movement, of controls that have no position.
    M_CONTINUOUS_CONTROLLER_DELTA,
};

/// The net object of a continuous control.
class cContinuousController : public cNetObject {
public:
    cContinuousController(const std::string &Name, cContinuousControllerDriver &Driver, UWORD NumberOfParameters = 4);
    ~cContinuousController() override { Unregister(); }

    /// Limit the value to the range, with a trace, and then send it to this object itself.
    void PostContinuousControllerValue(UWORD Value);
    void PostContinuousControllerRangeAndValue(UWORD Minimum, UWORD Maximum, UWORD Value);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    bool ContinuousControllerRange(const cZuNetMessage &Message);
    void WriteValue(UWORD Value);

    cContinuousControllerDriver &mDriver;
    UWORD mLastValue = 0;
    bool mLastTouched = false;
    bool mFirstTick = true;
};
