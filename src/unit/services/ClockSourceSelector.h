#pragma once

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

class cClockSourceSelectorDriver;

/// "PLL Locked": a switch that only tells.
class cPLLStatusDriver : public cSwitchBaseDriver {
public:
    explicit cPLLStatusDriver(const cClockSourceSelectorDriver &Selector);
    ~cPLLStatusDriver() override { DestroyAudioObject(); }

    UBYTE ReadSwitch() override;
    void WriteSwitch(UBYTE Value) override;

private:
    const cClockSourceSelectorDriver &mSelector;
};

/// The unit's word clock. Owns "Audio Clock Source" and "PLL Locked".
class cClockSourceSelectorDriver {
public:
    explicit cClockSourceSelectorDriver(cNonVolatileStorageManager &Storage) : mSelector(Storage) { }
    virtual ~cClockSourceSelectorDriver() = default;

    /// A desktop has no clock to lock to.
    virtual bool GetPLLLocked() const { return false; }

private:
    cClockSourceSelector mSelector;
    cPLLStatusDriver mPLLStatus{*this};
};
