#pragma once

#include "SoftControlManager.h"

#include "model/protocol/WallControllers.h"

class cIPCtlrFirmware;
class cIPCtlrManagerBase;
class cTestDottedIPAddress;

/// Whoever has all slots of a unit.
class cIPCtlrSlotHolder {
public:
    virtual void SendStatusUpdateForManager(const cIPCtlrManagerBase &Manager) = 0;
    /// The slot has followed its controller to another name or address.
    virtual void UnitNameChanged(const cIPCtlrManagerBase &Manager) = 0;
    /// Whether another slot has the same controller connected.
    virtual bool IsTargetShared(const cIPCtlrManagerBase &Manager) const = 0;
    /// Whether the slots may open one more.
    virtual bool HasConnectionLeft() const = 0;
    /// Whether no slot may call its controller.
    virtual bool IsInhibited() const = 0;

protected:
    ~cIPCtlrSlotHolder() = default;
};

/// The slot of one wall controller, with its keys and LEDs. Every five seconds it looks for the controller that it is
/// given, until it has one: asks for its model and version, gives it the packaged firmware when it has another, asks
/// for its name and network settings, and links its controls. Whatever goes wrong leads back to the start.
class cIPCtlrManagerBase : public cSoftControlManager {
public:
    struct sSlot {
        cIPCtlrSlotHolder &mHolder;
        eIPControllerManagerType mType;
        int mIndex;
    };

    ~cIPCtlrManagerBase() override;

    const sWallControllerManager &Model() const { return nWallControllers::MODELS[mSlot.mType]; }
    int SlotIndex() const { return mSlot.mIndex; }
    nWallControllers::sSlotStatus Status() const { return mStatus; }

    /// The controller's name or dotted address; empty for none.
    std::string Target() const;
    /// Both restart a connected controller that the slot lets go of.
    void SetTargetHostName(const std::string &Target);
    void InhibitChanged();
    /// True also when the slot is about to open one.
    bool HoldsConnection() const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    cIPCtlrManagerBase(const sSlot &Slot, const sUnit &Unit, sSentinels Sentinels, cSoftControlBank::sOptions Options);

    /// Links the keys and LEDs of a controller that has just connected.
    virtual void CreateAssignments();
    /// For CreateAssignments. An object that the controller lacks is skipped.
    void Link(const sLinkEnd &From, const sLinkEnd &To, sLinkManner Manner = {});
    sLinkEnd OnController(const std::string &Object, UWORD Parameter = PARAMETER_BASE) const;
    sLinkEnd Own(UWORD Parameter) const { return {GetName(), Parameter}; }

    const sSlot mSlot;

private:
    /// What the next answer is about.
    enum eStep { eIdle, eFinding, eUnitType, eVersion, eFirmware, eName, eNetwork, eComplete };

    void AttemptToConnectToUnit();
    void ConnectToUnit();
    void Ask(eStep Step, UWORD Request);
    bool IsAwaited(const cZuNetMessage &Answer) const;
    void TakeAnswer(const cZuNetMessage &Answer);
    void StoreUnitType(UBYTE Code);
    void StoreVersion(const std::string &Version);
    void SendFirmwareData();

    void KeyMessage(int Key, cZuNetMessage &Message);
    void SetUnitName(const cZuNetMessage &Message);
    void SetNetworkSettings(const cZuNetMessage &Message);
    void FollowController(std::string NewTarget);

    void SetSlotStatus(nWallControllers::sSlotStatus Status);
    void SetAndInformUnitName(const std::string &Name);
    void Disconnect();
    void InitialiseValues();

    char *const mTarget;
    /// What the controller has told last of each key, also before a restart.
    UBYTE *const mIsDown;
    nWallControllers::sSlotStatus mStatus;
    int mTicksUntilAttempt;
    std::unique_ptr<cTestDottedIPAddress> mReachability;
    /// The connection to the target, if there is one, is this slot's.
    bool mHasCalled = false;

    eStep mStep = eIdle;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mIdentity = INVALID_HANDLE;
    bool mTakesFirmware = false;
    std::string mVersion;
    std::string mUnitName;
    nWallControllers::sNetwork mNetwork;

    std::unique_ptr<cIPCtlrFirmware> mFirmware;
    /// What the controller had when it was last given all of the firmware: if it still has that, it stays so.
    std::optional<std::string> mVersionBeforeUpdate;
    /// The slot's own, so that a controller which stops answering holds up nobody else's links.
    std::unique_ptr<cSystemBuilder> mBuilder;
};
