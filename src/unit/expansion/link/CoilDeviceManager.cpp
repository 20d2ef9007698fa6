/*
 * Finds the devices on a link, gives each a slot and watches over it until it is lost. TickEvent
 * polls the slots in turn and ends each round with a discovery; the replies gather in mAnswers
 * until that message is given up, and GivePlaces then turns them into slots. A device is occupied
 * from TakeIn on, but present only when it has confirmed its ID. Received and GivenUp carry on
 * from what became of a queued message, and DisconnectDevice is the one way out of a slot,
 * whatever the reason.
 */
#include "CoilDeviceManager.h"

#include "base/EventLogger.h"

using namespace nCoilLink;

namespace {

constexpr int TICKS_PER_SLOT = 5;
// Slot 2, for example, is polled at tick 10 of each round.
constexpr int TICKS_PER_ROUND = TICKS_PER_SLOT * SLOTS;
// A present device is dropped in its eleventh round without a message.
constexpr int MOST_SILENT_ROUNDS = 10;
constexpr int SILENT_ROUNDS_OF_ABSENT = 2;
constexpr int MOST_ROUNDS_WITH_RIVAL = 2;
// Stands in mOwners for a slot that is kept for no device.
constexpr std::uint64_t NOBODY = 0;
constexpr int SOCKETS_PER_SLOT = 16;
constexpr char DISCOVERY_TEXT[] = "DiscoveryV2";

// The shift binds tighter than the mask: 0x20 with number 5 gives 1.
bool Bit(UBYTE Bits, int Number)
{
    return Bits >> Number & 1;
}

/// What the three kinds of status message have in common, and what each adds.
struct sStatusReply {
    UBYTE mBits;
    UBYTE mCards[CARDS];
    UBYTE mCardsThatAsk;
    /// A device's thru mode; of a Strand hub the ports without link.
    UBYTE mOnward;
    UBYTE mGablePortsWithoutLink;

    // The order of these calls is the layout of the message, so a field cannot move without
    // breaking the reading of those after it.
    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Skip(2);
        Fields.Field(Record.mBits, Record.mCards, Record.mCardsThatAsk, Record.mOnward);
        Fields.Skip(4);
        Fields.Field(Record.mGablePortsWithoutLink);
    }
};

/// Where a family has its flags in the status bits.
struct sStatusBits {
    // Link n has the bit mFirstLink + n.
    int mFirstLink;
    int mLocked;
    /// Which of its links leads to the device behind it.
    int mOnwardLink;
};
constexpr sStatusBits COIL_BITS = {0, 4, 1};
// The onward link of a Drift device is thus bit 4, that of a Coil device bit 1.
constexpr sStatusBits DRIFT_BITS = {4, 6, 0};
constexpr int PSU_1_BIT = 5;
constexpr int PSU_2_BIT = 6;
constexpr int HUB_LOCKED_BIT = 0;
constexpr int MONA_ACTIVE_BIT = 7;

/// Where a Drift device has its sockets, and what it is told about that.
struct sDriftPlace {
    eSoundbayProductType mProductType;
    UBYTE mSlot;
    UBYTE mFirstInput;
    UBYTE mFirstOutput;
    UBYTE mFirstCard;
    UBYTE mKey4;
    UBYTE mKey5;
    /// What key 39 has more than the device has cards.
    UBYTE mKey39Extra;
};

// Looked up by product and slot together, as the same product needs other values in another slot.
constexpr sDriftPlace DRIFT_PLACES[] = {
    {ROOK_BETA, 0, 0, 0, 4, 6, 14, 2},
    {ROOK_BETA, 1, 24, 12, 3, 1, 1, 2},
    {BASTION_ALPHA, 1, 24, 12, 3, 3, 3, 0},
};

/// The sockets of a device without a row begin at 0.
sDriftPlace DriftPlaceOf(const sCoilDeviceStatus &Device)
{
    const auto Found = std::ranges::find_if(DRIFT_PLACES, [&](const sDriftPlace &Place) {
        return Place.mProductType == Device.mProductType && Place.mSlot == Device.mSlot;
    });
    return Found == std::end(DRIFT_PLACES) ? sDriftPlace{} : *Found;
}

/// Whether such a device may have the second place of a link.
bool CanFollow(const sSoundbayDevice &Model)
{
    const sSoundbayProduct &Product = ProductOf(Model.mProductType);
    return Product.Is(sSoundbayProduct::HUB) || Product.Is(sSoundbayProduct::CASCADABLE);
}

