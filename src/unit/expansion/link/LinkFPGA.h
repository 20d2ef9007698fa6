#pragma once

#include "unit/board/SPIDevice.h"

#include <array>
#include <optional>

/// Lowest byte first.
using tLinkAddress = std::array<UBYTE, 6>;

enum eCoilProtocol {
    /// Gigabit, with hubs.
    PROTOCOL_CASCADE,
    PROTOCOL_COIL,
    PROTOCOL_DRIFT,
    PROTOCOL_NOT_KNOWN,
};

/// The FPGA and the PHY at the unit's end of an expander link: the state of the cable, the protocol on it, and the
/// buffers through which messages come and go.
class cLinkFPGA {
public:
    using tBytes = sSPIDevice::tBytes;
    enum ePlace { ON_MAIN_BOARD, ON_OPTION_CARD };

    /// The answer to a poll when the receive buffer is out of step.
    static constexpr UBYTE OUT_OF_STEP = 0xFF;

    cLinkFPGA(cSPIMasterBase &SPIMaster, ePlace Place);

    void SetEthernetHeaders(const tLinkAddress &Source);
    void EnableOmniPort();

    /// Asks the PHY; true when it has just lost the link. A PHY that does not answer changes nothing.
    bool GetLocalStatus();
    /// The protocol is in force from the next ChangeCoilProtocol.
    void RequestCoilProtocolChange(eCoilProtocol Protocol);
    void ChangeCoilProtocol();

    /// Only the first port exists.
    bool IsLinkUp(int Port) const { return mIsUp && Port == 0; }
    bool IsCascadeLinkUp(int Link) const;
    bool IsInCascadeMode() const { return mCascadeMode; }
    bool CanDiscover() const { return mIsUp || mPlace == ON_OPTION_CARD; }

    void SendCoilMessage(const tBytes &Message);
    /// How many bytes wait.
    UBYTE CheckForNewMessage();
    /// Gives one byte more than was said to wait.
    tBytes ReadCoilMessage(UBYTE Waiting);
    /// Answers as CheckForNewMessage does.
    UBYTE Resynchronise();

private:
    void WriteRegisterValue(UWORD Register, UBYTE Value);
    void WriteBlock(UWORD Register, const tBytes &Bytes);
    tBytes ReadBlock(UWORD Register, int Count);
    bool WaitForPHY();

    const sSPIDevice mChip;
    const ePlace mPlace;
    bool mIsUp = false;
    int mSpeed = 0;
    eCoilProtocol mProtocol = PROTOCOL_NOT_KNOWN;
    bool mChangePending = false;
    bool mCascadeMode = false;
    UWORD mTransmitRegister;
    UWORD mReceiveRegister;
};
