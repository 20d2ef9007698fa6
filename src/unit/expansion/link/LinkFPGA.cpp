/*
 * Talks to the link FPGA over SPI in frames that begin with an operation and a register number,
 * low byte first. GetLocalStatus asks the PHY through its request, status and result registers and
 * turns the answer into mIsUp and mProtocol. A new protocol is only marked as pending, there or in
 * RequestCoilProtocolChange; ChangeCoilProtocol then writes the port mode and switches the
 * transmit and receive registers. Sending, polling and reading messages use the pair of registers
 * in force at that moment.
 */
#include "LinkFPGA.h"

#include "base/Trace.h"

#include <utility>

namespace {

constexpr UWORD CLOCK_KHZ = 1000;

enum eOperation : UBYTE { READ_BYTE, WRITE_BYTE, READ_BLOCK, WRITE_BLOCK };
/// Operation, count and register.
constexpr int BLOCK_HEAD = 4;

constexpr UWORD GIGABIT_START = 0x0202;
constexpr UWORD GIGABIT_HEADER = 0x0308;
constexpr UWORD PHY_REQUEST = 0x0400;
constexpr UWORD PHY_RESULT = 0x0404;
constexpr UWORD PHY_ACKNOWLEDGE = 0x0406;
constexpr UWORD PHY_STATUS = 0x0800;
constexpr UWORD COIL_HEADER = 0x1300;
constexpr UWORD PORT_MODE = 0x1900;

constexpr UBYTE PHY_READ = 0x40;
constexpr UBYTE PHY_LINK_REGISTER = 17;
constexpr UBYTE PHY_DONE = 0x08;
constexpr int MOST_STATUS_READS = 100;

// The upper byte of the PHY's link register.
constexpr UBYTE LINK_RESOLVED = 0x08;
constexpr int SPEED_SHIFT = 6;
enum eSpeed { MBIT_10, MBIT_100, MBIT_1000 };

/// In the order of eCoilProtocol.
constexpr struct {
    UBYTE mPortMode;
    UWORD mTransmitRegister;
    UWORD mReceiveRegister;
} PROTOCOLS[] = {{3, 0x0900, 0x0A00}, {2, 0x1700, 0x1800}, {6, 0x1700, 0x1800}};

cLinkFPGA::tBytes BlockHead(eOperation Operation, std::size_t Count, int Register)
{
    // The count travels as one less, so a byte covers 1 to 256 bytes; a count of 0 would go out as
    // 255 and mean 256.
    return {Operation, UBYTE(Count - 1), UBYTE(Register), UBYTE(Register >> 8)};
}

} // namespace

cLinkFPGA::cLinkFPGA(cSPIMasterBase &SPIMaster, ePlace Place)
    : mChip{SPIMaster, Place == ON_MAIN_BOARD ? CHIP_SELECT_EXPANDER_LINK : CHIP_SELECT_OPTION_CARD_DATA, CLOCK_KHZ},
      mPlace(Place)
{
    const auto &First = PROTOCOLS[Place == ON_MAIN_BOARD ? PROTOCOL_COIL : PROTOCOL_CASCADE];
    mTransmitRegister = First.mTransmitRegister;
    mReceiveRegister = First.mReceiveRegister;
}

void cLinkFPGA::WriteRegisterValue(UWORD Register, UBYTE Value)
{
    mChip.Write({WRITE_BYTE, UBYTE(Register), UBYTE(Register >> 8), Value});
}

void cLinkFPGA::WriteBlock(UWORD Register, const tBytes &Bytes)
{
    tBytes Frame = BlockHead(WRITE_BLOCK, Bytes.size(), Register);
    Frame.insert(Frame.end(), Bytes.begin(), Bytes.end());
    mChip.Write(std::move(Frame));
}

cLinkFPGA::tBytes cLinkFPGA::ReadBlock(UWORD Register, int Count)
{
    tBytes Frame = BlockHead(READ_BLOCK, std::size_t(Count), Register);
    // The answer comes in while the frame goes out, so the padding clocks in the data, and the
    // four bytes received during the head are dropped.
    Frame.resize(std::size_t(BLOCK_HEAD + Count));
    Frame = mChip.Exchange(std::move(Frame));
    return {Frame.begin() + BLOCK_HEAD, Frame.end()};
}

