#include "CoilDeviceManager.h"

#include "base/EventLogger.h"

using namespace nCoilLink;

namespace {

constexpr int TICKS_PER_SLOT = 5;
constexpr int TICKS_PER_ROUND = TICKS_PER_SLOT * SLOTS;
constexpr int MOST_SILENT_ROUNDS = 10;
constexpr int SOCKETS_PER_SLOT = 16;
constexpr char DISCOVERY_TEXT[] = "DiscoveryV2";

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
    int mFirstLink;
    int mLocked;
    /// Which of its links leads to the device behind it.
    int mOnwardLink;
};
constexpr sStatusBits COIL_BITS = {0, 4, 1};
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

constexpr sDriftPlace DRIFT_PLACES[] = {
    {ROOK_BETA, 0, 0, 0, 4, 6, 14, 2},
    {ROOK_BETA, 1, 24, 12, 3, 1, 1, 2},
    {BASTION_ALPHA, 1, 24, 12, 3, 3, 3, 0},
};

/// Any other begins at 0.
sDriftPlace DriftPlaceOf(const sCoilDeviceStatus &Device)
{
    const auto Found = std::ranges::find_if(DRIFT_PLACES, [&](const sDriftPlace &Place) {
        return Place.mProductType == Device.mProductType && Place.mSlot == Device.mSlot;
    });
    return Found == std::end(DRIFT_PLACES) ? sDriftPlace{} : *Found;
}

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

struct cCoilDeviceManager::sDiscoveryReply {
    UBYTE mAddress[6];
    UBYTE mDeviceId;
    /// Of a Coil device two digits.
    UBYTE mMajor;
    UBYTE mMinor;
    UBYTE mPort;
    UBYTE mCards[CARDS];

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mAddress, Record.mDeviceId, Record.mMajor, Record.mMinor, Record.mPort, Record.mCards);
    }

    sSoundbayProduct::eFamily Family() const { return mMajor < '0' ? sSoundbayProduct::DRIFT : sSoundbayProduct::COIL; }
    bool HasOldFirmware() const { return UBYTE((mMajor - '0') * 10 + mMinor - '0') < 20; }

    std::uint64_t MACAddress() const
    {
        std::uint64_t Address = 0;
        for (std::size_t Byte = 0; Byte < std::size(mAddress); ++Byte)
            Address |= std::uint64_t(mAddress[Byte]) << 8 * Byte;
        return Address;
    }
    bool IsAddressSet() const
    {
        constexpr ULONG SERIAL_NUMBER = 0xFFFFFF;
        return (MACAddress() & SERIAL_NUMBER) != 0 && (MACAddress() & SERIAL_NUMBER) != SERIAL_NUMBER;
    }
};

cCoilDeviceManager::cCoilDeviceManager(const sUnitHardware &Hardware, cLinkFPGA::ePlace Place,
                                       cCoilSocketSettings::fDigitalGain DigitalGain)
    : mFPGA(*Hardware.mSPIMaster, Place), mSockets(mDevices, mTransport, std::move(DigitalGain)),
      mUpdate(mTransport, Hardware.mImages, *Hardware.mSPIMaster)
{
    for (UBYTE Slot = 0; Slot < SLOTS; ++Slot)
        mDevices[Slot].mSlot = Slot;
}

bool cCoilDeviceManager::TickEvent()
{
    if (mUpdate.HasTimedOut())
        DisconnectDevice(mUpdate.Device()->mSlot, "Update timed out");
    mTransport.BeginTick();

    mTick = (mTick + 1) % TICKS_PER_ROUND;
    if (mTick == TICKS_PER_ROUND - 1) {
        Discover();
        CountSilence();
    }
    CheckWays();
    const sDiscoveredCoilDevice &Next = mDevices[std::size_t(mTick / TICKS_PER_SLOT)];
    if (mTick % TICKS_PER_SLOT == 0 && Next.mPresent && Next.mUpdateState != UPDATE_RUNS)
        mTransport.AddMessageToQueue({nCoilMessage::GET_STATUS, Next.mSlot}, cCoilTransport::AT_FRONT);

    mTransport.Transfer();
    return mTick == 0;
}

