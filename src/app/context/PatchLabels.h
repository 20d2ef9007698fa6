#pragma once

#include "model/mixer/AudioSource.h"
#include "model/mixer/ChannelMapperBase.h"
#include "model/mixer/MixerConfiguration.h"

#include <QStringList>

/// What a zone with that many crossover ways puts out: the whole first, then each way.
QStringList ZoneOutputNames(int XOverWays);

/// What pages call the sources and the points of the patch bay.
QString LabelForAudioSource(const sAudioSource &Source, const cMixerConfigurationBase &Configuration);
QString LabelForPatch(cChannelMapperBase::ePatchType Type, int Index);