void cLinkFPGA::SetEthernetHeaders(const tLinkAddress &Source)
{
    // Words of four bytes, with the broadcast address as destination.
    const auto Header = [&](const tBytes &Type) {
        // Each word holds its bytes in reverse: read from its end, the second word gives FF, FF,
        // Source[5], Source[4], which completes the destination and begins the source.
        tBytes Bytes = {0xFF, 0xFF, 0xFF, 0xFF, Source[4], Source[5], 0xFF, 0xFF};
        Bytes.insert(Bytes.end(), Source.begin(), Source.begin() + 4);
        Bytes.insert(Bytes.end(), Type.begin(), Type.end());
        return Bytes;
    };
    WriteBlock(COIL_HEADER, Header({0, 0, 0xDD, 0}));
    WriteBlock(GIGABIT_HEADER, Header({0, 0, 0xEE, 0x04, 0, 0}));
}

void cLinkFPGA::EnableOmniPort()
{
    WriteRegisterValue(PORT_MODE, PROTOCOLS[PROTOCOL_COIL].mPortMode);
}

bool cLinkFPGA::WaitForPHY()
{
    for (int Reads = 0; Reads < MOST_STATUS_READS; ++Reads) {
        if (ReadBlock(PHY_STATUS, 3).front() & PHY_DONE)
            return true;
    }
    return false;
}

bool cLinkFPGA::GetLocalStatus()
{
    WriteBlock(PHY_REQUEST, {PHY_READ, PHY_LINK_REGISTER});
    if (!WaitForPHY())
        return false;
    const UBYTE Status = ReadBlock(PHY_RESULT, 2).back();
    WriteRegisterValue(PHY_ACKNOWLEDGE, 1);
    WaitForPHY();

    const int Speed = Status >> SPEED_SHIFT;
    // Another device may have taken the cable since the last time.
    const bool IsOther = std::exchange(mSpeed, Speed) != Speed && mIsUp;
    // A change of speed on a link that is up counts as a loss first. From 100 Mbit (0x48) to
    // gigabit (0x88) one call returns true, and the next finds the speed unchanged and brings the
    // link up as PROTOCOL_CASCADE.
    const bool IsResolved = Status & LINK_RESOLVED && !IsOther;
    // There is no loss to report here: a link that was up at another speed has been taken down by
    // an earlier call.
    if (IsResolved && Speed == MBIT_10) {
        DIAGNOSTIC_TRACE("Ignoring 10Mbps Link");
        mIsUp = false;
        return false;
    }
    if (IsResolved == mIsUp || (IsResolved && Speed > MBIT_1000))
        return false;
    mIsUp = IsResolved;
    mProtocol = mIsUp && Speed == MBIT_1000 ? PROTOCOL_CASCADE : PROTOCOL_DRIFT;
    // Set even when the protocol stays the same, so the port mode is written again after the link
    // comes or goes.
    mChangePending = true;
    return !mIsUp;
}

void cLinkFPGA::RequestCoilProtocolChange(eCoilProtocol Protocol)
{
    mChangePending |= std::exchange(mProtocol, Protocol) != Protocol;
}

void cLinkFPGA::ChangeCoilProtocol()
{
    if (!std::exchange(mChangePending, false))
        return;
    // Needs one of the three protocols that have a row; PROTOCOL_NOT_KNOWN has none.
    WriteRegisterValue(PORT_MODE, PROTOCOLS[mProtocol].mPortMode);
    mTransmitRegister = PROTOCOLS[mProtocol].mTransmitRegister;
    mReceiveRegister = PROTOCOLS[mProtocol].mReceiveRegister;
    mCascadeMode = mProtocol == PROTOCOL_CASCADE;
    if (mCascadeMode)
        WriteRegisterValue(GIGABIT_START, 1);
}

bool cLinkFPGA::IsCascadeLinkUp(int Link) const
{
    return mPlace == ON_MAIN_BOARD ? mIsUp && mProtocol == PROTOCOL_CASCADE : IsLinkUp(Link);
}

void cLinkFPGA::SendCoilMessage(const tBytes &Message)
{
    WriteBlock(mTransmitRegister, Message);
}

UBYTE cLinkFPGA::CheckForNewMessage()
{
    return mChip.Exchange({READ_BYTE, UBYTE(mReceiveRegister), UBYTE(mReceiveRegister >> 8), 0}).back();
}

cLinkFPGA::tBytes cLinkFPGA::ReadCoilMessage(UBYTE Waiting)
{
    return ReadBlock(mReceiveRegister + 1, Waiting + 1);
}

UBYTE cLinkFPGA::Resynchronise()
{
    tBytes Frame = BlockHead(READ_BLOCK, 2, mReceiveRegister + 1);
    Frame.resize(BLOCK_HEAD + 2);
    // The count stands in the fourth byte received, the same place where CheckForNewMessage finds
    // it.
    return mChip.Exchange(std::move(Frame))[BLOCK_HEAD - 1];
}
