#pragma once

#include "base/Types.h"

#include <QObject>

#include <string>

/// Attaches one control at a time to a hardware controller. A control is any object with the slots
/// ConnectedToExternalControl() and DisconnectedFromExternalControl().
class cExternalControllerManagerBase : public QObject {
    Q_OBJECT

public:
    /// Whether the controller gives positions or movements.
    enum eControlType : int { CONTROL_ABSOLUTE, CONTROL_RELATIVE };

    /// The path of the controller's net object.
    virtual std::string GetControllerPath() const = 0;

    QObject *GetCurrentWidget() const { return mWidget; }
    void DisconnectCurrentWidget() { DisconnectWidget(mWidget); }
    /// Forgets the control without a signal. Its links end with its net object.
    void WidgetDriverDeleted(QObject *Widget);

public slots:
    /// Detaches the present control first. A range parameter of 0 is none.
    virtual void ConnectWidget(QObject *Object, const std::string &ObjectName, UWORD ValueParameter,
                               UWORD RangeParameter, eControlType ControlType);
    /// Does nothing for a control that is not the attached one.
    virtual void DisconnectWidget(QObject *Object);

signals:
    void ConnectedToExternalControlSignal();
    void DisconnectedFromExternalControlSignal();

private:
    void QueueLinks(bool Remove) const;

    QObject *mWidget = nullptr;
    std::string mObjectName;
    UWORD mValueParameter = 0;
    UWORD mRangeParameter = 0;
    UWORD mControllerParameter = 0;
    std::vector<QMetaObject::Connection> mConnections;
};
