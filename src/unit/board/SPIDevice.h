#pragma once

#include "SPIMaster.h"

#include <vector>

/// One chip on the serial bus, at its speed.
struct sSPIDevice {
    using tBytes = std::vector<UBYTE>;

    /// What comes back is not kept.
    void Write(tBytes Bytes) const { Transfer(Bytes, true); }
    /// As many bytes come back as go out.
    tBytes Exchange(tBytes Bytes) const
    {
        Transfer(Bytes, false);
        return Bytes;
    }

    cSPIMasterBase &mMaster;
    eSPIChipSelect mChipSelect;
    UWORD mClockkHz;

private:
    void Transfer(tBytes &Bytes, bool WriteOnly) const
    {
        cSPIMasterBase::sSPIConfig Config{.mClockkHz = mClockkHz, .mWriteOnly = WriteOnly, .mChipSelect = mChipSelect};
        mMaster.SPITransaction(Config, Bytes.data(), ULONG(Bytes.size()));
    }
};
