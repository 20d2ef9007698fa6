/*
 * Sets up a slot for a GPIO interface on top of the common slot manager, and gives it the recall
 * flags for contacts and outputs.
 */
#pragma once

#include "IPCtlrManagerBase.h"

/// The slot of a GPIO interface: its contacts are keys, its outputs LEDs.
class cGPIOUnitManager : public cIPCtlrManagerBase {
public:
    cGPIOUnitManager(const sSlot &Slot, const sUnit &Unit)
        : cIPCtlrManagerBase(Slot, Unit, {0xAA43, 0x13CC},
                             {.mParameters = {},
                              .mLabel = {},
                              .mRecalledKeys = &FlagsOf(Slot, Unit)[tFilter::eInputs],
                              .mRecalledLEDs = &FlagsOf(Slot, Unit)[tFilter::eOutputs]})
    {
        Start();
    }

private:
    using tFilter = sGPIOControllerSceneSafeRecallFilter;

    // Static, because the flags are needed for the base's arguments, before this object is
    // complete.
    static const tFilter &FlagsOf(const sSlot &Slot, const sUnit &Unit)
    {
        return Unit.mFollowers.mRecall.mFilter.mGPIOControllers[Slot.mIndex];
    }
};
