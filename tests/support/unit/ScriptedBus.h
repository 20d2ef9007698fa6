#pragma once

#include "ScriptedLink.h"

#include "unit/board/UnitHardware.h"

/// The I/O port's slot, with whichever card its id says.
struct sScriptedSlot {
    using tBytes = std::vector<UBYTE>;

    void Transfer(const cSPIMasterBase::sSPIConfig &Config, UBYTE *Data, ULONG Count);
    /// Frames a message of the Dante card; the length that it claims may be a lie.
    void DanteSays(UBYTE Command, tBytes Payload, std::optional<int> Length = {});

    UBYTE mCardId = 0x3F;
    bool mFPGAStarts = true;
    std::vector<tBytes> mControlWrites;
    tBytes mProgramRegisterWrites;
    std::vector<tBytes> mImages;
    /// Of a Dante or MADI card.
    std::vector<tBytes> mMessages;

    std::deque<UBYTE> mDanteBytes;
    bool mDanteNeverEnds = false;
    UWORD mMADIStatus[2] = {};
    /// Behind a Tether card.
    cScriptedLink mLink;
};

/// The serial bus of a unit with a Tether port and an I/O port. Its clock moves only by waits and by hand.
class cScriptedBus : public cSPIMasterBase {
public:
    /// Puts a new bus into the hardware, and for each image 100 bytes that count up from its number.
    static std::shared_ptr<cScriptedBus> FitTo(sUnitHardware &Hardware);

    void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count) override;
    void Wait(std::chrono::milliseconds Time) override { mNow += Time; }
    std::chrono::steady_clock::time_point Now() const override { return mNow; }

    cScriptedLink mTether;
    sScriptedSlot mSlot;

private:
    std::chrono::steady_clock::time_point mNow;
};
