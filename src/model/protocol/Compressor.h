#pragma once

#include "SideChain.h"

#include <iterator>

/// The compressor of an input or a zone. A crossover way has one, too, but no intermediate for it. Defaults are those
/// of the RMS type.
namespace nCompressor {

/// The types above these are emulations, which the unit does not have.
enum eType : UBYTE { MANUAL_PEAK, MANUAL_RMS, NUMBER_OF_TYPES = 10 };

inline constexpr double RATIOS[] = {1.0, 1.025, 1.05, 1.075, 1.1, 1.15, 1.2, 1.25, 1.3,  1.35, 1.4,  1.5,  1.6, 1.7,
                                    1.8, 1.9,   2.0,  2.25,  2.5, 2.75, 3.0, 3.25, 3.5,  3.75, 4.0,  4.25, 4.5, 4.75,
                                    5.0, 5.25,  5.5,  5.75,  6.0, 7.0,  8.0, 10.0, 12.0, 16.0, 20.0, 40.0, 60.0};

inline constexpr sBlock OF_INPUT{"Compressor Input Channel ", 53};
inline constexpr sBlock OF_ZONE{"Compressor, Zone ", 53, "Compressor, Zone Channel "};
inline constexpr sBlock OF_WAY{"Compressor, XOver Zone ", 53, nullptr};
inline constexpr sBlocks BLOCKS{OF_INPUT, OF_ZONE, OF_WAY};

inline constexpr sGainParameter THRESHOLD{.mId = 0x1000, .mMin = -46, .mMax = 18, .mDefault = -6};
inline constexpr sFlagParameter SOFT_KNEE{0x1001};
/// An index into RATIOS.
inline constexpr sWordParameter RATIO{.mId = 0x1002, .mMax = std::size(RATIOS) - 1, .mDefault = 20};
inline constexpr sWordParameter ATTACK{
    .mId = 0x1003, .mMin = TimeWordOf(0.03), .mMax = TimeWordOf(300.1), .mDefault = TimeWordOf(4.6)};
inline constexpr sWordParameter RELEASE{
    .mId = 0x1004, .mMin = TimeWordOf(50), .mMax = TimeWordOf(2000), .mDefault = TimeWordOf(184.5)};
inline constexpr sRangeParameter MAKEUP_RANGE{0x1005};
inline constexpr sGainParameter MAKEUP_GAIN{.mId = 0x1006, .mMin = 0, .mMax = 18};
inline constexpr sFlagParameter ENABLE{0x1007};
inline constexpr sByteParameter TYPE{.mId = 0x1008, .mDefault = MANUAL_RMS};
/// The first of the emulations' 23 settings. They travel and are stored, but keep their defaults.
inline constexpr UWORD FIRST_OF_EMULATIONS = 0x1009;
inline constexpr sGainParameter WET_GAIN{0x1020};
inline constexpr sGainParameter DRY_GAIN{.mId = 0x1021, .mDefault = dB_OFF};
inline constexpr sFlagParameter PARALLEL{0x1022};
inline constexpr nSideChain::sFilter FILTER{0x1023};

} // namespace nCompressor