// Needs the model and the slot, so it comes after Occupy. Coil devices get 16 numbers for each
// slot, so slot 3 begins at 48; one without inputs has its first input at 0. Hubs are left as they
// are.
void SetPortNumberStarts(sDiscoveredCoilDevice &Device)
{
    const sSoundbayProduct &Product = Device.Product();
    if (Device.IsDrift()) {
        if (Product.Is(sSoundbayProduct::CASCADABLE) && Device.mSlot > 1)
            NOTIF_TRACE("Unhandled Device %d DeviceID", Device.mSlot);
        const sDriftPlace Place = DriftPlaceOf(Device);
        Device.mFirstInputPort = Place.mFirstInput;
        Device.mFirstOutputPort = Place.mFirstOutput;
        Device.mFirstDriftCard = Place.mFirstCard;
    } else if (!Product.Is(sSoundbayProduct::HUB)) {
        Device.mFirstOutputPort = UBYTE(Device.mSlot * SOCKETS_PER_SLOT);
        Device.mFirstInputPort = Product.mInputs > 0 ? Device.mFirstOutputPort : 0;
    }
}

} // namespace

cCoilDeviceManager::cCoilDeviceManager(const sUnitHardware &Hardware, cLinkFPGA::ePlace Place, tOwners Owners,
                                       cCoilSocketSettings::sPort Port)
    : mFPGA(*Hardware.mSPIMaster, Place), mSockets(mDevices, mTransport, std::move(Port)),
      mUpdate(mTransport, Hardware.mImages, *Hardware.mSPIMaster), mOwners(Owners)
{
    // Occupy reads the number back before it clears a device, so it has to be there from the
    // start.
    for (UBYTE Slot = 0; Slot < SLOTS; ++Slot)
        mDevices[Slot].mSlot = Slot;
}

// True on the first tick of each round.
bool cCoilDeviceManager::TickEvent()
{
    if (mUpdate.HasTimedOut()) {
        // The slot is read from the update after Failed, so Failed must leave the device in place.
        // DisconnectDevice then cancels what remains of the update.
        mUpdate.Failed(*mUpdate.Device());
        DisconnectDevice(mUpdate.Device()->mSlot, "Update timed out");
    }
    mTransport.BeginTick();

    mTick = (mTick + 1) % TICKS_PER_ROUND;
    if (mTick == TICKS_PER_ROUND - 1) {
        // Counts rounds in a row; a single look at a link that is down starts again from 0.
        mRoundsWithLink = mFPGA.IsLinkUp(0) ? mRoundsWithLink + 1 : 0;
        Discover();
        CountAnswers();
    }
    // Ahead of the poll, so that a device whose way has just gone is no longer present and is not
    // asked.
    CheckWays();
    const sDiscoveredCoilDevice &Next = mDevices[std::size_t(mTick / TICKS_PER_SLOT)];
    // A device under update is not polled. The question goes to the front, since a long queue
    // would otherwise delay the answer and make the device seem silent.
    if (mTick % TICKS_PER_SLOT == 0 && Next.mPresent && Next.mUpdateState != UPDATE_RUNS)
        mTransport.AddMessageToQueue({nCoilMessage::GET_STATUS, Next.mSlot}, cCoilTransport::AT_FRONT);

    mTransport.Transfer();
    return mTick == 0;
}

void cCoilDeviceManager::CheckLink()
{
    // Empties every slot, hubs and another master included.
    if (mFPGA.GetLocalStatus()) {
        for (int Slot = 0; Slot < SLOTS; ++Slot)
            DisconnectDevice(Slot, "Lost link");
    }
    mFPGA.ChangeCoilProtocol();
}

void cCoilDeviceManager::AddLCDDataMessage(UBYTE Device, const sLCDData &Data)
{
    constexpr std::size_t LETTERS = 8;

    std::vector<UBYTE> Payload = {Data.mFlag, Data.mLeadingByte};
    for (std::string Text : Data.mTexts) {
        // Works on a copy of the text: "Mix" is filled up with five zero bytes, and a longer text
        // is cut after eight letters.
        Text.resize(LETTERS);
        std::ranges::copy(Text, std::back_inserter(Payload));
    }
    std::ranges::copy(Data.mTrailingBytes, std::back_inserter(Payload));
    mTransport.AddMessageToQueue({nCoilMessage::LCD_DATA, Device, std::move(Payload)});
}

