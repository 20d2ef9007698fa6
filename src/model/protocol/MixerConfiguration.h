#pragma once

#include "Object.h"

/// How the mixer is divided. cMixerConfigurationBase packs and unpacks both parameters.
namespace nMixerConfiguration {

inline constexpr sObject OBJECT{"Mixer Configuration", 2};

/// The number of zones, their crossover ways and their pairs.
inline constexpr sRecordParameter ZONES{0x1000};
inline constexpr sRecordParameter INPUT_PAIRS{0x1001};

} // namespace nMixerConfiguration
