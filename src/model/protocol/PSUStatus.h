#pragma once

#include "Object.h"

/// Whether the unit's power supplies work.
namespace nPSUStatus {

inline constexpr sObject OBJECT{"Unit PSU Status Monitor", 2};

inline constexpr sIndexed<sFlagParameter> WORKS{{0x1000}, 2};

} // namespace nPSUStatus