bool cCoilDeviceManager::HasOtherMaster() const
{
    // DisconnectDevice leaves the model in place, so the model alone does not tell that the other
    // master is still there.
    return mDevices.front().IsOccupied() && mDevices.front().Product().Is(sSoundbayProduct::DUAL_MASTER);
}

void cCoilDeviceManager::Discover()
{
    if (!mFPGA.CanDiscover())
        return;
    // A device that still believes itself in a slot would not answer. It may be another unit's, though, which is heard
    // once a round.
    const bool IsOnlyMaster = mRoundsWithLink > 1 && !HasOtherMaster();
    for (const sDiscoveredCoilDevice &Device : mDevices) {
        if (!Device.IsOccupied() && IsOnlyMaster)
            mTransport.AddMessageToQueue({nCoilMessage::SOFT_RESET, Device.mSlot, {0}});
    }
    // The array's end takes in the closing zero, so 12 bytes are sent for 11 letters.
    // ProcessDiscoveryCommand compares the same 12.
    mTransport.AddMessageToQueue(
        {nCoilMessage::DISCOVERY, ALL_COIL_DEVICES, {std::begin(DISCOVERY_TEXT), std::end(DISCOVERY_TEXT)}});
    // One update at a time: the lowest slot that wants one starts when no other device is being
    // updated.
    const auto Wanting = std::ranges::find(mDevices, UPDATE_WANTED, &sCoilDeviceStatus::mUpdateState);
    if (Wanting != mDevices.end() && !mUpdate.Device())
        mUpdate.Start(*Wanting);
}

/// Most devices go with the port that leads to them. Not every loss is told, though.
void cCoilDeviceManager::CountAnswers()
{
    for (sDiscoveredCoilDevice &Device : mDevices) {
        // Received sets the count back to 0. During an update it may run past the limit without
        // effect, as the device is not polled then.
        if (Device.mPresent && ++Device.mSilentRounds > MOST_SILENT_ROUNDS && mUpdate.Device() != &Device)
            DisconnectDevice(Device.mSlot, "Timed out");
        // A device that kept its power, but was plugged in elsewhere, still believes in the slot that another has now.
        Device.mRoundsWithRival = std::exchange(Device.mHasRival, false) ? Device.mRoundsWithRival + 1 : 0;
        // The third round in a row with a rival is one too many; a round without one starts the
        // count again.
        if (Device.mRoundsWithRival > MOST_ROUNDS_WITH_RIVAL)
            DisconnectDevice(Device.mSlot, "Two devices in one slot");
    }
}

// With hubs, a port counts as linked when either hub reports it. The limit guards the hubs'
// arrays, as callers also ask for ports they have calculated, such as 2 * Port + 1.
bool cCoilDeviceManager::HasLink(int Port) const
{
    if (!mFPGA.IsInCascadeMode())
        return mFPGA.IsLinkUp(Port);
    return Port < PORTS && (mDevices[PRIMARY_HUB].mHubPortLinks[Port] || mDevices[SECONDARY_HUB].mHubPortLinks[Port]);
}

void cCoilDeviceManager::CheckWays()
{
    const bool HasHubs = mFPGA.IsInCascadeMode();
    // One cascade link is enough to keep the hubs; with both gone, the devices behind them have no
    // way left either.
    if (HasHubs && !mFPGA.IsCascadeLinkUp(0) && !mFPGA.IsCascadeLinkUp(1)) {
        for (const int Hub : {PRIMARY_HUB, SECONDARY_HUB})
            DisconnectDevice(Hub, "Lost link to Strand Hub");
        for (int Slot = 0; Slot < PRIMARY_HUB; ++Slot)
            DisconnectDevice(Slot, "Lost Strand Hub");
    }
    for (const sDiscoveredCoilDevice &Device : std::span(mDevices).first(PRIMARY_HUB)) {
        // Another master is not behind a hub's port, so the state of those ports says nothing
        // about it.
        const bool NeedsNoHub = HasHubs && Device.Product().Is(sSoundbayProduct::DUAL_MASTER);
        if (!HasLink(Device.mPort) && !NeedsNoHub)
            DisconnectDevice(Device.mSlot, HasHubs ? "Lost link on Strand Hub" : "Lost link");
    }
}

