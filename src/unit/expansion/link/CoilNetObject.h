#pragma once

#include "CoilDeviceManager.h"
#include "TrackedSettings.h"

/// What pages see of an expander link: its slots and its cable, each told once a tick at most. It also keeps the link's
/// stereo flags.
class cCoilNetObject : public cTrackedSettings {
public:
    /// Sees a slot that has changed before it is published, and then all that are in use, the first one last; may be
    /// null.
    using fNewDeviceStatus = std::function<void(const sCoilDeviceStatus &)>;

    cCoilNetObject(const sObject &Object, cNonVolatileStorageManager &Storage, cCoilDeviceManager &Manager,
                   fNewDeviceStatus NewDeviceStatus);
    ~cCoilNetObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void PackLocalStatus() { mSendMessage.SetValues(mLinkIsUp, false, false, false, false); }

    cCoilDeviceManager &mManager;
    const fNewDeviceStatus mNewDeviceStatus;
    bool mLinkIsUp = false;
};
