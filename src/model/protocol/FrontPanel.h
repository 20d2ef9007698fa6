#pragma once

#include "Object.h"

/// Of the units that have a front panel.
namespace nFrontPanelBrightness {

inline constexpr sObject OBJECT{"Unit Front Panel Brightness", 3};

inline constexpr sWordParameter SCREEN{.mId = 0x1000, .mDefault = 0xFFFF};
inline constexpr sWordParameter LEDS{.mId = 0x1001, .mDefault = 0xFFFF};
inline constexpr sWordParameter KEYS{.mId = 0x1002, .mDefault = 0xFFFF};

} // namespace nFrontPanelBrightness

/// The coloured light on the unit's front.
namespace nRGBLED {

inline constexpr sObject OBJECT{"Front Panel RGB LED", 4};

/// Red, green and blue.
inline constexpr sIndexed<sWordParameter> COLOUR{{.mId = 0x1000, .mMax = 255}, 3};
/// It can't be read.
inline constexpr sListParameter<UBYTE> ALL_COLOURS{0x1003, 3};

} // namespace nRGBLED