// Does nothing for a free slot, so callers need not check and a repeated loss sends no second
// reset. The entry in mOwners stays, which lets OldSlot give the device its slot back.
void cCoilDeviceManager::DisconnectDevice(int Slot, const char *Reason)
{
    sDiscoveredCoilDevice &Device = mDevices[std::size_t(Slot)];
    if (!Device.IsOccupied())
        return;
    NOTIF_TRACE("The %s in slot %d is disconnected: %s", Device.mModel->mName, Slot, Reason);
    Device.mSlotTag = NO_SLOT;
    Device.mPresent = Device.mLocked = Device.mPSU1Good = Device.mPSU2Good = false;
    std::ranges::fill(Device.mIOCards, sExpanderCard::NOT_FITTED);
    std::ranges::fill(Device.mHubPortLinks, false);
    // Stays set until the change has been published; Occupy carries it over when the slot is taken
    // again before that.
    Device.mHasChanged = true;
    // A finished update keeps its state through the disconnect that follows it, while one that was
    // only wanted is forgotten.
    if (mUpdate.Device() == &Device)
        mUpdate.CancelUpdate();
    else if (Device.mUpdateState != UPDATE_COMPLETE)
        Device.mUpdateState = UPDATE_NONE;

    // Must come before the reset is queued, as it would take that message out, too. The reset
    // makes the device give up the slot, so that it answers a discovery again.
    mTransport.Withdraw([&](const sCoilMessage &Message) { return Message.mDestination == Slot; });
    mTransport.AddMessageToQueue({nCoilMessage::SOFT_RESET, UBYTE(Slot), {0}});
}

// Answered is the queued message that this one replies to, or null when nothing was asked.
void cCoilDeviceManager::Received(const sReceivedCoilMessage &Message, const sCoilMessage *Answered)
{
    if (Message.mCommand == COIL_DISCOVERY) {
        ProcessDiscoveryCommand(Message);
    } else if (Message.mCommand == COIL_DISCOVERY_REPLY) {
        const auto Reply = Message.Payload<sDiscoveryReply>();
        // A device that replies more than once counts once, with its first reply.
        if (std::ranges::find(mAnswers, Reply.MACAddress(), &sDiscoveryReply::MACAddress) == mAnswers.end())
            mAnswers.push_back(Reply);
    } else {
        // The sender is used as an index, so it has to be checked first.
        if (Message.Sender() < SLOTS) {
            sDiscoveredCoilDevice &Device = mDevices[Message.Sender()];
            Device.mSilentRounds = 0;
            // A status that nobody asked for points to a second device in the slot, since the
            // first one's status has already answered the poll.
            Device.mHasRival |= !Answered && Message.IsStatus();
        }
        // What a confirmation means depends on the message it confirms, so that one is passed on
        // instead of the reply.
        if (Answered && Message.mCommand == COIL_CONFIRMATION)
            ProcessConfirmation(*Answered);
        else if (Answered)
            ProcessStatus(Message);
    }
}

void cCoilDeviceManager::GivenUp(const sCoilMessage &Message)
{
    // The usual end of a discovery: replies do not settle the message, so when it is given up the
    // time for answers is over.
    if (Message.mCommand == COIL_DISCOVERY) {
        GivePlaces();
    } else if (Message.mCommand == COIL_ASSIGN_ID) {
        DisconnectDevice(Message.mDestination, "Assign ID message timed out");
    } else if (cCoilFirmwareUpdate::IsEnd(Message)) { // It may have restarted before it could answer.
        DisconnectDevice(Message.mDestination, "Update timed out");
    } else if (cCoilFirmwareUpdate::IsUpdateMessage(Message) && mUpdate.IsOverWithout(Message)) {
        mUpdate.Failed(mDevices[Message.mDestination]);
        DisconnectDevice(Message.mDestination, "Update failed");
    }
}

// Works in two steps. Devices whose old slot is free go back to it at once; the others wait until
// two discoveries in a row have found the same ones, and then take free slots in the order of
// their answers.
void cCoilDeviceManager::GivePlaces()
{
    std::vector<sGuest> Newcomers;
    // Taking the answers out leaves the list empty for the next discovery, which may already start
    // below.
    for (const sDiscoveryReply &Reply : std::exchange(mAnswers, {})) {
        const std::optional<sGuest> Guest = Receive(Reply);
        sDiscoveredCoilDevice *const Slot = Guest ? OldSlot(*Guest) : nullptr;
        // The device may once have been alone where another stands before it now, which has no other place.
        const bool GivesWay =
            Slot && CanFollow(*Guest->mModel) && std::ranges::any_of(Newcomers, [&](const sGuest &InFront) {
                return !CanFollow(*InFront.mModel) && FreeSlot(*InFront.mModel, InFront.mWay) == Slot;
            });
        if (Slot && !GivesWay)
            TakeIn(*Guest, *Slot);
        else if (Guest)
            Newcomers.push_back(*Guest);
    }
    // Where an answer was lost, the next device of a chain would take the place: two discoveries must agree.
    const bool Agree = std::ranges::equal(Newcomers, mNewcomers, {}, &sGuest::Address, &sGuest::Address);
    // Remembered even when the two differ, so that the next discovery is compared with this one.
    mNewcomers = Newcomers;
    if (!Agree && !Newcomers.empty()) {
        Discover();
        return;
    }
    for (const sGuest &Guest : Newcomers) {
        // Asked anew for each guest, since the one before may just have taken the first slot of
        // the pair.
        sDiscoveredCoilDevice *const Slot = FreeSlot(*Guest.mModel, Guest.mWay);
        // Receive asked this before anyone was taken in. The first newcomer may have settled the
        // family since then.
        if (Slot && SharesLinkWith(Guest.mReply.Family()))
            TakeIn(Guest, *Slot);
    }
}

