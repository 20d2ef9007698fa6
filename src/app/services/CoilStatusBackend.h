#pragma once

#include "app/context/PageContext.h"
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
    Q_PROPERTY(bool isGood READ IsGood CONSTANT)

public:
    /// The expander works: it waits for no firmware, and if it tells of its audio sync it has it.
    bool IsGood() const { return mUpdateState.isEmpty() && (!mShowAudioSyncLocked || mAudioSyncLocked); }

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
    /// Every device is good, and no patched socket is missing.
    Q_PROPERTY(bool connectionsStatusGood READ connectionsStatusGood NOTIFY statusChanged)
    Q_PROPERTY(QString missingSockets READ missingSockets NOTIFY statusChanged)

public:
    /// Where a link is, and the sockets that are its.
    struct sPort {
        const char *mLink;
        eAudioSourceType mInputs;
        cChannelMapperBase::ePatchType mOutputs;
    };
    static constexpr sPort TETHER = {nCoilLink::OF_UNIT.mName, eAudioSourceType::eTetherInput,
                                     cChannelMapperBase::eTetherOutput};
    static constexpr sPort IO_PORT = {nCoilLink::OF_IO_PORT.mName, eAudioSourceType::eIOPortInput,
                                      cChannelMapperBase::eIOPortOutput};

    /// The first few sockets of the port that are patched but not connected, in words; empty without any.
    static QString MissingSockets(const cChannelMapperManager &PatchBay, const sPort &Port, const cChannelLink &Link);

    cCoilStatusBackend(const std::string &Name, const cPageContext &Context, const sPort &Port);

    std::vector<cCoilDeviceStatusBackend> Devices() const;
    QVariantList deviceBackends() const;
    bool hasConnections() const;
    bool connectionsStatusGood() const;
    QString missingSockets() const { return MissingSockets(mPatchBay, mPort, *this); }

    bool IsInputConnected(int Channel) const override { return mDevices.IsInputConnected(Channel); }
    int InputType(int Channel) const override { return mDevices.InputType(Channel); }
    bool IsOutputConnected(int Channel) const override { return mDevices.IsOutputConnected(Channel); }
    bool IsDigitalOutput(int Channel) const override { return mDevices.IsDigitalOutput(Channel); }

signals:
    void statusChanged();

private:
    const cChannelMapperManager &mPatchBay;
    const sPort mPort;
    sCoilDevices mDevices;
    cUnitMirror mMirror;
};
