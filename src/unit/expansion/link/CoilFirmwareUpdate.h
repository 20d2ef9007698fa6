#pragma once

#include "CoilTransport.h"
#include "DiscoveredCoilDevice.h"

#include "unit/board/DeviceImages.h"

#include <map>

/// Brings expanders to the firmware that goes with the unit, one at a time: into update mode, the image in chunks, the
/// end. The device then restarts and is found anew, as it is after an update that failed.
class cCoilFirmwareUpdate {
public:
    /// The bus is its clock.
    cCoilFirmwareUpdate(cCoilTransport &Transport, const tDeviceImages &Images, const cSPIMasterBase &Bus);

    /// False, with a trace, for a model whose image the unit lacks, and for a device that has kept another version
    /// although it was updated, or could not be.
    bool IsNeeded(const sDiscoveredCoilDevice &Device, UWORD Version);

    /// Null while none is being updated.
    const sDiscoveredCoilDevice *Device() const { return mDevice; }
    /// The device must need it.
    void Start(sDiscoveredCoilDevice &Device);
    bool HasTimedOut() const { return mDevice && mBus.Now() > mDeadline; }
    /// The device has gone, or must.
    void CancelUpdate();

    static bool IsUpdateMessage(const sCoilMessage &Message);
    /// Whether the message tells a device that its image is whole.
    static bool IsEnd(const sCoilMessage &Message);

    /// What an update has come to: one that ended well is the last, and of the others there are a few.
    void Succeeded(const sDiscoveredCoilDevice &Device) { mFailures[Device.mMACAddress] = MOST_FAILURES; }
    void Failed(const sDiscoveredCoilDevice &Device) { ++mFailures[Device.mMACAddress]; }

    /// The device has confirmed that message, which is not the end.
    void Confirmed(const sCoilMessage &Message);
    /// The message was given up. False when no update ends with that.
    bool IsOverWithout(const sCoilMessage &Message);

    /// The next chunk, or the end once all are confirmed; nothing before the device is in update mode.
    void AddUpdateDataMessage(cCoilTransport::ePlace Place = cCoilTransport::AT_BACK);

private:
    static constexpr int MOST_FAILURES = 3;

    void Stop(nCoilLink::eUpdateState Outcome);

    cCoilTransport &mTransport;
    const tDeviceImages &mImages;
    const cSPIMasterBase &mBus;

    sDiscoveredCoilDevice *mDevice = nullptr;
    std::chrono::steady_clock::time_point mDeadline;
    bool mIsInUpdateMode = false;
    /// A Drift device is asked in two ways, and need answer only one.
    int mSpareQuestions = 0;
    /// What is still to send, and where it goes.
    std::span<const UBYTE> mRest;
    ULONG mAddress = 0;
    /// By the device's address.
    std::map<std::uint64_t, int> mFailures;
};
