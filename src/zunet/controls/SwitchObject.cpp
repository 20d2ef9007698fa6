/*
 * Carries a switch's value between its driver and the net objects that follow it. A value that
 * comes by message goes to the driver and on to the others, while the tick polls the driver and
 * reports changes. Both paths keep the last known value in mValue.
 */
#include "SwitchObject.h"

cSwitchObject::cSwitchObject(const std::string &Name, cSwitchBaseDriver &Driver, bool Scan)
    : cNetObject(Name, 2, Scan), mDriver(Driver)
{
}

void cSwitchObject::SetValue(UBYTE Value)
{
    mDriver.WriteSwitch(Value);
    mValue = Value;
}

void cSwitchObject::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_SWITCH_VALUE:
        if (UBYTE Value = 0; Message.GetValues(Value)) {
            SetValue(Value);
            // Leaves out the sender, which has the value already.
            InformOtherObjects(Message);
        }
        break;
    case M_SWITCH_DELTA:
        if (SWORD Delta = 0; Message.GetValues(Delta))
            mDriver.WriteSwitchDelta(Delta);
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cSwitchObject::ActionTick()
{
    const UBYTE Value = mDriver.ReadSwitch();
    const bool Changed = Value != mValue;
    mValue = Value;
    if (Changed && !mFirstTick)
        InformEverybody(M_SWITCH_VALUE, mValue);
    mFirstTick = false;
}

void cSwitchObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod != M_SWITCH_VALUE) {
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    // Someone may subscribe before the first tick; without this reading the initial 0 would be
    // sent.
    if (mFirstTick)
        ActionTick();
    SendValues(ConnectionId, Handle, DestinationMethod, mValue);
}
