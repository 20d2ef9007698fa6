#pragma once

#include "SPIMaster.h"

#include <string>

/// The sensors on one FPGA; without a board there is never a reading.
class cMixFPGASensorsDriver {
public:
    cMixFPGASensorsDriver(cSPIMasterBase &, eSPIChipSelect, const std::string &Name) : mName(Name) { }

    void TickEvent() { }

    const std::string mName;
    bool mReadingTaken = false;
    /// Degrees Celsius.
    float mCoreTemperature = 0.0f;
};
