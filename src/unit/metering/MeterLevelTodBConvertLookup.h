#pragma once

#include "base/Types.h"

#include <array>

/// Linear meter words as levels. Entry i is the level of i / 16384 of full scale.
class cMeterLevelTodBConvertLookup {
public:
    static constexpr int NUMBER_OF_ENTRIES = 16384;

    cMeterLevelTodBConvertLookup();

    GAIN operator[](std::size_t Entry) const { return mLevels[Entry]; }
    /// A 15-bit word; what lies above is full scale.
    GAIN GetdBFromMeter(ULONG Word) const { return Word > 0x7FFF ? GAIN(0) : mLevels[Word / 2]; }

private:
    std::array<GAIN, NUMBER_OF_ENTRIES> mLevels;
};

extern const cMeterLevelTodBConvertLookup gMeterTodBLookup;
