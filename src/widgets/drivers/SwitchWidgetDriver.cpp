/*
 * Keeps a switch control and a one-byte value in step without a signal from the control.
 * ReadSwitch() compares the control's state with mShown and takes a difference for the user's
 * switching. WriteSwitch() stores the value at once and queues ShowIncoming() to change the
 * control on its thread. While mIncoming holds a value, the comparison is suspended, since the
 * control still lags behind.
 */
#include "SwitchWidgetDriver.h"

cSwitchWidgetDriver::cSwitchWidgetDriver(cSwitchControl *Control, const std::string &Name, QObject *Parent)
    : cNetObjectHolder(Parent), mControl(Control), mShown(ControlState()), mValue(mShown)
{
    qRegisterMetaType<UBYTE>("UBYTE");
    if (Control)
        Control->SetName(Name.c_str());
    setNetObjectName(QString::fromStdString(Name));
}

void cSwitchWidgetDriver::SetSwitchValue(UBYTE Value)
{
    if (mControl)
        mControl->SetState(Value);
    else
        mOwnValue = Value;
}

UBYTE cSwitchWidgetDriver::ReadSwitch()
{
    if (mIncoming == NONE && ControlState() != mShown) {
        mShown = mValue = ControlState();
        Edited();
    }
    return mValue;
}

void cSwitchWidgetDriver::WriteSwitch(UBYTE Value)
{
    // ReadSwitch() first takes in a switch by the user, so the comparison is with the latest
    // value.
    const bool Changes = Value != ReadSwitch();
    mIncoming = mValue = Value;
    QMetaObject::invokeMethod(this, &cSwitchWidgetDriver::ShowIncoming, Qt::QueuedConnection);
    emit Pressed(Value);
    if (Changes)
        emit StateChanged(Value);
}

void cSwitchWidgetDriver::ShowIncoming()
{
    int Incoming = mIncoming;
    if (Incoming == NONE)
        return;
    SetSwitchValue(UBYTE(Incoming));
    // Must come before mIncoming is cleared, or ReadSwitch() could take the new state for the
    // user's doing.
    mShown = ControlState();
    // A value that has come meanwhile stays for its own call.
    mIncoming.compare_exchange_strong(Incoming, NONE);
}

// The driver gets no parent, so the unique_ptr alone owns it. It is null once the widget has
// announced its end, hence the check in Link().
cSwitchControlDriverWrapper::cSwitchControlDriverWrapper(cSwitchControlWidget *Widget, const std::string &Name)
    : QObject(Widget), mDriver(std::make_unique<cSwitchWidgetDriver>(Widget, Name))
{
    connect(mDriver.get(), &cSwitchWidgetDriver::Pressed, this, &cSwitchControlDriverWrapper::Pressed);
    connect(Widget, &cSwitchControlWidget::AboutToBeDeleted, this, [this] { mDriver.reset(); });
}

void cSwitchControlDriverWrapper::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Sync)
{
    if (mDriver)
        mDriver->Link(Path, Parameter, Remove, Sync);
}
