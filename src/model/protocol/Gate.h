/*
 * Describes an input's gate as seven parameters with consecutive numbers, 0x1000 to 0x1006, which
 * is the count that its block is given.
 */
#pragma once

#include "Object.h"

/// The gate, or ducker, of an input. Defaults are those of a gate.
namespace nGate {

enum eType : UBYTE { GATE, DUCKER };

inline constexpr sBlock OF_INPUT{"Gate Input Channel ", 7};

inline constexpr sByteParameter TYPE{.mId = 0x1000, .mDefault = GATE};
inline constexpr sGainParameter THRESHOLD{.mId = 0x1001, .mMin = -72, .mMax = 12, .mDefault = -36};
// Limits and default are encoded words, so a plain time has to pass through TimeWordOf before it
// is compared with them.
inline constexpr sWordParameter ATTACK{
    .mId = 0x1002, .mMin = TimeWordOf(0.05), .mMax = TimeWordOf(300.1), .mDefault = TimeWordOf(0.1062)};
inline constexpr sWordParameter HOLD{
    .mId = 0x1003, .mMin = TimeWordOf(10), .mMax = TimeWordOf(5000), .mDefault = TimeWordOf(184.5)};
// Counted upwards from 0: the default is 20, not -20.
inline constexpr sGainParameter DEPTH{.mId = 0x1004, .mMin = 0, .mMax = 60, .mDefault = 20};
inline constexpr sWordParameter RELEASE{
    .mId = 0x1005, .mMin = TimeWordOf(10), .mMax = TimeWordOf(1000), .mDefault = TimeWordOf(69.6)};
inline constexpr sFlagParameter ENABLE{0x1006};

} // namespace nGate
