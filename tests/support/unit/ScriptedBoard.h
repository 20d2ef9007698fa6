#pragma once

#include "unit/board/HWGPIODriver.h"

#include <array>
#include <atomic>

/// A board whose inputs a test sets and whose outputs it reads, from any thread.
class cScriptedBoard : public cHWGPIODriverBase {
public:
    void SetGPOState(eHWGPIOIdents Output, bool On) override { mOutputs.at(Output) = On; }
    bool GetGPIState(UBYTE Input) override { return mInputs.at(Input); }
    bool IsClockLocked() override { return mIsClockLocked; }

    std::array<std::atomic<bool>, 32> mInputs = {};
    std::array<std::atomic<bool>, 32> mOutputs = {};
    std::atomic<bool> mIsClockLocked = false;
};