// Drift and Coil devices cannot be on the link together. The hubs' slots are left out of the
// search, and a device counts from the moment it is occupied, confirmed or not.
bool cCoilDeviceManager::SharesLinkWith(sSoundbayProduct::eFamily Family) const
{
    const auto Rival = Family == sSoundbayProduct::DRIFT ? sSoundbayProduct::COIL : sSoundbayProduct::DRIFT;
    return std::ranges::none_of(std::span(mDevices).first(PRIMARY_HUB), [&](const sDiscoveredCoilDevice &Device) {
        return Device.IsOccupied() && Device.Product().mFamily == Rival;
    });
}

// Returns nothing for a reply that must not lead to a slot: the wrong family, a device that still
// has its slot, an unknown model or no open way.
std::optional<cCoilDeviceManager::sGuest> cCoilDeviceManager::Receive(const sDiscoveryReply &Reply)
{
    if (!SharesLinkWith(Reply.Family()))
        return {};
    for (const sDiscoveredCoilDevice &Device : mDevices) {
        if (!Device.IsOccupied() || Device.mMACAddress != Reply.MACAddress())
            continue;
        // The device has a slot, unless it no longer answers there: then it has forgotten it.
        if (!Device.mPresent || Device.mSilentRounds < SILENT_ROUNDS_OF_ABSENT)
            return {};
        DisconnectDevice(Device.mSlot, "Slot forgotten");
    }

    const sSoundbayDevice *const Model = FindSoundbayDevice(Reply.mDeviceId, Reply.Family());
    if (!Model) {
        if (Reply.Family() == sSoundbayProduct::DRIFT)
            ERR_TRACE("Discovery reply from unknown device type");
        else
            ERR_TRACE("Discovery reply from unknown device type 0x%02X", Reply.mDeviceId);
        return {};
    }
    const std::optional<sWayIn> Way = WayInOf(Reply, *Model);
    return Way ? std::optional(sGuest{Reply, Model, *Way}) : std::nullopt;
}

// Finds the pair of slots a device may have and the port whose link it depends on. Port 1 normally
// leads to pair 1, which is slots 2 and 3.
std::optional<cCoilDeviceManager::sWayIn> cCoilDeviceManager::WayInOf(const sDiscoveryReply &Reply,
                                                                      const sSoundbayDevice &Model) const
{
    const int Port = Reply.mPort;
    if (Reply.Family() == sSoundbayProduct::DRIFT)
        return Port < PORTS ? std::optional(sWayIn{Port, Port}) : std::nullopt;
    if (ProductOf(Model.mProductType).Is(sSoundbayProduct::HUB)) {
        const bool First = mFPGA.IsCascadeLinkUp(0), Second = mFPGA.IsCascadeLinkUp(1);
        // The first hub needs either cascade link; a second one needs both, as each hub takes up
        // one.
        const bool IsOpen = mDevices[PRIMARY_HUB].IsOccupied() ? First && Second : First || Second;
        return IsOpen ? std::optional(sWayIn{PRIMARY_HUB / 2, Port}) : std::nullopt;
    }
    // These count ports in twos: a reply from port 1 means link 2 or 3, whichever is up, and leads
    // to pair 2 or, when that is full, pair 3.
    if (Reply.HasOldFirmware() && (Model.mProductType == STRAND_ALPHA || Model.mProductType == STRAND_BETA)) {
        for (const int Linked : {2 * Port, 2 * Port + 1}) {
            if (HasLink(Linked))
                return sWayIn{2 * Port, Linked, true};
        }
        return {};
    }
    return HasLink(Port) ? std::optional(sWayIn{Port, Port}) : std::nullopt;
}