void cCoilDeviceManager::CheckLink()
{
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
        Text.resize(LETTERS);
        std::ranges::copy(Text, std::back_inserter(Payload));
    }
    std::ranges::copy(Data.mTrailingBytes, std::back_inserter(Payload));
    mTransport.AddMessageToQueue({nCoilMessage::LCD_DATA, Device, std::move(Payload)});
}

void cCoilDeviceManager::Discover()
{
    if (mUpdate.Device() || !mFPGA.CanDiscover())
        return;
    mTransport.AddMessageToQueue(
        {nCoilMessage::DISCOVERY, ALL_COIL_DEVICES, {std::begin(DISCOVERY_TEXT), std::end(DISCOVERY_TEXT)}});
    const auto Wanting = std::ranges::find(mDevices, UPDATE_WANTED, &sCoilDeviceStatus::mUpdateState);
    if (Wanting != mDevices.end())
        mUpdate.Start(*Wanting);
}

/// Only the primary hub is dropped for its silence; the others go with the port that leads to them.
void cCoilDeviceManager::CountSilence()
{
    sDiscoveredCoilDevice &Hub = mDevices[PRIMARY_HUB];
    if (!Hub.IsOccupied() || mUpdate.Device() == &Hub)
        Hub.mSilentRounds = 0;
    else if (Hub.mSilentRounds < MOST_SILENT_ROUNDS)
        ++Hub.mSilentRounds;
    else if (mFPGA.IsInCascadeMode() && !(mFPGA.IsCascadeLinkUp(0) && mFPGA.IsCascadeLinkUp(1)))
        DisconnectDevice(PRIMARY_HUB, "Timed out");
}

bool cCoilDeviceManager::HasLink(int Port) const
{
    if (!mFPGA.IsInCascadeMode())
        return mFPGA.IsLinkUp(Port);
    return Port < PORTS && (mDevices[PRIMARY_HUB].mHubPortLinks[Port] || mDevices[SECONDARY_HUB].mHubPortLinks[Port]);
}

void cCoilDeviceManager::CheckWays()
{
    const bool HasHubs = mFPGA.IsInCascadeMode();
    if (HasHubs && !mFPGA.IsCascadeLinkUp(0) && !mFPGA.IsCascadeLinkUp(1)) {
        for (const int Hub : {PRIMARY_HUB, SECONDARY_HUB})
            DisconnectDevice(Hub, "Lost link to Strand Hub");
        for (int Slot = 0; Slot < PRIMARY_HUB; ++Slot)
            DisconnectDevice(Slot, "Lost Strand Hub");
    }
    for (UBYTE Slot = 0; Slot < PRIMARY_HUB; Slot += 2) {
        const sDiscoveredCoilDevice &Device = mDevices[Slot];
        if (!Device.IsOccupied() || HasLink(Device.mPort))
            continue;
        if (HasHubs && Device.Product().Is(sSoundbayProduct::DUAL_MASTER))
            continue;
        if (!HasHubs && Device.mPort % 2 == 0)
            mTransport.AddMessageToQueue({nCoilMessage::SOFT_RESET, Slot, {0}});
        DisconnectDevice(Slot, HasHubs ? "Lost link on Strand Hub" : "Lost link");
        DisconnectDevice(Slot + 1, "Cascaded device");
    }
}

void cCoilDeviceManager::DisconnectDevice(int Slot, const char *Reason)
{
    sDiscoveredCoilDevice &Device = mDevices[std::size_t(Slot)];
    if (!Device.IsOccupied())
        return;
    DIAGNOSTIC_TRACE("Disconnecting device ID: %d, %s", Slot, Reason);
    Device.mSlotTag = NO_SLOT;
    Device.mPresent = Device.mLocked = Device.mPSU1Good = Device.mPSU2Good = false;
    std::ranges::fill(Device.mIOCards, sExpanderCard::NOT_FITTED);
    std::ranges::fill(Device.mHubPortLinks, false);
    Device.mHasChanged = true;
    if (mUpdate.Device() == &Device)
        mUpdate.CancelUpdate();
    else if (Device.mUpdateState != UPDATE_COMPLETE)
        Device.mUpdateState = UPDATE_NONE;

    mTransport.EndRetries([&](const sCoilMessage &Message) { return Message.mDestination == Slot; });
    mTransport.Withdraw([&](const sCoilMessage &Message) {
        return Message.mDestination == Slot && Message.mCommand != COIL_SOFT_RESET;
    });
    mTransport.AddMessageToQueue({nCoilMessage::SOFT_RESET, UBYTE(Slot), {0}});
}

