/*
 * Remembers an LED's state, hands incoming states to the driver and gives the present one to new
 * links.
 */
#include "LEDObject.h"

void cLEDObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_LED_STATE) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    UBYTE State = 0;
    if (!Message.GetValues(State))
        return;
    // Others hear only of changes, while the driver is written every time.
    if (State != mState)
        InformOtherObjects(Message);
    mState = State;
    mDriver.WriteLed(State);
}

void cLEDObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == M_LED_STATE)
        SendValues(ConnectionId, Handle, DestinationMethod, mState);
    else
        ERR_TRACE("Method undefined at this level");
}
