/*
 * Turns raw controller values into text signals, and passes a control's connection requests to the
 * manager of the external controller. Values may arrive on another thread: an atomic filters out
 * repeats and the change is queued, so that mValue is written and Broadcast() runs on the
 * interpreter's own thread. Requests have no effect until SetExternalControllerParams() has stored
 * a manager, and they test it each time, as the QPointer turns null when the manager goes.
 */
#include "ValueInterpreterQObject.h"

#include "widgets/controls/UserControl.h"

cZuCCValueInterpreterQObject::cZuCCValueInterpreterQObject(UWORD Value, const cZuCCFormat *Format, QObject *Parent)
    : cValueInterpreterQObject(Parent), mValue(Value), mRequestedValue(Value), mFormat(Format)
{
}

cZuCCValueInterpreterQObject::~cZuCCValueInterpreterQObject()
{
    if (!mManager || mManager->GetCurrentWidget() != mControl)
        return;
    // WidgetDriverDeleted() cuts the connections without a signal, so the control has to be told
    // directly.
    mManager->WidgetDriverDeleted(mControl);
    mControl->DisconnectedFromExternalControl();
}

void cZuCCValueInterpreterQObject::Broadcast()
{
    // With DONT_INTERPRET no texts go out, but listeners still learn of the change.
    if (mFormat->property("zuCCType").toInt() != cZuCCFormat::DONT_INTERPRET) {
        const cValueUnitStrings Texts = mFormat->InterpretValue(mValue, mExponent);
        emit ValueTextChanged(Texts.value);
        emit UnitsTextChanged(Texts.units);
    }
    emit ValueChanged();
}

void cZuCCValueInterpreterQObject::EmitInterpretedValue(UWORD Value)
{
    // The exchange compares and stores in one step, so a repeat queues nothing: after a start at
    // 5, the values 5, 7, 7 queue one change. mValue is not read here, because it belongs to the
    // interpreter's thread.
    if (mRequestedValue.exchange(Value) != Value)
        Request(mValue, Value);
}

void cZuCCValueInterpreterQObject::SetExternalControllerParams(cUserControl *Control, const std::string &ObjectName,
                                                               cExternalControllerManagerBase *Manager,
                                                               UWORD ValueParameter, UWORD RangeParameter,
                                                               cExternalControllerManagerBase::eControlType ControlType)
{
    if (!Manager)
        return;
    mControl = Control;
    mObjectName = ObjectName;
    mManager = Manager;
    mValueParameter = ValueParameter;
    mRangeParameter = RangeParameter;
    mControlType = ControlType;
    Control->SetMouseControlSuspended(Control->IsExternalControllable());
    connect(Control, &cUserControl::ToggleConnection, this, &cZuCCValueInterpreterQObject::ToggleConnection);
    connect(Control, &cUserControl::ConnectionRequested, this, &cZuCCValueInterpreterQObject::ConnectionRequested);
    connect(Control, &cUserControl::DisconnectionRequested, this,
            &cZuCCValueInterpreterQObject::DisconnectionRequested);
}

void cZuCCValueInterpreterQObject::ToggleConnection()
{
    // Without a manager this takes the other branch, where ConnectionRequested() tests for it
    // again and does nothing.
    if (mManager && mControl->IsControlConnected())
        DisconnectionRequested();
    else
        ConnectionRequested();
}

void cZuCCValueInterpreterQObject::ConnectionRequested()
{
    if (mManager && !mControl->IsControlConnected())
        mManager->ConnectWidget(mControl, mObjectName, mValueParameter, mRangeParameter, mControlType);
}

void cZuCCValueInterpreterQObject::DisconnectionRequested()
{
    if (mManager)
        mManager->DisconnectWidget(mControl);
}