void cCoilDeviceManager::Received(const sReceivedCoilMessage &Message, const sCoilMessage *Answered)
{
    if (Message.Sender() < SLOTS)
        mDevices[Message.Sender()].mSilentRounds = 0;

    if (Message.mCommand == COIL_DISCOVERY)
        ProcessDiscoveryCommand(Message);
    else if (Message.mCommand == COIL_DISCOVERY_REPLY)
        ProcessDiscoveryReply(Message.Payload<sDiscoveryReply>());
    else if (Answered && Message.mCommand == COIL_CONFIRMATION)
        ProcessConfirmation(*Answered);
    else if (Answered)
        ProcessStatus(Message);
}

void cCoilDeviceManager::GivenUp(const sCoilMessage &Message)
{
    if (Message.mCommand == COIL_ASSIGN_ID)
        DisconnectDevice(Message.mPayload.back(), "Assign ID message timed out");
    else if (cCoilFirmwareUpdate::IsEnd(Message)) // It may have restarted before it could answer.
        DisconnectDevice(Message.mDestination, "Update timed out");
    else if (cCoilFirmwareUpdate::IsUpdateMessage(Message))
        mUpdate.GivenUp(Message);
}

void cCoilDeviceManager::ProcessDiscoveryReply(const sDiscoveryReply &Reply)
{
    const bool IsDrift = Reply.Family() == sSoundbayProduct::DRIFT;
    const auto IsInTheWay = [&](const sDiscoveredCoilDevice &Other) {
        const auto Rival = IsDrift ? sSoundbayProduct::COIL : sSoundbayProduct::DRIFT;
        return Other.IsOccupied() && (Other.mMACAddress == Reply.MACAddress() ||
                                      (Other.mSlot < PRIMARY_HUB && Other.Product().mFamily == Rival));
    };
    if (mUpdate.Device() || std::ranges::any_of(mDevices, IsInTheWay))
        return;

    const sSoundbayDevice *const Model = FindSoundbayDevice(Reply.mDeviceId, Reply.Family());
    if (!Model) {
        if (IsDrift)
            ERR_TRACE("Discovery reply from unknown device type");
        else
            ERR_TRACE("Discovery reply from unknown device type 0x%02X", Reply.mDeviceId);
        return;
    }
    const sSoundbayProduct &Product = ProductOf(Model->mProductType);
    const std::optional<sWayIn> Way = WayInOf(Reply, *Model);
    if (!Way)
        return;
    if (IsDrift)
        mFPGA.RequestCoilProtocolChange(PROTOCOL_DRIFT);
    else if (!Product.Is(sSoundbayProduct::HUB) && !mFPGA.IsInCascadeMode())
        mFPGA.RequestCoilProtocolChange(PROTOCOL_COIL);
    const sDiscoveredCoilDevice *const Free = FreeSlot(Product, *Way);
    if (!Free)
        return;

    sDiscoveredCoilDevice &Device = Occupy(Free->mSlot, *Model);
    Device.mPort = UBYTE(Way->mPort);
    Device.mMACAddress = Reply.MACAddress();
    if (IsDrift)
        std::fill_n(Device.mIOCards, Product.mCards, sExpanderCard::OF_DRIFT_DEVICE);
    else
        std::ranges::copy(Reply.mCards, Device.mIOCards);
    SetPortNumberStarts(Device);
    Device.mNeedsUpdate = mUpdate.IsNeeded(*Model, UWORD(Reply.mMajor << 8 | Reply.mMinor));

    std::vector<UBYTE> Assignment(std::begin(Reply.mAddress), std::end(Reply.mAddress));
    Assignment.push_back(Device.mSlot);
    mTransport.AddMessageToQueue({nCoilMessage::ASSIGN_ID, ALL_COIL_DEVICES, std::move(Assignment)});
    if (cEventLogger *const Logger = Reply.IsAddressSet() ? nullptr : cEventLogger::Instance())
        Logger->EventLoggerReportExplicitErrorEvent("Discovered Strand device MAC address is not set");
}

