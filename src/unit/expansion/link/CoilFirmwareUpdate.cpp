/*
 * Sends a firmware image over the link to one device at a time. Start sets the deadline, points at
 * the image and queues the request to enter update mode. The first confirmation releases a handful
 * of chunks, and from then on confirmations and free room in the transport pull the next ones.
 * Once the image is used up and no chunk is under way, the end message goes out and the device is
 * let go. A failure count kept by device address decides whether another attempt is made.
 */
#include "CoilFirmwareUpdate.h"

using namespace std::chrono_literals;

namespace {

struct sSoundbayFirmware {
    eSoundbayProductType mProductType;
    eDeviceImage mImage;
    UWORD mVersion;
    std::chrono::seconds mTimeOut;
    ULONG mFlashOffset;
    /// For a model that does not share its product's image.
    std::optional<UBYTE> mDeviceId = {};
};

// The first row that fits is taken, so a row with a device id must stand before the general one of
// its product: model 44 would otherwise get the IMAGE_STRAND_BETA row.
constexpr sSoundbayFirmware FIRMWARES[] = {
    {STRAND_ALPHA, IMAGE_STRAND_ALPHA, 0x3430, 200s, 0x80000},
    {STRAND_BETA, IMAGE_STRAND_BETA_LE, 0x3635, 200s, 0, 44},
    {STRAND_BETA, IMAGE_STRAND_BETA, 0x3435, 200s, 0x80000},
    {STRAND_GAMMA, IMAGE_STRAND_GAMMA, 0x3334, 200s, 0x80000},
    {STRAND_DELTA, IMAGE_STRAND_DELTA, 0x3330, 200s, 0x80000},
    {STRAND_HUB, IMAGE_STRAND_HUB, 0x3233, 300s, 0x200000},
    {ROOK_ALPHA, IMAGE_ROOK_ALPHA, 0x0132, 360s, 0x40000},
    {ROOK_BETA, IMAGE_ROOK_ALPHA, 0x0132, 360s, 0x40000},
    {BASTION_ALPHA, IMAGE_ROOK_ALPHA, 0x0132, 360s, 0x40000},
    {GABLE_ALPHA, IMAGE_GABLE_ALPHA, 0x3333, 360s, 0x80000},
};

/// Every model that answers a discovery has a row.
const sSoundbayFirmware &GetFirmware(const sSoundbayDevice &Model)
{
    // A row without an id is compared with the model's own id and so fits every model of the
    // product. The result is used without a test for the end, so a new product type needs a row.
    return *std::ranges::find_if(FIRMWARES, [&](const sSoundbayFirmware &Firmware) {
        return Firmware.mProductType == Model.mProductType &&
               Firmware.mDeviceId.value_or(Model.mDeviceId) == Model.mDeviceId;
    });
}

enum eDataSubject : UBYTE { CHUNK, END };
constexpr UBYTE WRITE_FLASH = 2;
constexpr std::size_t CHUNK_SIZE = 16;
// Subject, flash command and three address bytes make 5, and with a chunk of 16 that is 21.
constexpr std::size_t DATA_PAYLOAD_SIZE = 21;
constexpr int CHUNKS_AT_ONCE = 8;
/// A device that falls silent must not hold all message ids: half of them are left to the others.
constexpr int MOST_CHUNKS_UNDER_WAY = 128;

} // namespace

cCoilFirmwareUpdate::cCoilFirmwareUpdate(cCoilTransport &Transport, const tDeviceImages &Images,
                                         const cSPIMasterBase &Bus)
    : mTransport(Transport), mImages(Images), mBus(Bus)
{
}

bool cCoilFirmwareUpdate::IsNeeded(const sDiscoveredCoilDevice &Device, UWORD Version)
{
    const sSoundbayFirmware &Firmware = GetFirmware(*Device.mModel);
    const auto Image = mImages.find(Firmware.mImage);
    if (Image == mImages.end() || Image->second.empty()) {
        ERR_TRACE("Updating of %s devices is not supported. The system will attempt to work with the firmware already "
                  "in the unit.",
                  Device.mModel->mName);
        return false;
    }
    // Matching firmware clears the count, so a later mismatch has all its attempts again.
    // Otherwise counts 0 to 2 allow an update and 3 refuses it; Succeeded sets 3 at once, which
    // keeps a device that still reports another version from being updated in a loop.
    if (Version == Firmware.mVersion) {
        mFailures.erase(Device.mMACAddress);
        return false;
    }
    const auto Failures = mFailures.find(Device.mMACAddress);
    if (Failures == mFailures.end() || Failures->second < MOST_FAILURES)
        return true;
    ERR_TRACE("The %s in slot %d still has other firmware after its update. It is used as it is.", Device.mModel->mName,
              Device.mSlot);
    return false;
}

