#pragma once

#include "Object.h"

/// How pages show delays. The unit only keeps it, so that all show them alike.
namespace nDelaySettings {

enum eDelayUnits : UBYTE { MILLISECONDS, METRES, FEET, SAMPLES };

inline constexpr sObject OBJECT{"Delay Settings", 4};

inline constexpr sByteParameter INPUT_UNITS{.mId = 0x1000, .mDefault = MILLISECONDS};
inline constexpr sByteParameter ZONE_UNITS{.mId = 0x1001, .mDefault = MILLISECONDS};
inline constexpr sByteParameter XOVER_UNITS{.mId = 0x1002, .mDefault = MILLISECONDS};
/// Of the air, in 1/256 °C above 0x8000: -20 to 40 °C.
inline constexpr sWordParameter TEMPERATURE{.mId = 0x1003, .mMin = 0x6C00, .mMax = 0xA800, .mDefault = 0x9400};

} // namespace nDelaySettings