// Null when the device is not known, its slot is taken or it now comes in by another way. A search
// without a match ends at SLOTS, so mOwners must have one entry for each slot.
sDiscoveredCoilDevice *cCoilDeviceManager::OldSlot(const sGuest &Guest)
{
    const auto Slot = std::size_t(std::ranges::find(mOwners, Guest.Address()) - mOwners.begin());
    if (Slot == SLOTS || mDevices[Slot].IsOccupied())
        return nullptr;
    const int Pair = int(Slot / 2), OfWay = Guest.mWay.mPair;
    return Pair == OfWay || (Guest.mWay.mMayTakeNextPair && Pair == OfWay + 1) ? &mDevices[Slot] : nullptr;
}

// Tries the first slot of the pair, then the second for a model that can follow. Only when both
// are taken does it go to the next pair, and the way passed on does not ask for a further one.
sDiscoveredCoilDevice *cCoilDeviceManager::FreeSlot(const sSoundbayDevice &Model, const sWayIn &Way)
{
    const auto First = std::size_t(2 * Way.mPair);
    if (!mDevices[First].IsOccupied())
        return &mDevices[First];
    if (!mDevices[First + 1].IsOccupied())
        return CanFollow(Model) ? &mDevices[First + 1] : nullptr;
    if (Way.mMayTakeNextPair && HasLink(Way.mPair + 1))
        return FreeSlot(Model, {Way.mPair + 1, Way.mPort});
    return nullptr;
}

void cCoilDeviceManager::TakeIn(const sGuest &Guest, sDiscoveredCoilDevice &Device)
{
    const sDiscoveryReply &Reply = Guest.mReply;
    // Comes first, as it clears everything that is set below.
    Occupy(Device, *Guest.mModel);
    Device.mPort = UBYTE(Guest.mWay.mPort);
    Device.mMACAddress = Guest.Address();
    if (Device.IsDrift()) {
        mFPGA.RequestCoilProtocolChange(PROTOCOL_DRIFT);
        std::fill_n(Device.mIOCards, Device.Product().mCards, sExpanderCard::OF_DRIFT_DEVICE);
    } else {
        // Behind hubs the protocol stays as it is, and a hub itself does not ask for another.
        if (!Device.Product().Is(sSoundbayProduct::HUB) && !mFPGA.IsInCascadeMode())
            mFPGA.RequestCoilProtocolChange(PROTOCOL_COIL);
        std::ranges::copy(Reply.mCards, Device.mIOCards);
    }
    SetPortNumberStarts(Device);
    // Major and minor share one number: version 2.5 becomes 0x0205.
    Device.mNeedsUpdate = mUpdate.IsNeeded(Device, UWORD(Reply.mMajor << 8 | Reply.mMinor));

    std::vector<UBYTE> Assignment(std::begin(Reply.mAddress), std::end(Reply.mAddress));
    Assignment.push_back(Device.mSlot);
    // The address tells which device is meant and the last byte which slot it gets.
    // ProcessConfirmation makes the device present when this is confirmed.
    mTransport.AddMessageToQueue({nCoilMessage::ASSIGN_ID, Device.mSlot, std::move(Assignment)});

    // Clears the old entry before the new one is made, so that an address owns one slot at most. A
    // device that moves from slot 2 to 4 leaves 2 without an owner.
    std::ranges::replace(mOwners, Guest.Address(), NOBODY);
    mOwners[Device.mSlot] = Reply.IsAddressSet() ? Guest.Address() : NOBODY;
    if (cEventLogger *const Logger = Reply.IsAddressSet() ? nullptr : cEventLogger::Instance())
        Logger->EventLoggerReportExplicitErrorEvent("Discovered Strand device MAC address is not set");
}

// Starts the slot afresh, keeping only its number and a change not yet published. Without the
// latter, a loss just before would go untold.
void cCoilDeviceManager::Occupy(sDiscoveredCoilDevice &Device, const sSoundbayDevice &Model)
{
    const UBYTE Slot = Device.mSlot;
    const bool IsStillToPublish = Device.mHasChanged;
    Device = {};
    Device.mHasChanged = IsStillToPublish;
    Device.mSlot = Device.mDeviceId = Device.mSlotTag = Slot;
    Device.mModel = &Model;
    Device.mBoardId = Model.mDeviceId;
    Device.mProductType = Model.mProductType;
}

