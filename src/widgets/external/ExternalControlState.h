#pragma once

#include "ControlData.h"

/// Whether an external controller has a control, and whether the control looks so. Widgets and QML backends share these
/// rules, and implement the requests as their signals.
class cExternalControlState {
public:
    bool IsExternalControllable() const { return mFlags.testFlag(cControlData::EXTERNAL_CONTROLLABLE); }
    bool IsControlConnected() const { return mConnected; }
    bool IsDisplayedAsConnected() const { return mDisplayed; }

    /// A toggle then connects, but does not disconnect.
    void SetDontToggleConnection(bool DontToggle) { mDontToggle = DontToggle; }
    /// A suspended control asks to be disconnected, and for no connection.
    void SetExternalControlSuspended(bool Suspended);

protected:
    explicit cExternalControlState(QFlags<cControlData::ControlFlags> Flags) : mFlags(Flags) { }
    virtual ~cExternalControlState() = default;

    bool LooksConnectedWhileDragged() const;
    void SetConnected(bool Connected);
    void SetDisplayed(bool Displayed);
    void AskToToggle();
    void AskToConnect();
    void AskToDisconnect();

private:
    virtual bool MayDisplayAsConnected() const { return true; }
    virtual void LookChanged(bool Displayed) = 0;
    virtual void ToggleConnection() = 0;
    virtual void ConnectionRequested() = 0;
    virtual void DisconnectionRequested() = 0;
    virtual void ConnectionChanged(bool ConnectedToExternalControl) = 0;

    const QFlags<cControlData::ControlFlags> mFlags;
    bool mConnected = false;
    bool mDisplayed = false;
    bool mSuspended = false;
    bool mDontToggle = false;
};
