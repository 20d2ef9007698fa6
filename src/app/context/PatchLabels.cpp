#include "PatchLabels.h"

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

} // namespace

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
        const int Ways = Configuration.GetXOverWays(Number);
        const QString Zone = QString("Zone %1").arg(Number + 1);
        return Ways > 0 ? Zone + ", " + ZoneOutputNames(Ways).first() : Zone;
    }
    case eAudioSourceType::eXOverWay: {
        const int Zone = Number / 256;
        const int Way = Number % 256;
        const QStringList Names = ZoneOutputNames(Configuration.GetXOverWays(Zone));
        return QString("Zone %1, %2").arg(Zone + 1).arg(Names.value(Way + 1, QString("X%1").arg(Way + 1)));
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
