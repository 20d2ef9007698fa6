#pragma once

#include "CoilTransport.h"
#include "DiscoveredCoilDevice.h"

#include "unit/board/DeviceImages.h"

/// Brings expanders to the firmware that goes with the unit, one at a time: into update mode, the image in chunks, the
/// end. The device then restarts and is found anew.
class cCoilFirmwareUpdate {
public:
    /// The bus is its clock.
    cCoilFirmwareUpdate(cCoilTransport &Transport, const tDeviceImages &Images, const cSPIMasterBase &Bus);

    /// False, with a trace, for a model whose image the unit lacks.
    bool IsNeeded(const sSoundbayDevice &Model, UWORD Version) const;

    /// Null while none is being updated.
    const sDiscoveredCoilDevice *Device() const { return mDevice; }
    /// Of one that needs it.
    void Start(sDiscoveredCoilDevice &Device);
    bool HasTimedOut() const { return mDevice && mBus.Now() > mDeadline; }
    void CancelUpdate();

    static bool IsUpdateMessage(const sCoilMessage &Message);
    /// The one that tells a device that its image is whole.
    static bool IsEnd(const sCoilMessage &Message);

    // For update messages other than the end.
    void Confirmed(const sCoilMessage &Message);
    void GivenUp(const sCoilMessage &Message);

    /// The next chunk, or the end once all are confirmed; nothing before the device is in update mode.
    void AddUpdateDataMessage(cCoilTransport::ePlace Place = cCoilTransport::AT_BACK);

private:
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
};