std::optional<cCoilDeviceManager::sWayIn> cCoilDeviceManager::WayInOf(const sDiscoveryReply &Reply,
                                                                      const sSoundbayDevice &Model) const
{
    const int Port = Reply.mPort;
    bool IsOpen = false;
    if (Reply.Family() == sSoundbayProduct::DRIFT) {
        IsOpen = Port < PORTS;
    } else if (ProductOf(Model.mProductType).Is(sSoundbayProduct::HUB)) {
        const bool First = mFPGA.IsCascadeLinkUp(0), Second = mFPGA.IsCascadeLinkUp(1);
        IsOpen = mDevices[PRIMARY_HUB].IsOccupied() ? First && Second : First || Second;
    } else if (Reply.HasOldFirmware() && (Model.mProductType == STRAND_ALPHA || Model.mProductType == STRAND_BETA)) {
        for (const int Linked : {2 * Port, 2 * Port + 1}) {
            if (HasLink(Linked))
                return sWayIn{2 * Port, Linked, true};
        }
    } else {
        IsOpen = HasLink(Port);
    }
    return IsOpen ? std::optional(sWayIn{Port, Port}) : std::nullopt;
}

sDiscoveredCoilDevice *cCoilDeviceManager::FreeSlot(const sSoundbayProduct &Product, const sWayIn &Way)
{
    const bool IsHub = Product.Is(sSoundbayProduct::HUB);
    const std::size_t First = IsHub ? PRIMARY_HUB : std::size_t(2 * Way.mPair);
    if (!mDevices[First].IsOccupied())
        return &mDevices[First];
    if (!mDevices[First + 1].IsOccupied())
        return IsHub || Product.Is(sSoundbayProduct::CASCADABLE) ? &mDevices[First + 1] : nullptr;
    if (Way.mMayTakeNextPair && HasLink(Way.mPair + 1))
        return FreeSlot(Product, {Way.mPair + 1, Way.mPort});
    return nullptr;
}

sDiscoveredCoilDevice &cCoilDeviceManager::Occupy(int Slot, const sSoundbayDevice &Model)
{
    sDiscoveredCoilDevice &Device = mDevices[std::size_t(Slot)];
    const bool IsStillToPublish = Device.mHasChanged;
    Device = {};
    Device.mHasChanged = IsStillToPublish;
    Device.mSlot = Device.mDeviceId = Device.mSlotTag = UBYTE(Slot);
    Device.mModel = &Model;
    Device.mBoardId = Model.mDeviceId;
    Device.mProductType = Model.mProductType;
    return Device;
}

/// Another unit is looking for expanders on this link.
void cCoilDeviceManager::ProcessDiscoveryCommand(const sReceivedCoilMessage &Message)
{
    if (mDevices.front().IsOccupied())
        return;
    const bool SpeaksCoil = std::memcmp(Message.mPayload, DISCOVERY_TEXT, sizeof DISCOVERY_TEXT) == 0;
    const bool IsGigabit = mFPGA.IsCascadeLinkUp(0) || mFPGA.IsCascadeLinkUp(1);
    const auto Type = !SpeaksCoil ? DRIFT_DUAL_MASTER : IsGigabit ? GABLE_DUAL_MASTER : STRAND_DUAL_MASTER;
    sDiscoveredCoilDevice &Device = Occupy(0, *GetSoundbayDevice(Type));
    std::ranges::fill(Device.mIOCards, sExpanderCard::OF_DUAL_MASTER);
    Device.mPresent = Device.mHasChanged = true;
}

void cCoilDeviceManager::ProcessConfirmation(const sCoilMessage &Message)
{
    if (Message.mCommand == COIL_SOFT_RESET) {
        DisconnectDevice(Message.mDestination, "Soft reset");
    } else if (cCoilFirmwareUpdate::IsEnd(Message)) {
        DisconnectDevice(Message.mDestination, "Update complete");
    } else if (cCoilFirmwareUpdate::IsUpdateMessage(Message)) {
        mUpdate.Confirmed(Message);
    } else if (Message.mCommand == COIL_ASSIGN_ID) {
        sDiscoveredCoilDevice &Device = mDevices[Message.mPayload.back()];
        if (!Device.IsOccupied() || Device.mPresent)
            return;
        Device.mPresent = Device.mHasChanged = true;
        mSockets.UpdateMicPreData();
        if (Device.mNeedsUpdate)
            Device.mUpdateState = UPDATE_WANTED;
        else if (Device.Product().HasLocalIO())
            SetupDeviceAtPosition(Device);
    }
}

