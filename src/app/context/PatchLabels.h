#pragma once

#include "model/mixer/AudioSource.h"
#include "model/mixer/ChannelMapperBase.h"
#include "model/mixer/MixerConfiguration.h"

#include <QStringList>

/// What a zone with that many crossover ways puts out: the whole first, then each way.
QStringList ZoneOutputNames(int XOverWays);

/// An output of a zone as a source of the patch bay, and the other way round; the zone is -1 for any other source.
struct sZoneOutput {
    int mZone = -1;
    /// 0 is the whole zone, then come the ways.
    int mOutput = 0;

    sAudioSource Source() const;
    static sZoneOutput Of(const sAudioSource &Source);
};

/// What an input or an insert's return says of its source: "Local Input 5/6" for a pair.
QString SourceString(const sAudioSource &Source, bool Pair);
/// The same of a pair, whose halves may have any two sources.
QString SourcesString(const sAudioSource &Left, const sAudioSource &Right);

/// What pages call the sources and the points of the patch bay.
QString LabelForAudioSource(const sAudioSource &Source, const cMixerConfigurationBase &Configuration);
QString LabelForPatch(cChannelMapperBase::ePatchType Type, int Index);
