#pragma once

#include "ui/formats/ZuCCFormat.h"
#include "widgets/external/ExternalControllerManagerBase.h"

#include <QPointer>

#include <atomic>

class cUserControl;

/// What value displays listen to.
class cValueInterpreterQObject : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;
    /// Emits the present texts.
    virtual void Broadcast() = 0;

signals:
    void ValueTextChanged(const QString &ValueText);
    void UnitsTextChanged(const QString &UnitsText);
    void ValueChanged();
};

/// Turns a control's raw value into texts, always on its own thread, and takes the control's wishes to the manager of
/// the external controller.
class cZuCCValueInterpreterQObject : public cValueInterpreterQObject {
    Q_OBJECT

public:
    /// Formats outlive the interpreter.
    cZuCCValueInterpreterQObject(UWORD Value, const cZuCCFormat *Format, QObject *Parent = nullptr);
    ~cZuCCValueInterpreterQObject() override;

    void Broadcast() override;
    UWORD GetInterpretedValue() const { return mValue; }

    /// Any thread.
    void EmitInterpretedValue(UWORD Value);
    void SetFormat(const cZuCCFormat *Format) { Request(mFormat, Format); }
    void SetExponent(double Exponent) { Request(mExponent, Exponent); }

    /// Nothing without a manager. The control outlives the interpreter; one that an external controller can take is no
    /// longer dragged.
    void SetExternalControllerParams(cUserControl *Control, const std::string &ObjectName,
                                     cExternalControllerManagerBase *Manager, UWORD ValueParameter,
                                     UWORD RangeParameter, cExternalControllerManagerBase::eControlType ControlType);

public slots:
    void ToggleConnection();
    void ConnectionRequested();
    void DisconnectionRequested();

private:
    template <class tValue>
    void Request(tValue &Member, tValue Value)
    {
        const auto Change = [this, &Member, Value] {
            if (std::exchange(Member, Value) != Value)
                Broadcast();
        };
        QMetaObject::invokeMethod(this, Change, Qt::QueuedConnection);
    }

    UWORD mValue;
    std::atomic<UWORD> mRequestedValue;
    const cZuCCFormat *mFormat;
    double mExponent = 1.0;

    cUserControl *mControl = nullptr;
    QPointer<cExternalControllerManagerBase> mManager;
    std::string mObjectName;
    UWORD mValueParameter = 0;
    UWORD mRangeParameter = 0;
    cExternalControllerManagerBase::eControlType mControlType = {};
};
