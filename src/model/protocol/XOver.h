#pragma once

#include "Mixer.h"
#include "ParametricEQ.h"

/// The crossover of a zone or of a stereo pair. There is only the intermediate: the cuts are bands of the ways'
/// equalisers.
namespace nXOver {

inline constexpr int MOST_WAYS = 4;
/// Nothing tells how many.
inline constexpr int ANY_WAYS = -1;
/// Where two ways meet.
inline constexpr int MOST_POINTS = MOST_WAYS - 1;

inline constexpr sBlock OF_ZONE{nullptr, 21, "XOver "};

// Between the intermediate and the equalisers, as their STORED_BYPASS, ONE_BAND and ALL_BANDS.
inline constexpr sFlagParameter WAY_BYPASS{0x1002};
inline constexpr sIndexed<sRecordParameter> WAY_BAND{{0x1003}, MOST_WAYS};
inline constexpr sIndexed<sRecordParameter> WAY_SETTINGS{{0x1007}, MOST_WAYS};

/// Slope 2p is the low-pass below point p, slope 2p + 1 the high-pass above it; each an nPEQ::eParametricEqType.
inline constexpr sIndexed<sByteParameter> SLOPE{{.mId = 0x100B, .mDefault = nPEQ::PEQ_LPASS_LWR_24}, 2 * MOST_POINTS};
inline constexpr sIndexed<sWordParameter> FREQUENCY{{.mId = 0x1011,
                                                     .mMin = nParametricEQ::LOWEST_FREQUENCY,
                                                     .mMax = nParametricEQ::HIGHEST_FREQUENCY,
                                                     .mDefault = FrequencyWordOf(400)},
                                                    MOST_POINTS};
inline constexpr sFlagParameter BYPASS{0x1014};

} // namespace nXOver

/// The levels and polarities of a zone's crossover ways. Every mix has this object, without an intermediate.
namespace nXOverLevels {

inline constexpr sBlock OF_ZONE{"XOver Levels ", 8};

inline constexpr sIndexed<sGainParameter> LEVEL{Fader(0x1000), nXOver::MOST_WAYS};
inline constexpr sIndexed<sFlagParameter> POLARITY{{0x1004}, nXOver::MOST_WAYS};

} // namespace nXOverLevels
