#pragma once

#include "IPCtlrManagerBase.h"

#include "model/scenes/UnitSceneSafesOrRecallFilter.h"

/// The slot of a GPIO interface: its contacts are keys, its outputs LEDs.
class cGPIOUnitManager : public cIPCtlrManagerBase {
public:
    cGPIOUnitManager(const sSlot &Slot, const sUnit &Unit)
        : cIPCtlrManagerBase(Slot, Unit, {0xAA43, 0x13CC}, {.mParameters = {}, .mLabel = {}, .mSafeAtFirst = true})
    {
        Start();
    }

    void SetRecallFilters(const cUnitSceneSafesOrRecallFilter &Filter) override
    {
        const auto &Flags = Filter.mGPIOControllers[SlotIndex()];
        mBank.SetRecallFilter(Flags.mEntries + Flags.eInputs, Flags.mEntries + Flags.eOutputs);
    }
};
