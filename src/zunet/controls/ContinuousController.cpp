/*
 * Keeps a control's driver and the objects linked to it in step. Incoming messages are written to
 * the driver and then passed on; the other way round, ActionTick() polls the driver and reports
 * what has changed. The two paths meet in mLastValue, which holds the last value read from the
 * driver, so a value that came by message is not reported again as a movement.
 */
#include "ContinuousController.h"

namespace {

constexpr UBYTE LEVEL_TYPE = 0xFF;

UBYTE LevelTypeByte(const sControllerRange &Range)
{
    return Range.mLevelType ? LEVEL_TYPE : 0;
}

} // namespace

// The default of 4 matches the methods from M_CONTINUOUS_CONTROLLER_VALUE to
// M_CONTINUOUS_CONTROLLER_FADER_NULL. A class that also handles the delta passes 5.
cContinuousController::cContinuousController(const std::string &Name, cContinuousControllerDriver &Driver,
                                             UWORD NumberOfParameters)
    : cNetObject(Name, NumberOfParameters, true), mDriver(Driver)
{
}

void cContinuousController::PostContinuousControllerValue(UWORD Value)
{
    const sControllerRange Range = mDriver.Range();
    const UWORD Limited = Range.ClampValue(Value);
    if (Limited != Value)
        ERR_TRACE("PostCCValue provided out of range value. Min:%d, Max:%d, Val:%d, \"%s\"", Range.mMinimum,
                  Range.mMaximum, Value, GetName());
    SendToMyself(M_CONTINUOUS_CONTROLLER_VALUE, Limited);
}

void cContinuousController::PostContinuousControllerRangeAndValue(UWORD Minimum, UWORD Maximum, UWORD Value)
{
    const UWORD Limited = sControllerRange{Minimum, Maximum}.ClampValue(Value);
    if (Limited != Value)
        ERR_TRACE("PostContinuousControllerRangeAndValue provided out of range values. Min:%d, Max:%d, Val:%d", Minimum,
                  Maximum, Value);
    // The level type stays as the driver has it. This message sets limits and value together; the
    // next one reports the value under its own method.
    SendToMyself(M_CONTINUOUS_CONTROLLER_RANGE, Minimum, Maximum, LevelTypeByte(mDriver.Range()), Limited);
    SendToMyself(M_CONTINUOUS_CONTROLLER_VALUE, Limited);
}

void cContinuousController::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_CONTINUOUS_CONTROLLER_VALUE:
        if (UWORD Value = 0; Message.GetValues(Value)) {
            WriteValue(Value);
            InformOtherObjects(Message);
        }
        break;
    case M_CONTINUOUS_CONTROLLER_TOUCHED:
        ERR_TRACE("M_CONTINUOUS_CONTROLLER_TOUCHED - is read only");
        break;
    case M_CONTINUOUS_CONTROLLER_RANGE:
        if (ContinuousControllerRange(Message))
            InformOtherObjects(Message);
        break;
    case M_CONTINUOUS_CONTROLLER_FADER_NULL:
        if (UBYTE FaderNULL = 0; Message.GetValues(FaderNULL)) {
            mDriver.WriteControllerFaderNULL(FaderNULL != 0);
            InformOtherObjects(Message);
        }
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

bool cContinuousController::ContinuousControllerRange(const cZuNetMessage &Message)
{
    UWORD Minimum = 0;
    UWORD Maximum = 0;
    UBYTE LevelType = 0;
    // Without a value in the message the control keeps its last one, moved into the new range: 900
    // becomes 500 when the range is 0 to 500.
    UWORD Value = mLastValue;
    // Two words and a byte take 5 bytes, a further word makes 7.
    const bool HasValue = Message.mLength > 6;
    if (HasValue ? !Message.GetValues(Minimum, Maximum, LevelType, Value)
                 : !Message.GetValues(Minimum, Maximum, LevelType))
        return false;
    // Equal limits are accepted: the range then holds a single value.
    if (Maximum < Minimum) {
        ERR_TRACE("ControllerRangeUpper = %d, is lower than ControllerRangeLower = %d", Maximum, Minimum);
        return true;
    }
    // The range goes first, so that the driver has its new limits when the value arrives.
    mDriver.WriteControllerRange(Minimum, Maximum, LevelType != 0);
    WriteValue(sControllerRange{Minimum, Maximum}.ClampValue(Value));
    return true;
}

void cContinuousController::WriteValue(UWORD Value)
{
    mDriver.WriteControllerValue(Value);
    // The driver may settle on another value than it was given. If it makes 512 of 700, then 512
    // is kept, and the next tick sees no movement.
    mLastValue = mDriver.ReadControllerValue();
}

void cContinuousController::ActionTick()
{
    const UWORD Value = mDriver.ReadControllerValue();
    const bool Touched = mDriver.ReadControllerTouched();
    const bool Moved = Value != mLastValue;
    const bool TouchedChanged = Touched != mLastTouched;
    mLastValue = Value;
    mLastTouched = Touched;
    // The first tick only records where the control stands. The initial 0 and false never came
    // from the driver, so a difference from them is no movement.
    if (Moved && !mFirstTick)
        InformEverybody(M_CONTINUOUS_CONTROLLER_VALUE, mLastValue);
    if (TouchedChanged && !mFirstTick)
        InformEverybody(M_CONTINUOUS_CONTROLLER_TOUCHED, mLastTouched);
    mFirstTick = false;
}

// A link made before the first tick has that tick done here. The call names this class, so a
// derived ActionTick() does not run and use up a movement.
void cContinuousController::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                            UWORD SourceMethod)
{
    // Nothing has been read from the driver yet.
    if (mFirstTick)
        cContinuousController::ActionTick();
    switch (SourceMethod) {
    case M_CONTINUOUS_CONTROLLER_VALUE:
        SendValues(ConnectionId, Handle, DestinationMethod, mLastValue);
        break;
    case M_CONTINUOUS_CONTROLLER_TOUCHED:
        SendValues(ConnectionId, Handle, DestinationMethod, mLastTouched);
        break;
    case M_CONTINUOUS_CONTROLLER_RANGE: {
        const sControllerRange Range = mDriver.Range();
        // No value is sent along, so a controller at the other end keeps its own, limited to this
        // range.
        SendValues(ConnectionId, Handle, DestinationMethod, Range.mMinimum, Range.mMaximum, LevelTypeByte(Range));
        break;
    }
    default:
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}
