/*
 * Keeps whether a control is connected apart from whether it looks so, and reports changes of
 * either through virtual hooks. The Ask methods only filter requests; the connected state itself
 * changes in SetConnected().
 */
#include "ExternalControlState.h"

void cExternalControlState::SetExternalControlSuspended(bool Suspended)
{
    mSuspended = Suspended;
    // This is only a request: mConnected stays true until SetConnected(false) is called.
    if (Suspended && mConnected)
        DisconnectionRequested();
}

bool cExternalControlState::LooksConnectedWhileDragged() const
{
    return mFlags.testFlag(cControlData::CONNECTED_LOOK_WHILE_DRAGGED) && !IsExternalControllable();
}

void cExternalControlState::SetConnected(bool Connected)
{
    if (Connected == mConnected)
        return;
    mConnected = Connected;
    SetDisplayed(Connected);
    ConnectionChanged(Connected);
}

void cExternalControlState::SetDisplayed(bool Displayed)
{
    // A veto by MayDisplayAsConnected() blocks only turning the look on; it can still be turned
    // off.
    if (Displayed == mDisplayed || (Displayed && !MayDisplayAsConnected()))
        return;
    mDisplayed = Displayed;
    LookChanged(Displayed);
}

void cExternalControlState::AskToToggle()
{
    if (IsExternalControllable() && !mSuspended && !(mDontToggle && mConnected))
        ToggleConnection();
}

void cExternalControlState::AskToConnect()
{
    if (IsExternalControllable() && !mSuspended)
        ConnectionRequested();
}

void cExternalControlState::AskToDisconnect()
{
    // Not held back by mSuspended, or a suspended control could not be let go.
    if (IsExternalControllable())
        DisconnectionRequested();
}
