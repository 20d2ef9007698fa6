#pragma once

#include "ui/drivers/NetObjectHolder.h"
#include "widgets/controls/SwitchControlWidget.h"
#include "zunet/controls/SwitchObject.h"
#include "zunet/objects/CrossingEdits.h"

/// The base of the drivers below widgets and list boxes that hold one byte.
using tSwitchObjectHolder = cNetObjectHolder<cSwitchBaseDriver, cEditedObject<cSwitchObject>>;

/// Lets a switch control and a one-byte parameter follow each other. The control is changed only on the GUI thread.
/// A value that the control cannot show stays the parameter's until the user switches.
class cSwitchWidgetDriver : public tSwitchObjectHolder {
    Q_OBJECT

public:
    /// Without a control the driver holds the value itself.
    cSwitchWidgetDriver(cSwitchControl *Control, const std::string &Name, QObject *Parent = nullptr);
    ~cSwitchWidgetDriver() override { DestroyDriver(); }

    /// As if the user had switched.
    void SetSwitchValue(UBYTE Value);

    UBYTE ReadSwitch() override;
    void WriteSwitch(UBYTE Value) override;

signals:
    /// Comes for every value from the network.
    void Pressed(UBYTE Pressed);
    /// Comes for values that differ from the one before.
    void StateChanged(UBYTE Value);

private:
    static constexpr int NONE = -1;

    UBYTE ControlState() const { return mControl ? mControl->GetState() : mOwnValue.load(); }
    void ShowIncoming();

    cSwitchControl *const mControl;
    std::atomic<UBYTE> mOwnValue = 0;
    /// What the network has sent and the control does not show yet.
    std::atomic<int> mIncoming = NONE;
    /// Any other state of the control is the user's doing.
    std::atomic<UBYTE> mShown;
    /// Under the poll lock.
    UBYTE mValue;
};

/// Binds a switch widget to a parameter. It is a child of the widget, and deletes the driver as soon as the widget
/// begins to go.
class cSwitchControlDriverWrapper : public QObject {
    Q_OBJECT

public:
    cSwitchControlDriverWrapper(cSwitchControlWidget *Widget, const std::string &Name);

    /// Both ways.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Sync = true);

signals:
    void Pressed(UBYTE Pressed);

private:
    std::unique_ptr<cSwitchWidgetDriver> mDriver;
};
