/*
 * Binds user controls to continuous controller parameters, either by absolute value or by relative
 * steps. Each constructor first tells the external controller which parameter to use, and the
 * concrete classes then create the net object. The delayed variant also watches its control on
 * every tick and reports an edit only when the value has come to rest. Values that arrive by
 * WriteControllerValue() are recorded there as already rested.
 */
#include "UserControlCCDrivers.h"

namespace {

constexpr int HOLD_TICKS = 50;

class cDelayedContinuousControllerWithDelta : public cContinuousControllerWithDelta {
public:
    cDelayedContinuousControllerWithDelta(const std::string &Name, cUserControlDelayedCCDeltaDriverQObject &Driver)
        : cContinuousControllerWithDelta(Name, Driver), mDriver(Driver)
    {
    }

    void ActionTick() override
    {
        // Runs before the base's tick, so that a value that comes to rest now is already stored
        // when that tick runs.
        mDriver.WatchControl();
        cContinuousControllerWithDelta::ActionTick();
    }

private:
    cUserControlDelayedCCDeltaDriverQObject &mDriver;
};

using tDelayedObject = cEditedObject<cDelayedContinuousControllerWithDelta>;

} // namespace

cUserControlCCDriverQObject::cUserControlCCDriverQObject(const sUserControlBinding &Binding,
                                                         const sControllerRange &Range)
    : cUserControlCCDriver(Binding, Range)
{
    SetExternalControllerParams(Binding.mControl, Binding.mName, Binding.mManager, M_CONTINUOUS_CONTROLLER_VALUE,
                                M_CONTINUOUS_CONTROLLER_RANGE, cExternalControllerManagerBase::CONTROL_ABSOLUTE);
    CreateObject<cContinuousController>(Binding.mName, *this);
}

// Creates no net object: the derived classes choose its type, with or without the delay.
cUserControlCCDeltaDriver::cUserControlCCDeltaDriver(const sUserControlBinding &Binding, const sControllerRange &Range)
    : cUserControlCCDriver(Binding, Range)
{
    SetExternalControllerParams(Binding.mControl, Binding.mName, Binding.mManager, M_CONTINUOUS_CONTROLLER_DELTA, 0,
                                cExternalControllerManagerBase::CONTROL_RELATIVE);
}

void cUserControlCCDeltaDriver::WriteControllerDelta(SWORD Delta)
{
    // Moves from the control's present position and stores without PositionChanged, so a step from
    // the network is not taken for the user's.
    mControl.UpdateToPos(mDeltaLaw.Move(Range(), mControl.GetPosition(), Delta));
}

cUserControlCCDeltaDriverQObject::cUserControlCCDeltaDriverQObject(const sUserControlBinding &Binding,
                                                                   const sControllerRange &Range)
    : cUserControlCCDeltaDriver(Binding, Range)
{
    CreateObject<cContinuousControllerWithDelta>(Binding.mName, *this);
}

cUserControlDelayedCCDeltaDriverQObject::cUserControlDelayedCCDeltaDriverQObject(const sUserControlBinding &Binding,
                                                                                 const sControllerRange &Range)
    : cUserControlCCDeltaDriver(Binding, Range), mLastValue(GetInterpretedValue()), mRestedValue(mLastValue)
{
    CreateAudioObject<tDelayedObject>(Binding.mName, *this);
}

void cUserControlDelayedCCDeltaDriverQObject::WriteControllerValue(UWORD Value)
{
    cUserControlCCDeltaDriver::WriteControllerValue(Value);
    // Reads the value back instead of keeping the argument, because WatchControl() compares with
    // what the control yields. A difference between the two would look like a move.
    mRestedValue = mLastValue = cUserControlCCDeltaDriver::ReadControllerValue();
}

void cUserControlDelayedCCDeltaDriverQObject::WatchControl()
{
    const UWORD Value = cUserControlCCDeltaDriver::ReadControllerValue();
    // Each change starts the count again at 50. If the last change is seen on tick 100, ticks 101
    // to 150 count down and the value rests on tick 150. The count then stays at 0, so the edit is
    // reported once.
    if (std::exchange(mLastValue, Value) != Value) {
        mTicksToHold = HOLD_TICKS;
    } else if (mTicksToHold > 0 && --mTicksToHold == 0) {
        mRestedValue = Value;
        // Needs no null check, as the call comes from that object's own ActionTick().
        AudioObject<tDelayedObject>()->Edited();
    }
}
