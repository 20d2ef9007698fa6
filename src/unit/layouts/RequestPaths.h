#pragma once

#include "model/layouts/ConfigRecords.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/AutoMicMixer.h"

namespace CustomController {

/// What the meaning of a request path depends on.
struct sUnitShape {
    cMixerConfiguration mMixer;
    UBYTE mNumberOfAMMs = nAutoMicMixer::MOST_AMMS;
};

/// The objects and parameters behind a path such as "mute/ip/3" or "meter/postpeq/zone/0".
sResolution ResolveRequestPath(const std::string &Text, const sUnitShape &Unit);

} // namespace CustomController
