/*
 * Powers the I/O port's slot, finds out which card is in it and runs the driver for that card. The
 * constructor does the whole sequence in a fixed order: switch the slot on, read the card's id,
 * make and set up the driver, then create its net objects in a reserved stretch of stored memory.
 * Without a driver the slot stays empty, but the memory is still reserved and the id still
 * published. Later calls are passed on to the driver when there is one.
 */
#include "PortBPlusManager.h"

#include "PortBPlusDante.h"
#include "PortBPlusMADIMk2Driver.h"
#include "PortBPlusWaves3.h"
#include "TetherOptionCardDriver.h"

using namespace std::chrono_literals;

namespace {

constexpr UWORD SLOT_CLOCK_KHZ = 2000;
constexpr UBYTE BACKPLANE_BITS = 0x07;
constexpr UBYTE ID_BITS = 0x3F;
constexpr int TETHER_CARD_WITH_DRIVER = 0x28;
constexpr int IO_PORT_FPGA_FAILURE = 4;
/// Whichever card is fitted, what follows it in stored memory keeps its place.
constexpr std::size_t STORED_BYTES_OF_CARD = 128;
/// A network card's settings lie behind a MADI card's, so each finds its own again after a swap.
constexpr std::size_t PLACE_OF_NETWORK_CARD = 96;

/// Null for none.
std::unique_ptr<cOptionCardDriverBase> MakeDriver(const sOptionCardType &Type, const sUnitHardware &Hardware,
                                                  cPortBSocketType &SocketTypes, cCoilDeviceManager &Link)
{
    // Three drivers are chosen by the kind of card, the Tether driver by its exact id. A card that
    // matches none gets no driver, and a notice is traced only for kind OTHER without channels.
    if (Type.mKind == sOptionCardType::WAVES)
        return std::make_unique<cPortBPlusWaves3>(Hardware);
    if (Type.mKind == sOptionCardType::DANTE)
        return std::make_unique<cPortBPlusDante>(Hardware, Type, SocketTypes);
    if (Type.mKind == sOptionCardType::MADI)
        return std::make_unique<cPortBPlusMADIMk2Driver>(Hardware);
    if (Type.mId == TETHER_CARD_WITH_DRIVER)
        return std::make_unique<cTetherOptionCardDriver>(Hardware, Link);
    if (Type.mKind == sOptionCardType::OTHER && Type.mChannels == 0)
        NOTIF_TRACE("Card type not supported");
    return nullptr;
}

} // namespace

cPortBPlusManager::cPortBPlusManager(const sUnitHardware &Hardware, cNonVolatileStorageManager &Storage,
                                     cPortBSocketType &SocketTypes, cCoilDeviceManager &Link)
    : mGPIODriver(*Hardware.mGPIODriver)
{
    // The slot's switches are active low: power, the LVDS lines, the card's outputs.
    const sSPIDevice Slot{*Hardware.mSPIMaster, CHIP_SELECT_OPTION_SLOT_CONTROL, SLOT_CLOCK_KHZ};
    const sSPIDevice Id{*Hardware.mSPIMaster, CHIP_SELECT_OPTION_CARD_ID, SLOT_CLOCK_KHZ};
    mGPIODriver.SetGPOState(GPO_OPTION_SLOT_A, false);
    // The low three bits are read before the first switch is written, because later writes must
    // carry them along.
    const UBYTE Backplane = Slot.Exchange({0x70, 0xF0}).front() & BACKPLANE_BITS;
    // With backplane bits of 5, the switch pattern 0x60 goes out as 0x65.
    const auto With = [&](int Switches) { return UBYTE(Backplane | Switches); };
    mGPIODriver.SetGPOState(GPO_OPTION_SLOT_B, false);
    Slot.Write({0x70, With(0xF0)});
    Hardware.mSPIMaster->Wait(100ms);
    Slot.Write({With(0x70), With(0x60)});
    // The id can be read only now that the slot has had power for 100 ms and its lines are
    // switched on.
    const UBYTE CardId = Id.Exchange({0}).front() & ID_BITS;

    const std::size_t StoredBegin = Storage.GetNextFreeAddress();
    const sOptionCardType Type = OptionCardTypeOf(CardId);
    mPreamps = Type.mPreamps;
    mCard = MakeDriver(Type, Hardware, SocketTypes, Link);
    if (mCard) {
        if (!mCard->SetupCard())
            ERR_TRACE("I/O Port H/W failed = %d", IO_PORT_FPGA_FAILURE);
        Slot.Write({With(0x60), With(0x60)});
        mGPIODriver.SetGPOState(GPO_OPTION_SLOT_A, true);
        mCard->DoMoreSetup();
        // If the free address is 1000, a MADI card stores from 1000 and the other kinds from 1096.
        // Either way whatever follows begins at 1128, so a card's blocks must not outgrow their
        // part: 96 bytes for MADI, 32 for the rest.
        if (Type.mKind != sOptionCardType::MADI)
            Storage.SetNextFreeAddress(StoredBegin + PLACE_OF_NETWORK_CARD);
        // New blocks are permitted just while the card's objects are created.
        Storage.AllowNewBlocks(true);
        mCard->CreateNetObjects(Storage);
        Storage.AllowNewBlocks(false);
    }
    Storage.SetNextFreeAddress(StoredBegin + STORED_BYTES_OF_CARD);
    mDiscovery.emplace(CardId);
}

cPortBPlusManager::~cPortBPlusManager()
{
    // Members are destroyed after this body, so the driver still exists when the line goes high.
    mGPIODriver.SetGPOState(GPO_OPTION_SLOT_B, true);
}

void cPortBPlusManager::SetRecallFlag(const bool &IsRecalled)
{
    if (mCard)
        mCard->SetRecallFlag(IsRecalled);
}

void cPortBPlusManager::TickEvent()
{
    if (mCard)
        mCard->TickEvent();
}
