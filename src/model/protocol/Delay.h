#pragma once

#include "Object.h"

/// The delay of an input, a zone or a crossover way.
namespace nDelay {

inline constexpr sBlock OF_INPUT{"Delay, Input Channel ", 3};
inline constexpr sBlock OF_ZONE{"Mix Delay, Zone ", 3, "Delay, ZoneChannel "};
inline constexpr sBlock OF_WAY{"Mix Delay, XOver Zone ", 3, "Delay, XOver "};
inline constexpr sBlocks BLOCKS{OF_INPUT, OF_ZONE, OF_WAY};

/// Samples of 96 kHz.
inline constexpr sWordParameter DELAY{0x1000};
inline constexpr sFlagParameter BYPASS{.mId = 0x1001, .mDefault = true};
/// Not stored, and not a parameter of the intermediate.
inline constexpr sFlagParameter MUTE_WHILE_CHANGING{0x1002};

} // namespace nDelay
