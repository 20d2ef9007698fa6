/*
 * Names integers by sign and width.
 */
#pragma once

#include <cstdint>

using UBYTE = std::uint8_t;
using SBYTE = std::int8_t;
using UWORD = std::uint16_t;
using SWORD = std::int16_t;
using ULONG = std::uint32_t;
using SLONG = std::int32_t;

/// A gain in 1/256 dB.
using GAIN = std::int16_t;
// Read as a gain, this would be about -128 dB.
inline constexpr GAIN GAIN_OFF = -32767;
