#pragma once

#include "unit/board/HWGPIODriver.h"
#include "unit/objects/UnitSettings.h"
#include "zunet/controls/SwitchBaseDriver.h"

/// "Audio Clock Source": where the unit takes its word clock from.
class cClockSourceSelector : public cUnitSettings {
public:
    explicit cClockSourceSelector(cNonVolatileStorageManager &Storage);
    ~cClockSourceSelector() override;

protected:
    void Apply(int) override { }
};

/// "PLL Locked": a switch that only tells.
class cPLLStatusDriver : public cSwitchBaseDriver {
public:
    explicit cPLLStatusDriver(cHWGPIODriverBase &Board);
    ~cPLLStatusDriver() override { DestroyAudioObject(); }

    UBYTE ReadSwitch() override;
    void WriteSwitch(UBYTE Value) override;

private:
    cHWGPIODriverBase &mBoard;
};

/// The unit's word clock. Owns "Audio Clock Source" and "PLL Locked".
class cClockSourceSelectorDriver {
public:
    cClockSourceSelectorDriver(cNonVolatileStorageManager &Storage, cHWGPIODriverBase &Board)
        : mSelector(Storage), mPLLStatus(Board)
    {
    }

private:
    cClockSourceSelector mSelector;
    cPLLStatusDriver mPLLStatus;
};
