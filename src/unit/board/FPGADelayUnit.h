#pragma once

#include "FDSPDriver.h"

/// The delay lines of all channels. Inputs use the channels 0 to 63, mixes FIRST_MIX_CHANNEL and up.
class cFPGADelayUnitBase {
public:
    static constexpr UWORD FIRST_MIX_CHANNEL = 64;

    virtual ~cFPGADelayUnitBase() = default;
    virtual void WriteDelayAmount(UWORD Channel, ULONG Samples) = 0;
};

class cFPGADelayUnit : public cFPGADelayUnitBase {
public:
    cFPGADelayUnit(cFDSPDriver &FDSPDriver, UWORD NumberOfChannels)
        : mFDSPDriver(FDSPDriver), mNumberOfChannels(NumberOfChannels)
    {
    }

    void WriteDelayAmount(UWORD Channel, ULONG Samples) override;

private:
    cFDSPDriver &mFDSPDriver;
    const UWORD mNumberOfChannels;
};
