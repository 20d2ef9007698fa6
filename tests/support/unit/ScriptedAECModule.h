/*
 * Plays a module at the far end of a serial bus, answering each transaction at once from plain
 * fields that a test sets before and reads after. The first bytes of a frame pick the flash, the
 * status or an FPGA, and the answer then overwrites the frame in the caller's buffer. Programming
 * or erasing the flash takes an enabling command before it and a status poll after it, a sequence
 * kept by two private flags.
 */
#pragma once

#include "unit/board/SPIMaster.h"

#include <algorithm>
#include <map>
#include <optional>
#include <utility>
#include <vector>

/// A bus with the echo canceller's module on it: a flash, a status and two FPGAs. Its clock moves only by waits.
class cScriptedAECModule : public cSPIMasterBase {
public:
    using tBytes = std::vector<UBYTE>;

    void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count) override
    {
        if (Config.mChipSelect != CHIP_SELECT_EXPANSION_MODULE)
            return;
        tBytes Answer(Count);
        const tBytes Frame(Data, Data + Count);
        if (Frame[0] == 4) {
            Flash(Frame, Answer);
        } else if (Frame[0] == 5) {
            mFanDrive = Frame[1];
            mRestarts += Frame[2] == 1;
            Answer = {0, mStatus, mFanTach};
        } else if (Frame[1] == 0x4C) {
            Answer.at(13) = mFPGAStatus[Frame[0]];
        } else {
            Host(Frame, Answer);
        }
        // The command has already taken effect by now; only what is read back is replaced.
        if (mStuckAt)
            std::ranges::fill(Answer, *mStuckAt);
        if (!Config.mWriteOnly)
            std::ranges::copy(Answer, Data);
    }
    void Wait(std::chrono::milliseconds Time) override { mNow += Time; }
    std::chrono::steady_clock::time_point Now() const override { return mNow; }

    tBytes mFlash = tBytes(0x400000, 0x55);
    int mErasures = 0;
    /// A byte of the flash that takes nothing.
    std::size_t mWornAddress = 0x400000;
    /// What every byte of every answer is.
    std::optional<UBYTE> mStuckAt;
    UBYTE mStatus = 0x83;
    UBYTE mFPGAStatus[2] = {0xBF, 0xBF};
    UBYTE mFanDrive = 0;
    UBYTE mFanTach = 100;
    int mRestarts = 0;
    /// What the FPGAs have been told, by channel and command.
    std::map<std::pair<int, int>, SLONG> mSettings;
    std::vector<tBytes> mHostFrames;
    UWORD mMeters[48] = {};

private:
    void Flash(const tBytes &Frame, tBytes &Answer)
    {
        const UBYTE Command = Frame[1];
        // The poll itself ends the busy state: the first one after a write answers 1, the next 0.
        // Until it comes, other commands are ignored and answered with zeros.
        if (Command == 0x05)
            Answer[2] = std::exchange(mIsBusy, false);
        if (mIsBusy || Command == 0x05)
            return;
        if (Command == 0x06) {
            mCanWrite = true;
            return;
        }
        const auto Address = std::size_t(Frame[2] << 16 | Frame[3] << 8 | Frame[4]);
        if (Command == 0x03) {
            std::copy_n(&mFlash[Address], Frame.size() - 5, &Answer[5]);
            return;
        }
        if (!std::exchange(mCanWrite, false))
            return;
        mIsBusy = true;
        if (Command == 0x02) {
            // Programming only clears bits: 0x55 with 0x0F written over it becomes 0x05. The mask
            // 0xFF leaves the worn byte as it was.
            for (std::size_t i = 0; i + 5 < Frame.size(); ++i)
                mFlash[Address + i] &= Address + i == mWornAddress ? 0xFF : Frame[5 + i];
        } else {
            const std::size_t Size = Command == 0x20 ? 0x1000 : 0x10000;
            // Rounds down to the start of the block: with a size of 0x1000, address 0x12345 erases
            // 0x12000 to 0x12FFF.
            std::fill_n(&mFlash[Address / Size * Size], Size, 0xFF);
            ++mErasures;
        }
    }
    void Host(const tBytes &Frame, tBytes &Answer)
    {
        mHostFrames.push_back(Frame);
        // Two entries of six bytes: command, channel, and a value with its high byte first.
        // Command 0 marks an empty entry; channel 2 of FPGA 1 is filed under 6 * 1 + 2 = 8.
        for (const UBYTE *Entry : {&Frame[2], &Frame[8]}) {
            if (Entry[0] != 0)
                mSettings[{6 * Frame[0] + Entry[1], Entry[0]}] =
                    Entry[2] << 24 | Entry[3] << 16 | Entry[4] << 8 | Entry[5];
        }
        // The last meter ends at byte 49, so the frame needs 50 bytes or at() throws.
        for (std::size_t Meter = 0; Meter < 24; ++Meter) {
            Answer.at(2 + 2 * Meter) = UBYTE(mMeters[24 * Frame[0] + Meter] >> 8);
            Answer.at(3 + 2 * Meter) = UBYTE(mMeters[24 * Frame[0] + Meter]);
        }
    }

    bool mCanWrite = false;
    bool mIsBusy = false;
    std::chrono::steady_clock::time_point mNow;
};
