#pragma once

#include "Object.h"

/// A test signal that can be patched like any source.
namespace nSignalGenerator {

/// "Sine", "White Noise", "Pink Noise" and "Band Pass".
enum eSignalType : UBYTE { SINE, WHITE_NOISE, PINK_NOISE, BAND_PASS_NOISE };

inline constexpr sBlock GENERATOR{"Signal Generator ", 4};
inline constexpr int COUNT = 8;

inline constexpr sByteParameter TYPE{.mId = 0x1000, .mDefault = SINE};
inline constexpr sWordParameter FREQUENCY{
    .mId = 0x1001, .mMin = FrequencyWordOf(20), .mMax = FrequencyWordOf(20000), .mDefault = FrequencyWordOf(440)};
inline constexpr sGainParameter LEVEL{.mId = 0x1002, .mMin = -72, .mMax = 18, .mDefault = 10.0 / 256};
inline constexpr sFlagParameter MUTE{0x1003};

} // namespace nSignalGenerator