/// Another unit is looking for expanders on this link.
void cCoilDeviceManager::ProcessDiscoveryCommand(const sReceivedCoilMessage &Message)
{
    // What devices answer to that one may be heard here.
    for (sDiscoveredCoilDevice &Device : mDevices)
        Device.mRoundsWithRival = 0;
    sDiscoveredCoilDevice &Device = mDevices.front();
    // Its own search is a sign of life from the other master, just like a status.
    if (HasOtherMaster())
        Device.mSilentRounds = 0;
    // Another master is only ever put into the first slot, and only while that is free.
    if (Device.IsOccupied())
        return;
    const bool SpeaksCoil = std::memcmp(Message.mPayload, DISCOVERY_TEXT, sizeof DISCOVERY_TEXT) == 0;
    const bool IsGigabit = mFPGA.IsCascadeLinkUp(0) || mFPGA.IsCascadeLinkUp(1);
    const auto Type = !SpeaksCoil ? DRIFT_DUAL_MASTER : IsGigabit ? GABLE_DUAL_MASTER : STRAND_DUAL_MASTER;
    Occupy(Device, *GetSoundbayDevice(Type));
    std::ranges::fill(Device.mIOCards, sExpanderCard::OF_DUAL_MASTER);
    // Present at once: another master is given no ID, so no confirmation will follow.
    Device.mPresent = Device.mHasChanged = true;
}

void cCoilDeviceManager::ProcessConfirmation(const sCoilMessage &Message)
{
    // A message to all devices has no slot that could be looked up.
    if (Message.mDestination >= SLOTS)
        return;
    sDiscoveredCoilDevice &Device = mDevices[Message.mDestination];
    if (cCoilFirmwareUpdate::IsEnd(Message)) {
        // Ahead of the disconnect, which cancels an update that still holds this device. The
        // device then has to be discovered again.
        mUpdate.Succeeded(Device);
        DisconnectDevice(Device.mSlot, "Update complete");
    } else if (cCoilFirmwareUpdate::IsUpdateMessage(Message)) {
        mUpdate.Confirmed(Message);
    } else if (Message.mCommand == COIL_ASSIGN_ID) {
        Device.mPresent = Device.mHasChanged = true;
        mSockets.UpdateMicPreData();
        // A device that needs new firmware is not set up. Discover picks it up at the end of a
        // round.
        if (Device.mNeedsUpdate)
            Device.mUpdateState = UPDATE_WANTED;
        else if (Device.IsInUse())
            SetupDeviceAtPosition(Device);
    }
}

void cCoilDeviceManager::SetupDeviceAtPosition(const sDiscoveredCoilDevice &Device)
{
    const UBYTE Slot = Device.mSlot;
    // The first card decides for the whole device; one that goes with any board sends nothing.
    if (const auto Board = ExpanderCardOf(Device.mIOCards[0]).mBoard; Board != sExpanderCard::ANY_BOARD)
        mTransport.AddMessageToQueue({nCoilMessage::IO_CARD_TYPE, Slot, {Board == sExpanderCard::BOARD_TYPE_2}});
    for (int Card = 0; Card < CARDS; ++Card)
        mSockets.ConfigureNewCard(Device, Card);

    // Byte 5 is the highest, shifted down by 40 bits, so the address is printed from the top. Slot
    // 3 appears as the expander of Device2.
    const auto MAC = [&](int Byte) { return UBYTE(Device.mMACAddress >> 8 * Byte); };
    DIAGNOSTIC_TRACE("Setting up device ID: %d which is a Device%d %s %s, MAC Address: %02X:%02X:%02X:%02X:%02X:%02X",
                     Slot, Slot / 2 + 1, Slot % 2 ? "Expander" : "", Device.mModel->mName, MAC(5), MAC(4), MAC(3),
                     MAC(2), MAC(1), MAC(0));
    if (!Device.IsDrift())
        return;

    // What the keys mean is the devices' own matter.
    const auto Config = [&](UBYTE Key, int Value) {
        mTransport.AddMessageToQueue({nCoilMessage::CONFIG, Slot, {Key, UBYTE(Value)}});
    };
    if (Slot == 0 && Device.mProductType == ROOK_ALPHA) {
        Config(36, 0);
        Config(12, 0);
    }
    if (Slot == 1)
        Config(48, 1);
    // A device without a row gets 0 for keys 4 and 5, and its bare number of cards for key 39.
    const sDriftPlace Place = DriftPlaceOf(Device);
    Config(4, Place.mKey4);
    Config(39, Device.Product().mCards + Place.mKey39Extra);
    Config(5, Place.mKey5);
}

