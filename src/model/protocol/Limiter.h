/*
 * Gives zones and crossover ways the same four limiter parameters under different object names.
 */
#pragma once

#include "Object.h"

/// The limiter of a zone or a crossover way.
namespace nLimiter {

inline constexpr sBlock OF_ZONE{"Limiter, Zone ", 4, "Limiter, ZoneChannel "};
inline constexpr sBlock OF_WAY{"Limiter, XOver Zone ", 4, "Limiter, XOver "};
// Inputs have no limiter here, so mOfInput stays empty with null prefixes.
inline constexpr sBlocks BLOCKS{.mOfZone = OF_ZONE, .mOfWay = OF_WAY};

inline constexpr sGainParameter THRESHOLD{.mId = 0x1000, .mMin = -20, .mMax = 18};
// TimeWordOf rounds down, so the top word is no longer than 399.9 ms.
inline constexpr sWordParameter ATTACK{
    .mId = 0x1001, .mMin = TimeWordOf(0.04), .mMax = TimeWordOf(399.9), .mDefault = TimeWordOf(0.04)};
inline constexpr sWordParameter RELEASE{
    .mId = 0x1002, .mMin = TimeWordOf(50), .mMax = TimeWordOf(1000), .mDefault = TimeWordOf(50)};
inline constexpr sFlagParameter BYPASS{.mId = 0x1003, .mDefault = true};

} // namespace nLimiter
