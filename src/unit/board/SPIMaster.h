#pragma once

#include "base/Types.h"

#include <chrono>

enum eSPIChipSelect : ULONG {
    CHIP_SELECT_MIC_PREAMPS = 0,
    CHIP_SELECT_OPTION_SLOT_CONTROL = 5,
    CHIP_SELECT_OPTION_CARD_ID = 6,
    CHIP_SELECT_OPTION_CARD_DATA = 7,
    CHIP_SELECT_EXPANSION_MODULE_ID = 8,
    CHIP_SELECT_EXPANSION_MODULE = 9,
    CHIP_SELECT_EXPANDER_LINK = 11,
};

/// The board's serial bus.
class cSPIMasterBase {
public:
    struct sSPIConfig {
        UBYTE mClockPolarity = 0;
        UBYTE mClockPhase = 0;
        UWORD mClockkHz = 0;
        UBYTE mRead = 0;
        UBYTE mWriteOnly = 0;
        UBYTE mDeferredRead = 0;
        eSPIChipSelect mChipSelect = CHIP_SELECT_MIC_PREAMPS;
    };

    virtual ~cSPIMasterBase() = default;
    /// Sends the bytes; unless the configuration says otherwise, those received take their place.
    virtual void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count) = 0;
    /// Gives what hangs on the bus time to settle. Drivers wait only here.
    virtual void Wait(std::chrono::milliseconds Time) = 0;
    /// The clock by which drivers give up on a device.
    virtual std::chrono::steady_clock::time_point Now() const { return std::chrono::steady_clock::now(); }
};

/// No bus on a desktop: the data stay as they are, and there is nothing to wait for.
class cSPIMaster : public cSPIMasterBase {
public:
    void SPITransaction(sSPIConfig &, UBYTE *, ULONG) override { }
    void Wait(std::chrono::milliseconds) override { }
};