void cCoilDeviceManager::ProcessStatus(const sReceivedCoilMessage &Message)
{
    if (Message.Sender() >= SLOTS || !mDevices[Message.Sender()].IsOccupied())
        return;
    sDiscoveredCoilDevice &Device = mDevices[Message.Sender()];
    // Copies only the status part, so that the manager's own counters do not make a change.
    const sCoilDeviceStatus Before = Device;
    if (Message.mCommand == COIL_DEVICE_STATUS)
        ProcessDeviceStatus(Device, Message);
    else if (Message.mCommand == COIL_STRAND_HUB_STATUS)
        ProcessStrandHubStatus(Device, Message);
    else
        ProcessGableStatus(Device, Message);
    // Adds to a change still waiting to be published instead of replacing it.
    Device.mHasChanged |= Before != Device;
}

void cCoilDeviceManager::ProcessDeviceStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    const bool IsCoil = Device.Product().mFamily == sSoundbayProduct::COIL;
    if (IsCoil) {
        for (int Card = 0; Card < CARDS; ++Card) {
            const bool IsNew = std::exchange(Device.mIOCards[Card], Status.mCards[Card]) != Status.mCards[Card];
            if (IsNew) {
                // What was queued for the old card must not reach the new one, so it goes before
                // the new settings are queued.
                mTransport.Withdraw([&](const sCoilMessage &Message) {
                    return Message.Is(sCoilMessage::IS_FOR_CARD) && Message.mDestination == Device.mSlot &&
                           Message.Subject() == Card;
                });
            }
            // A card may also ask for its settings again without having been changed; then the
            // queue is left alone.
            if (IsNew || Bit(Status.mCardsThatAsk, Card)) {
                mSockets.UpdateMicPreData();
                mSockets.ConfigureNewCard(Device, Card);
            }
        }
        Device.mPSU1Good = Bit(Status.mBits, PSU_1_BIT);
        Device.mPSU2Good = Bit(Status.mBits, PSU_2_BIT);
    }

    const sStatusBits Bits = IsCoil ? COIL_BITS : DRIFT_BITS;
    // Read before the new status overwrites them, since the checks below look for what has just
    // been lost.
    const bool HadOnwardLink = Device.mLinks[Bits.mOnwardLink], PassedLinkOn = Device.mThruMode;
    Device.mLocked = Bit(Status.mBits, Bits.mLocked);
    for (int Link = 0; Link < PORTS; ++Link)
        Device.mLinks[Link] = Bit(Status.mBits, Bits.mFirstLink + Link);
    Device.mThruMode = Device.Product().Is(sSoundbayProduct::THRU_SWITCH) && Status.mOnward;

    // The second device of a pair has none behind it that could be lost.
    if (Device.mSlot % 2 != 0)
        return;
    // When slot 4 loses its onward link, slot 5 goes. Only the change counts, so a link that was
    // never up disconnects nobody.
    if (HadOnwardLink && !Device.mLinks[Bits.mOnwardLink])
        DisconnectDevice(Device.mSlot + 1, "Cascaded device");
    if (PassedLinkOn && !Device.mThruMode)
        DisconnectDevice(Device.mSlot + 1, "Redundant mode enabled");
}

void cCoilDeviceManager::ProcessStrandHubStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    Device.mLocked = Bit(Status.mBits, HUB_LOCKED_BIT);
    // A set bit means no link: 0x02 leaves port 1 down and the others up. CheckWays then drops the
    // devices on ports that are down.
    for (int Port = 0; Port < PORTS; ++Port)
        Device.mHubPortLinks[Port] = !Bit(Status.mOnward, Port);
}

/// Its own sockets take the numbers of the first two ports.
void cCoilDeviceManager::ProcessGableStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    Device.mLocked = Bit(Status.mBits, COIL_BITS.mLocked);
    Device.mMonaActive = Bit(Status.mBits, MONA_ACTIVE_BIT);
    // Port 2 leads to slots 4 and 5, port 3 to slots 6 and 7.
    for (const int Port : {2, 3}) {
        const bool IsUp = !Bit(Status.mGablePortsWithoutLink, Port);
        // The old state is fetched as the new one is stored, so the slots are emptied once, when
        // the link goes, and not on each status after that.
        if (std::exchange(Device.mHubPortLinks[Port], IsUp) && !IsUp) {
            DisconnectDevice(2 * Port, "Lost link");
            DisconnectDevice(2 * Port + 1, "Lost link");
        }
    }
}
