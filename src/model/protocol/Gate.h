#pragma once

#include "Object.h"

/// The gate, or ducker, of an input. Defaults are those of a gate.
namespace nGate {

enum eType : UBYTE { GATE, DUCKER };

inline constexpr sBlock OF_INPUT{"Gate Input Channel ", 7};

inline constexpr sByteParameter TYPE{.mId = 0x1000, .mDefault = GATE};
inline constexpr sGainParameter THRESHOLD{.mId = 0x1001, .mMin = -72, .mMax = 12, .mDefault = -36};
/// 50 µs to 300 ms.
inline constexpr sWordParameter ATTACK{.mId = 0x1002, .mMin = 10123, .mMax = 32633, .mDefault = 12072};
/// 10 ms to 5 s.
inline constexpr sWordParameter HOLD{.mId = 0x1003, .mMin = 23832, .mMax = 39912, .mDefault = 31374};
inline constexpr sGainParameter DEPTH{.mId = 0x1004, .mMin = 0, .mMax = 60, .mDefault = 20};
/// 10 ms to 1 s.
inline constexpr sWordParameter RELEASE{.mId = 0x1005, .mMin = 23832, .mMax = 35747, .mDefault = 28852};
inline constexpr sFlagParameter ENABLE{0x1006};

} // namespace nGate
