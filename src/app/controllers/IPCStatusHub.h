#pragma once

#include "FrontPanelBackend.h"
#include "IPCUnitManager.h"

#include "ui/lists/QQmlObjectListModel.h"

/// One slot: the device that it has, and how that fares.
class cIPCStatusManager : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString unitName READ unitName NOTIFY unitNameChanged)
    Q_PROPERTY(bool unitAssigned READ unitAssigned NOTIFY unitAssignedChanged)
    /// An eIPConnectionState.
    Q_PROPERTY(int unitState READ unitState NOTIFY unitStateChanged)
    Q_PROPERTY(bool unitConnected READ unitConnected NOTIFY unitConnectedChanged)
    Q_PROPERTY(bool unitError READ unitError NOTIFY unitErrorChanged)

public:
    QString unitName() const { return mName; }
    bool unitAssigned() const { return !mName.isEmpty(); }
    int unitState() const { return mStatus.mState; }
    bool unitConnected() const { return mStatus.mState == IP_CONNECTED; }
    bool unitError() const { return mStatus.mError; }

    void AssignName(const QString &Name);
    void UpdateStatus(nWallControllers::sSlotStatus Status);

signals:
    void unitNameChanged();
    void unitAssignedChanged();
    void unitStateChanged();
    void unitConnectedChanged();
    void unitErrorChanged();

private:
    QString mName;
    nWallControllers::sSlotStatus mStatus;
};

/// The slots of one model.
class cIPCStatusManagerList : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *managers READ managers CONSTANT)

public:
    QObject *managers() { return &mManagers; }

    QQmlObjectListModel<cIPCStatusManager> mManagers{this};
};

/// The unit's slots for wall controllers: which device each has and whether it is connected. One of them is selected;
/// that one can be given a device, and its settings are the unit manager's.
class cIPCStatusHub : public cFrontPanelBrightnessBackend {
    Q_OBJECT
    /// The slots, a list for each type of controller.
    Q_PROPERTY(QObject *ipcStatusManagerLists READ ipcStatusManagerLists CONSTANT)
    Q_PROPERTY(int ipcSelectedType READ ipcSelectedType NOTIFY ipcSelectionChanged)
    Q_PROPERTY(int ipcSelectedIndex READ ipcSelectedIndex NOTIFY ipcSelectionChanged)
    Q_PROPERTY(QObject *selectedUnitManager READ selectedUnitManager CONSTANT)
    Q_PROPERTY(QStringList ipcAvailableDevices READ ipcAvailableDevices NOTIFY ipcAvailableDevicesChanged)
    Q_PROPERTY(bool connectionsInhibited READ connectionsInhibited WRITE setConnectionsInhibited NOTIFY
                   connectionsInhibitedChanged)
    /// The unit has as many controllers as it takes at a time, which is mostConnected. Other slots wait.
    Q_PROPERTY(bool unitIsFull READ unitIsFull NOTIFY unitIsFullChanged)
    Q_PROPERTY(int mostConnected READ mostConnected CONSTANT)

public:
    explicit cIPCStatusHub(cPageContext &Context);

    QObject *ipcStatusManagerLists() { return &mLists; }
    int ipcSelectedType() const { return mType; }
    int ipcSelectedIndex() const { return mSlot; }
    /// Made, and linked, when it is first asked for.
    cIPCUnitManager *selectedUnitManager();
    /// Ignores a slot that the unit lacks.
    Q_INVOKABLE void ipcManagerSelectionChanged(int Type, int WhichSelected);

    /// The selected slot's device, none, and the others of its model that announce themselves.
    QStringList ipcAvailableDevices() const;
    /// A name or a dotted address, for the selected slot.
    Q_INVOKABLE void setDevice(const QString &Name);
    /// In a picker that is open already, devices keep their places whoever comes or goes.
    Q_INVOKABLE QObject *createIpcAvailableDevicesGrid(bool IsOpen = false);
    Q_INVOKABLE bool gridItemChosen(int GridType, int Device, int);
    /// The answer to ipcAlreadyConnected.
    Q_INVOKABLE void reassignIPControllerAccepted(bool Accepted);
    /// Whether another slot than the selected one has that name, or another controller on the network.
    Q_INVOKABLE bool isIPControllerNameCurrentlyInUse(const QString &Name) const;

    bool connectionsInhibited() const { return mInhibited; }
    void setConnectionsInhibited(bool Inhibited);
    bool unitIsFull() const;
    static int mostConnected() { return nWallControllers::MOST_CONNECTED; }

signals:
    void ipcSelectionChanged();
    void ipcAvailableDevicesChanged();
    void connectionsInhibitedChanged();
    void unitIsFullChanged();
    /// The device that was chosen is another slot's.
    void ipcAlreadyConnected();
    /// An open picker of devices is out of date.
    void updateIPCUnitListSignal();

private:
    /// Null for a slot that the unit lacks.
    cIPCStatusManager *SlotAt(int Type, int Slot) const;
    void FollowSlot(int Type, int Slot);
    void AssignUnitToSlot(int Type, int Slot, const QString &Name);
    /// For changes of the selected slot.
    void IfSlotIsAsSeen(std::function<void()> Call);
    /// Among the slots that are not selected; -1 when none has it.
    int GetIndexOfIPControllerName(int Type, const QString &Name) const;
    QStringList FoundDevices() const;
    void ShowInhibited(bool Inhibited);

    cPageContext &mContext;
    QQmlObjectListModel<cIPCStatusManagerList> mLists;
    int mType = nSystemManagerControllers::REMO_6_TYPE;
    int mSlot = 0;
    bool mInhibited = false;
    /// The devices that the last picker offers.
    QStringList mDevices;
    /// The slot's when that opened.
    QString mAssignedBefore;
    QString mPendingDevice;
    std::optional<cIPCUnitManager> mUnitManager;
    cUnitMirror mHolder;
};
