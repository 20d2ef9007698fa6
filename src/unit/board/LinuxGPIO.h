#pragma once

#include "base/Types.h"

/// The unit's own small inputs; all off on a desktop.
struct sLinuxGPIO {
    static constexpr int NUMBER_OF_DIP_SWITCHES = 6;

    UBYTE mDIPSwitches[NUMBER_OF_DIP_SWITCHES] = {};
    UBYTE mAdministratorReset = 0;
    UBYTE mSpare = 0;
};
using cLinuxGPIO = sLinuxGPIO;
