/*
 * Sets up the Tether card and keeps its expander link going. After programming, the data chip
 * select is lent first to the EEPROM, to read the link's MAC address, and then to the FPGA, which
 * stays selected for the link's traffic.
 */
#include "TetherOptionCardDriver.h"

#include "unit/expansion/link/CoilDeviceManager.h"

using namespace std::chrono_literals;

namespace {

// The program register says who has the data chip select.
constexpr UBYTE IDLE = 0x3F;
constexpr UBYTE SELECT_EEPROM = 0x7F;
constexpr UBYTE SELECT_FPGA = 0xBF;

constexpr UBYTE EEPROM_READ = 0x03;

} // namespace

cTetherOptionCardDriver::cTetherOptionCardDriver(const sUnitHardware &Hardware, cCoilDeviceManager &Link)
    : cOptionCardDriverBase(Hardware, {IDLE, IMAGE_TETHER_CARD}), mLink(Link)
{
}

bool cTetherOptionCardDriver::SetupCard()
{
    if (!cOptionCardDriverBase::SetupCard())
        return false;
    // The wait follows successful programming only; a failure is reported at once.
    mHardware.mSPIMaster->Wait(20ms);
    return true;
}

void cTetherOptionCardDriver::DoMoreSetup()
{
    SetupProgReg(SELECT_EEPROM);
    const sSPIDevice::tBytes Answer = mData.Exchange({EEPROM_READ, 0, 0, 0, 0, 0, 0, 0, 0});
    tLinkAddress Address;
    // What comes in while the command goes out is no data, so the address is taken from the end of
    // the answer.
    std::copy(Answer.end() - Address.size(), Answer.end(), Address.begin());
    if (std::ranges::all_of(std::span(Address).last(3), [](UBYTE Byte) { return Byte == 0xFF; }))
        ERR_TRACE("TETHER MAC address not set");
    // The FPGA must be selected before the link writes its headers through it.
    SetupProgReg(SELECT_FPGA);
    mLink.FPGA().SetEthernetHeaders(Address);
}

void cTetherOptionCardDriver::TickEvent()
{
    if (mLink.TickEvent())
        mLink.CheckLink();
}