void cCoilDeviceManager::SetupDeviceAtPosition(const sDiscoveredCoilDevice &Device)
{
    const UBYTE Slot = Device.mSlot;
    if (const auto Board = ExpanderCardOf(Device.mIOCards[0]).mBoard; Board != sExpanderCard::ANY_BOARD)
        mTransport.AddMessageToQueue({nCoilMessage::IO_CARD_TYPE, Slot, {Board == sExpanderCard::BOARD_TYPE_2}});
    for (int Card = 0; Card < CARDS; ++Card)
        mSockets.ConfigureNewCard(Device, Card);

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
    const sCoilDeviceStatus Before = Device;
    if (Message.mCommand == COIL_DEVICE_STATUS)
        ProcessDeviceStatus(Device, Message);
    else if (Message.mCommand == COIL_STRAND_HUB_STATUS)
        ProcessStrandHubStatus(Device, Message);
    else
        ProcessGableStatus(Device, Message);
    Device.mHasChanged |= Before != Device;
}

void cCoilDeviceManager::ProcessDeviceStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    const bool IsCoil = Device.Product().mFamily == sSoundbayProduct::COIL;
    if (IsCoil) {
        for (int Card = 0; Card < CARDS; ++Card) {
            const bool IsNew = std::exchange(Device.mIOCards[Card], Status.mCards[Card]) != Status.mCards[Card];
            if (IsNew || Bit(Status.mCardsThatAsk, Card)) {
                mSockets.UpdateMicPreData();
                mSockets.ConfigureNewCard(Device, Card);
            }
        }
        Device.mPSU1Good = Bit(Status.mBits, PSU_1_BIT);
        Device.mPSU2Good = Bit(Status.mBits, PSU_2_BIT);
    }

    const sStatusBits Bits = IsCoil ? COIL_BITS : DRIFT_BITS;
    const bool HadOnwardLink = Device.mLinks[Bits.mOnwardLink], PassedLinkOn = Device.mThruMode;
    Device.mLocked = Bit(Status.mBits, Bits.mLocked);
    for (int Link = 0; Link < PORTS; ++Link)
        Device.mLinks[Link] = Bit(Status.mBits, Bits.mFirstLink + Link);
    Device.mThruMode = Device.Product().Is(sSoundbayProduct::THRU_SWITCH) && Status.mOnward;

    if (Device.mSlot % 2 != 0)
        return;
    if (HadOnwardLink && !Device.mLinks[Bits.mOnwardLink])
        DisconnectDevice(Device.mSlot + 1, "Cascaded device");
    if (PassedLinkOn && !Device.mThruMode)
        DisconnectDevice(Device.mSlot + 1, "Redundant mode enabled");
}

void cCoilDeviceManager::ProcessStrandHubStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    Device.mLocked = Bit(Status.mBits, HUB_LOCKED_BIT);
    for (int Port = 0; Port < PORTS; ++Port)
        Device.mHubPortLinks[Port] = !Bit(Status.mOnward, Port);
}

/// Its own sockets take the numbers of the first two ports.
void cCoilDeviceManager::ProcessGableStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message)
{
    const auto Status = Message.Payload<sStatusReply>();
    Device.mLocked = Bit(Status.mBits, COIL_BITS.mLocked);
    Device.mMonaActive = Bit(Status.mBits, MONA_ACTIVE_BIT);
    for (const int Port : {2, 3}) {
        const bool IsUp = !Bit(Status.mGablePortsWithoutLink, Port);
        if (std::exchange(Device.mHubPortLinks[Port], IsUp) && !IsUp) {
            DisconnectDevice(2 * Port, "Lost link");
            DisconnectDevice(2 * Port + 1, "Lost link");
        }
    }
}
