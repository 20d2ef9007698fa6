#pragma once

#include "base/Types.h"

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
};

/// No bus on a desktop: the data stay as they are.
class cSPIMaster : public cSPIMasterBase {
public:
    void SPITransaction(sSPIConfig &, UBYTE *, ULONG) override { }
};