void cCoilFirmwareUpdate::Start(sDiscoveredCoilDevice &Device)
{
    const sSoundbayFirmware &Firmware = GetFirmware(*Device.mModel);
    mDevice = &Device;
    // One deadline covers the whole update and is not extended by progress.
    mDeadline = mBus.Now() + Firmware.mTimeOut;
    mSpareQuestions = Device.IsDrift();
    // A view into the stored image, which must stay in place until the last chunk is queued.
    // IsNeeded has to be asked first, because at() throws when the image is missing.
    mRest = mImages.at(Firmware.mImage);
    mAddress = Firmware.mFlashOffset;

    if (Device.IsDrift())
        mTransport.AddMessageToQueue({nCoilMessage::ENTER_UPDATE_48K, Device.mSlot, {0}});
    mTransport.AddMessageToQueue({nCoilMessage::ENTER_UPDATE, Device.mSlot, {0}});
    Device.mUpdateState = nCoilLink::UPDATE_RUNS;
    Device.mHasChanged = true;
}

bool cCoilFirmwareUpdate::IsUpdateMessage(const sCoilMessage &Message)
{
    return Message.mCommand == COIL_ENTER_UPDATE_MODE || Message.mCommand == COIL_ENTER_UPDATE_MODE_48K ||
           Message.mCommand == COIL_UPDATE_DATA;
}

bool cCoilFirmwareUpdate::IsEnd(const sCoilMessage &Message)
{
    return Message.mCommand == COIL_UPDATE_DATA && Message.Subject() == END;
}

void cCoilFirmwareUpdate::Confirmed(const sCoilMessage &Message)
{
    if (Message.mCommand == COIL_UPDATE_DATA) {
        const bool HasRoomInFront = mTransport.PutAtFrontThisTick() < CHUNKS_AT_ONCE;
        // Only the first confirmation opens the flow; a later answer to the other question finds
        // the flag set and does nothing.
        AddUpdateDataMessage(HasRoomInFront ? cCoilTransport::AT_FRONT : cCoilTransport::AT_BACK);
    } else if (!std::exchange(mIsInUpdateMode, true)) {
        // The other question may still wait for its answer.
        mTransport.Withdraw(IsUpdateMessage);
        mTransport.PollOften(true);
        for (int Chunk = 0; Chunk < CHUNKS_AT_ONCE; ++Chunk)
            AddUpdateDataMessage();
    }
}

bool cCoilFirmwareUpdate::IsOverWithout(const sCoilMessage &Message)
{
    // Counts down, so call it once for each message given up. A lost data message ends the update
    // at once, as the image would have a gap. With a Drift device the first lost question takes
    // the count from 1 to 0 and the update goes on, the second takes it to -1 and ends it; with
    // others the first one does.
    return mDevice && (Message.mCommand == COIL_UPDATE_DATA || --mSpareQuestions < 0);
}

void cCoilFirmwareUpdate::AddUpdateDataMessage(cCoilTransport::ePlace Place)
{
    // HasRoom calls this whether or not an update is running.
    if (!mIsInUpdateMode)
        return;
    const int UnderWay =
        mTransport.CountUnderWay([](const sCoilMessage &Other) { return Other.mCommand == COIL_UPDATE_DATA; });
    // With nothing left to send the limit falls to 1, so the end waits until no chunk is under
    // way.
    if (UnderWay >= (mRest.empty() ? 1 : MOST_CHUNKS_UNDER_WAY))
        return;
    // Built as the end message and turned into a chunk if there is data left. The slot is read
    // here because Stop clears mDevice.
    sCoilMessage Message{nCoilMessage::UPDATE_DATA, mDevice->mSlot, {END}};
    if (!mRest.empty()) {
        const auto Chunk = mRest.first(std::min(mRest.size(), CHUNK_SIZE));
        // The address goes high byte first: 0x80000 is sent as 08 00 00, the next chunk's 0x80010
        // as 08 00 10.
        Message.mPayload = {CHUNK, WRITE_FLASH, UBYTE(mAddress >> 16), UBYTE(mAddress >> 8), UBYTE(mAddress)};
        Message.mPayload.insert(Message.mPayload.end(), Chunk.begin(), Chunk.end());
        mRest = mRest.subspan(Chunk.size());
        mAddress += ULONG(Chunk.size());
    } else {
        // The update counts as failed until the device confirms it: that may restart without a word.
        Failed(*mDevice);
        Stop(nCoilLink::UPDATE_COMPLETE);
    }
    // Fills up with zeros: the last chunk of a 40-byte image has 8 bytes of data and 8 zeros.
    Message.mPayload.resize(DATA_PAYLOAD_SIZE);
    mTransport.AddMessageToQueue(std::move(Message), Place);
}

// Needs a running update, since mDevice is used untested. It doesn't count a failure; that is left
// to the caller, through Failed.
void cCoilFirmwareUpdate::CancelUpdate()
{
    DIAGNOSTIC_TRACE("Coil Device Update Failed.");
    mTransport.Withdraw(IsUpdateMessage);
    mDevice->mHasChanged = true;
    Stop(nCoilLink::UPDATE_FAILED);
}

void cCoilFirmwareUpdate::Stop(nCoilLink::eUpdateState Outcome)
{
    std::exchange(mDevice, nullptr)->mUpdateState = Outcome;
    mIsInUpdateMode = false;
    mTransport.PollOften(false);
}
