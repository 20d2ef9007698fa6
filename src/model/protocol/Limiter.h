#pragma once

#include "Object.h"

/// The limiter of a zone or a crossover way.
namespace nLimiter {

inline constexpr sBlock OF_ZONE{"Limiter, Zone ", 4, "Limiter, ZoneChannel "};
inline constexpr sBlock OF_WAY{"Limiter, XOver Zone ", 4, "Limiter, XOver "};
inline constexpr sBlocks BLOCKS{.mOfZone = OF_ZONE, .mOfWay = OF_WAY};

inline constexpr sGainParameter THRESHOLD{.mId = 0x1000, .mMin = -20, .mMax = 18};
/// 40 µs to 400 ms.
inline constexpr sWordParameter ATTACK{.mId = 0x1001, .mMin = 9545, .mMax = 33376, .mDefault = 9545};
/// 50 ms to 1 s.
inline constexpr sWordParameter RELEASE{.mId = 0x1002, .mMin = 27996, .mMax = 35747, .mDefault = 27996};
inline constexpr sFlagParameter BYPASS{.mId = 0x1003, .mDefault = true};

} // namespace nLimiter
