#include "PatchLabels.h"

#include "KnownChannel.h"

namespace {

/// By type; %1 is the number, counted from 1. Those without one are told below.
constexpr const char *SOURCE_LABELS[] = {
    "Local Input %1",
    nullptr, // no source
    "Mixer Output %1",
    "I/P Direct Out %1",
    "Playback %1",
    "SigGen %1",
    "AEC %1",
    "I/O Port Input %1",
    "Tether Input %1",
    nullptr, // zone
    nullptr, // crossover way
    nullptr, // monitor output
    "Input %1 Insert A Send",
    "Input %1 Insert B Send",
    "Zone %1 Insert Send",
};

constexpr const char *PATCH_LABELS[] = {
    "I/P %1",      "I/P %1 InsA Ret",  "I/P %1 InsB Ret",    "Zone %1 Ins Ret", "Local Output %1",
    "iMX6 I/P %1", "Tether Output %1", "I/O Port Output %1", "AEC %1",
};

constexpr int WAYS_PER_ZONE = 256;

/// Null for those that inputs can't have.
const char *LabelOf(eAudioSourceType Type)
{
    switch (Type) {
    case eAudioSourceType::eLocalInput:
        return "Local Input %1";
    case eAudioSourceType::eNoSource:
        return "Unassigned";
    case eAudioSourceType::ePlayback:
        return "Playback %1";
    case eAudioSourceType::eSignalGenerator:
        return "Sig Gen %1";
    case eAudioSourceType::eEchoCanceller:
        return "AEC %1";
    case eAudioSourceType::eIOPortInput:
        return "I/O Port Input %1";
    case eAudioSourceType::eTetherInput:
        return "Tether Input %1";
    default:
        return nullptr;
    }
}

int WaysOf(int Zone, const cMixerConfigurationBase &Configuration)
{
    return Configuration.GetXOverWays(Configuration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone);
}

} // namespace

sAudioSource sZoneOutput::Source() const
{
    if (mOutput == 0)
        return {eAudioSourceType::eZone, UWORD(mZone)};
    return {eAudioSourceType::eXOverWay, UWORD(mZone * WAYS_PER_ZONE + mOutput - 1)};
}

sZoneOutput sZoneOutput::Of(const sAudioSource &Source)
{
    if (Source.mSourceType == eAudioSourceType::eXOverWay)
        return {Source.mSourceNumber / WAYS_PER_ZONE, Source.mSourceNumber % WAYS_PER_ZONE + 1};
    return {Source.mSourceType == eAudioSourceType::eZone ? Source.mSourceNumber : -1};
}

QString SourceString(const sAudioSource &Source, bool Pair)
{
    const QString Label = LabelOf(Source.mSourceType);
    const bool Both = Pair && Source.mSourceType != eAudioSourceType::eSignalGenerator;
    return Label.contains('%') ? Label.arg(NumberText(Source.mSourceNumber, Both)) : Label;
}

QStringList ZoneOutputNames(int XOverWays)
{
    switch (XOverWays) {
    case 0:
        return {"Output"};
    case 2:
        return {"Full Range", "Low", "High"};
    case 3:
        return {"Full Range", "Low", "Mid", "High"};
    default:
        return {"Full Range", "Low", "Low Mid", "High Mid", "High"};
    }
}

QString LabelForAudioSource(const sAudioSource &Source, const cMixerConfigurationBase &Configuration)
{
    const int Number = Source.mSourceNumber;
    switch (Source.mSourceType) {
    case eAudioSourceType::eNoSource:
        return "No Source";
    case eAudioSourceType::eZone: {
        const int Ways = WaysOf(Number, Configuration);
        const QString Zone = QString("Zone %1").arg(Number + 1);
        return Ways > 0 ? Zone + ", " + ZoneOutputNames(Ways).first() : Zone;
    }
    case eAudioSourceType::eXOverWay: {
        const auto [Zone, Output] = sZoneOutput::Of(Source);
        const QStringList Names = ZoneOutputNames(WaysOf(Zone, Configuration));
        return QString("Zone %1, %2").arg(Zone + 1).arg(Names.value(Output, QString("X%1").arg(Output)));
    }
    case eAudioSourceType::eMonitorOutput:
        return Number % 2 == 0 ? "Monitor Out L" : "Monitor Out R";
    default:
        break;
    }
    const auto Type = std::size_t(Source.mSourceType);
    return Type < std::size(SOURCE_LABELS) ? QString(SOURCE_LABELS[Type]).arg(Number + 1)
                                           : QString("Source Type %1").arg(Type);
}

QString LabelForPatch(cChannelMapperBase::ePatchType Type, int Index)
{
    return Type < std::size(PATCH_LABELS) ? QString(PATCH_LABELS[Type]).arg(Index + 1) : "Unknown Patch Type";
}
