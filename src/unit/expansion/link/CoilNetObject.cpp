/*
 * Publishes the state of the link and its devices to other network objects, next to the stereo
 * link settings that the base class keeps. ActionTick looks for slots marked as changed and for a
 * change of the link, and sends those to everybody. UpdateNewObject gives a single object the
 * present state on request, without touching the marks.
 */
#include "CoilNetObject.h"

using namespace nCoilLink;

namespace {

// One setting for each stereo pair. The constructor takes their number off the object's
// parameters.
constexpr auto SETTINGS = [] {
    std::array<sUnitSetting, STEREO_LINK.mCount> Settings;
    for (int Pair = 0; Pair < STEREO_LINK.mCount; ++Pair)
        Settings[std::size_t(Pair)] = Setting(STEREO_LINK[Pair]);
    return Settings;
}();

const sSettingsTable TABLE = {.mSettings = SETTINGS,
                              .mSentinelBegin = 0xAB56,
                              .mSentinelEnd = 0x17E1,
                              .mVersionTrace = "Mismatched version numbers"};

} // namespace

cCoilNetObject::cCoilNetObject(const sObject &Object, cNonVolatileStorageManager &Storage, cCoilDeviceManager &Manager,
                               fNewDeviceStatus NewDeviceStatus)
    : cTrackedSettings(Object.mName, TABLE, Storage, UWORD(Object.mParameters - SETTINGS.size()), true),
      mManager(Manager), mNewDeviceStatus(std::move(NewDeviceStatus))
{
    Start();
}

void cCoilNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    // Tests whether there is an index, so slot 0 counts too.
    if (DEVICE_STATUS.IndexOf(Message.mMethod))
        InformOtherObjects(Message);
    else
        cTrackedSettings::EntrypointMessage(Message);
}

void cCoilNetObject::ActionTick()
{
    for (sDiscoveredCoilDevice &Device : mManager.Slots()) {
        // Cleared before the handler runs, so that a change marked meanwhile is reported on a
        // later pass.
        if (!std::exchange(Device.mHasChanged, false))
            continue;
        if (mNewDeviceStatus) {
            // The changed device is passed on first, even if it is gone: the loop below covers
            // only those present.
            mNewDeviceStatus(Device);
            // Sockets that several count as theirs belong to the first one.
            for (std::size_t Slot = SLOTS; Slot-- > 0;) {
                if (mManager.Slots()[Slot].mPresent)
                    mNewDeviceStatus(mManager.Slots()[Slot]);
            }
        }
        InformEverybody(DEVICE_STATUS[Device.mSlot].mId, static_cast<const sCoilDeviceStatus &>(Device));
        // Completion is announced once. The step back to none sets no mark and so isn't sent by
        // itself, while a failed state stays.
        if (Device.mUpdateState == UPDATE_COMPLETE)
            Device.mUpdateState = UPDATE_NONE;
    }
    if (mLinkIsUp != mManager.FPGA().IsLinkUp(0)) {
        mLinkIsUp = !mLinkIsUp;
        PackLocalStatus();
        InformEverybodyOf(LOCAL_STATUS.mId);
    }
}

void cCoilNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (const auto Slot = DEVICE_STATUS.IndexOf(SourceMethod)) {
        const sCoilDeviceStatus &Status = mManager.Slots()[std::size_t(*Slot)];
        SendValues(ConnectionId, Handle, DestinationMethod, Status);
    } else if (SourceMethod == LOCAL_STATUS.mId) {
        // SendTo is given no values, so the status has to be packed just before.
        PackLocalStatus();
        SendTo(ConnectionId, Handle, DestinationMethod);
    } else {
        cTrackedSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}
