#pragma once

#include "Mixer.h"

/// The sends of zones into other zones, by [sending zone][receiving zone].
namespace nMixMixer {

inline constexpr sObject OBJECT{"Mix Mixer", 0x5000};

/// Only told: what reaches the receiving mix, after stereo rule and ducking. Crossover ways get their zone at 0 dB.
inline constexpr sGrid<sGainParameter> EFFECTIVE_GAIN{{0x1000}, nMixer::MOST_MIXES, nMixer::MOST_MIXES};
/// Level 0x2000, fade time 0x3000, mute 0x4000, on 0x5000.
inline constexpr sSendParameters SENDS = sSendParameters::From(0x2000, nMixer::MOST_MIXES);

} // namespace nMixMixer
