/*
 * Runs the card by a repeated exchange in which the settings go out and the status of the links
 * comes back in the same transfer. CreateNetObjects has to come before the first tick.
 */
#include "PortBPlusMADIMk2Driver.h"

namespace {

constexpr UBYTE IDLE = 0x7F;
constexpr UBYTE RUNNING = 0x81;
constexpr UBYTE CONTROL_MESSAGE = 0x01;
constexpr int TICKS_BETWEEN_TRANSFERS = 50;

} // namespace

cPortBPlusMADIMk2Driver::cPortBPlusMADIMk2Driver(const sUnitHardware &Hardware)
    : cOptionCardDriverBase(Hardware, {IDLE, IMAGE_MADI_CARD, "Port B Plus MADI Mk2 FPGA Programming failed"})
{
}

bool cPortBPlusMADIMk2Driver::SetupCard()
{
    if (!cOptionCardDriverBase::SetupCard())
        return false;
    SetupProgReg(RUNNING);
    return true;
}

void cPortBPlusMADIMk2Driver::TickEvent()
{
    // A change skips the count and transfers at once; otherwise the 50th tick does, and either way
    // counting starts anew.
    if (!mNetObject->TakeChange() && ++mTicks < TICKS_BETWEEN_TRANSFERS)
        return;
    mTicks = 0;
    const auto Control = mNetObject->Control();
    const sSPIDevice::tBytes Answer =
        mData.Exchange({CONTROL_MESSAGE, 0, 0, Control.mLinks[0], Control.mLinks[1], Control.mMode, Control.mGlobal});

    cFieldReader Reader(Answer.data(), Answer.size());
    // One byte, then three for each link: with two links these are all seven bytes of the
    // transfer.
    Reader.Skip(1);
    for (int Link = 0; Link < nMADI::LINKS; ++Link) {
        UWORD Status = 0;
        Reader.Skip(1);
        Reader.Field(Status);
        mNetObject->SendOutNewStatus(Link, Status);
    }
}
