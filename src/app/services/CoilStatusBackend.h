#pragma once

#include "app/context/ChannelStatusBackend.h"
#include "app/hub/UnitMirror.h"
#include "model/expansion/CoilDevices.h"

#include <QVariant>

/// One expander, as its page shows it. Texts that don't apply are empty.
class cCoilDeviceStatusBackend {
    Q_GADGET
    Q_PROPERTY(int slot MEMBER mSlot CONSTANT)
    Q_PROPERTY(QString productType MEMBER mProductType CONSTANT)
    Q_PROPERTY(QString deviceType MEMBER mDeviceType CONSTANT)
    Q_PROPERTY(QStringList ioCardDescriptions MEMBER mIOCardDescriptions CONSTANT)
    Q_PROPERTY(QString updateState MEMBER mUpdateState CONSTANT)
    Q_PROPERTY(QString thruMode MEMBER mThruMode CONSTANT)
    Q_PROPERTY(bool showAudioSyncLocked MEMBER mShowAudioSyncLocked CONSTANT)
    Q_PROPERTY(bool audioSyncLocked MEMBER mAudioSyncLocked CONSTANT)
    Q_PROPERTY(bool showPSUStatus MEMBER mShowPSUStatus CONSTANT)
    Q_PROPERTY(bool psu1Good MEMBER mPSU1Good CONSTANT)
    Q_PROPERTY(bool psu2Present MEMBER mShowPSUStatus CONSTANT)
    Q_PROPERTY(bool psu2Good MEMBER mPSU2Good CONSTANT)

public:
    int mSlot = 0;
    QString mProductType;
    QString mDeviceType;
    QStringList mIOCardDescriptions;
    QString mUpdateState;
    QString mThruMode;
    bool mShowAudioSyncLocked = false;
    bool mAudioSyncLocked = false;
    bool mShowPSUStatus = false;
    bool mPSU1Good = false;
    bool mPSU2Good = false;
};

/// The expanders on one link of the unit.
class cCoilStatusBackend : public cQObjectCppOwned, public cChannelLink {
    Q_OBJECT
    /// Hubs first. Another unit on the link counts as a connection, but is not listed.
    Q_PROPERTY(QVariantList deviceBackends READ deviceBackends NOTIFY statusChanged)
    Q_PROPERTY(bool hasConnections READ hasConnections NOTIFY statusChanged)
    /// Every device that tells of its audio sync has it.
    Q_PROPERTY(bool connectionsStatusGood READ connectionsStatusGood NOTIFY statusChanged)

public:
    cCoilStatusBackend(const std::string &Name, const std::string &LinkPath);

    std::vector<cCoilDeviceStatusBackend> Devices() const;
    QVariantList deviceBackends() const;
    bool hasConnections() const;
    bool connectionsStatusGood() const;

    bool IsInputConnected(int Channel) const override { return mDevices.IsInputConnected(Channel); }
    int InputType(int Channel) const override { return mDevices.InputType(Channel); }
    bool IsOutputConnected(int Channel) const override { return mDevices.IsOutputConnected(Channel); }
    bool IsDigitalOutput(int Channel) const override { return mDevices.IsDigitalOutput(Channel); }

signals:
    void statusChanged();

private:
    sCoilDevices mDevices;
    cUnitMirror mMirror;
};
