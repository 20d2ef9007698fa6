/*
 * Connects a QML control with the manager of external controllers and shows QML whether it is
 * taken. Requests go to the manager or out as signals, and answers come in through the slots,
 * which change the state kept in cExternalControlState. The hooks of that state are overridden
 * here as signals, or turned into one by LookChanged.
 */
#pragma once

#include "widgets/external/ExternalControlState.h"

/// The base of the backends of QML controls that an external controller can take over.
class cQMLUserControl : public QObject, public cExternalControlState {
    Q_OBJECT
    Q_PROPERTY(bool displayAsConnected READ IsDisplayedAsConnected NOTIFY displayAsConnectedChanged)

public:
    explicit cQMLUserControl(const cControlData &Data, QObject *Parent = nullptr)
        : QObject(Parent), cExternalControlState(Data.mFlags), mManager(Data.mManager)
    {
    }
    // By now the members of derived classes are gone, so receivers may use the pointer to forget
    // this control but not to call into the derived part.
    ~cQMLUserControl() override { SignalDeletion(); }
    void SignalDeletion() { emit AboutToBeDeleted(); }

public slots:
    void ConnectedToExternalControl() { SetConnected(true); }
    void DisconnectedFromExternalControl() { SetConnected(false); }
    void DisplayAsConnectedToExternalControl() { SetDisplayed(true); }
    void DisplayAsDisconnectedFromExternalControl() { SetDisplayed(false); }
    void PublicToggleConnection() { AskToToggle(); }
    void PublicRequestConnection() { AskToConnect(); }
    void PublicRequestDisconnection() { AskToDisconnect(); }
    /// Nothing without a manager or a name.
    void RequestToggleExternalControl(const std::string &ObjectName, UWORD ValueParameter, UWORD RangeParameter,
                                      cExternalControllerManagerBase::eControlType ControlType)
    {
        // A connected control is released whatever the arguments say, even with an empty name.
        if (IsControlConnected())
            Detach();
        else if (mManager && !ObjectName.empty())
            mManager->ConnectWidget(this, ObjectName, ValueParameter, RangeParameter, ControlType);
    }

signals:
    void displayAsConnectedChanged(bool arg);
    void AboutToBeDeleted();
    // These override virtual functions of the state. Being signals, they get their bodies from
    // moc.
    void ConnectionChanged(bool ConnectedToExternalControl) override;
    void ToggleConnection() override;
    void ConnectionRequested() override;
    void DisconnectionRequested() override;

protected:
    // Only asks the manager. The connected state is left alone here;
    // DisconnectedFromExternalControl is a slot that clears it.
    void Detach()
    {
        if (mManager)
            mManager->DisconnectWidget(this);
    }

    // Not owned. The QPointer reads as null once the manager is destroyed, hence the checks before
    // each use.
    const QPointer<cExternalControllerManagerBase> mManager;

private:
    void LookChanged(bool Displayed) override { emit displayAsConnectedChanged(Displayed); }
};
