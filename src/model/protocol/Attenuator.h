#pragma once

#include "Object.h"

/// Trim and polarity of an input. It has no intermediate: each half of a pair keeps its own.
namespace nAttenuator {

inline constexpr sBlock OF_INPUT{"Digital Attenuator Input Channel ", 2, nullptr};

inline constexpr sGainParameter TRIM{.mId = 0x1000, .mMin = -24, .mMax = 18};
inline constexpr sFlagParameter POLARITY{0x1001};

} // namespace nAttenuator
