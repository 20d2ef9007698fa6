#pragma once

#include "Object.h"

/// Where the unit takes its word clock from.
namespace nClockSource {

inline constexpr sObject OBJECT{"Audio Clock Source", 1};

inline constexpr sByteParameter SOURCE{0x1000};

} // namespace nClockSource

/// Whether the unit is locked to its word clock; only told.
namespace nClockLock {

inline constexpr sObject OBJECT{"PLL Locked", 1};

inline constexpr sFlagParameter LOCKED{0x1000};

} // namespace nClockLock
