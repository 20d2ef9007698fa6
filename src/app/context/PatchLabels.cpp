/*
 * Puts the patch bay's sources and points into words, and packs a zone's outputs into source
 * numbers and back. Numbers count from 0 in the code and from 1 in the texts. SourceString and
 * SourcesString name what an input takes, also for pairs; LabelForAudioSource covers more types
 * and asks the configuration for a zone's crossover ways.
 */
#include "PatchLabels.h"

#include "KnownChannel.h"

namespace {

// The number of a crossover way's source is its zone times this, plus the way from 0. Source and
// Of have to use the same factor.
constexpr int WAYS_PER_ZONE = 256;

/// Empty for those that inputs can't have.
QString LabelOf(eAudioSourceType Type)
{
    switch (Type) {
    case eAudioSourceType::eLocalInput:
        return QObject::tr("Local Input %1");
    case eAudioSourceType::eNoSource:
        return QObject::tr("Unassigned");
    case eAudioSourceType::ePlayback:
        return QObject::tr("Playback %1");
    case eAudioSourceType::eSignalGenerator:
        return QObject::tr("Sig Gen %1");
    case eAudioSourceType::eEchoCanceller:
        return QObject::tr("AEC %1");
    case eAudioSourceType::eIOPortInput:
        return QObject::tr("I/O Port Input %1");
    case eAudioSourceType::eTetherInput:
        return QObject::tr("Tether Input %1");
    default:
        return {};
    }
}

// A right zone is asked for by its left one, whose number is one lower.
int WaysOf(int Zone, const cMixerConfigurationBase &Configuration)
{
    return Configuration.GetXOverWays(Configuration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone);
}

} // namespace

// Output 3 of zone 2 becomes way 2 * 256 + 3 - 1 = 514, and Of turns 514 back into zone 2, output
// 3. The zone must be a real one: the number is unsigned and has no place for -1.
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
    // A signal generator is named alone even for a pair.
    const bool Both = Pair && Source.mSourceType != eAudioSourceType::eSignalGenerator;
    // Only a label with a place for the number gets one: Qt warns when arg finds no place marker,
    // as in "Unassigned".
    return Label.contains('%') ? Label.arg(NumberText(Source.mSourceNumber, Both)) : Label;
}

// Local inputs 4 and 5 give "Local Input 5/6", twice 4 gives "Local Input 5", and 5 with 4 gives
// "Local Input 6, Local Input 5": only a right source directly behind the left one makes a pair.
QString SourcesString(const sAudioSource &Left, const sAudioSource &Right)
{
    if (Right == Left)
        return SourceString(Left, false);
    if (Right == sAudioSource{Left.mSourceType, UWORD(Left.mSourceNumber + 1)})
        return SourceString(Left, true);
    return SourceString(Left, false) + ", " + SourceString(Right, false);
}

// The place in the list is sZoneOutput::mOutput, so the whole zone has to stay first and the ways
// have to follow in their order.
QStringList ZoneOutputNames(int XOverWays)
{
    switch (XOverWays) {
    case 0:
        return {QObject::tr("Output")};
    case 2:
        return {QObject::tr("Full Range"), QObject::tr("Low"), QObject::tr("High")};
    case 3:
        return {QObject::tr("Full Range"), QObject::tr("Low"), QObject::tr("Mid"), QObject::tr("High")};
    // Takes four ways, and also any number that has no case of its own.
    default:
        return {QObject::tr("Full Range"), QObject::tr("Low"), QObject::tr("Low Mid"), QObject::tr("High Mid"),
                QObject::tr("High")};
    }
}

QString LabelForAudioSource(const sAudioSource &Source, const cMixerConfigurationBase &Configuration)
{
    const int Number = Source.mSourceNumber;
    switch (Source.mSourceType) {
    case eAudioSourceType::eNoSource:
        return QObject::tr("No Source");
    case eAudioSourceType::eZone: {
        const int Ways = WaysOf(Number, Configuration);
        const QString Zone = QObject::tr("Zone %1").arg(Number + 1);
        // With a crossover the whole zone is one output among several and is named as such: "Zone
        // 3, Full Range" instead of "Zone 3".
        return Ways > 0 ? Zone + ", " + ZoneOutputNames(Ways).first() : Zone;
    }
    case eAudioSourceType::eXOverWay: {
        const auto [Zone, Output] = sZoneOutput::Of(Source);
        const QStringList Names = ZoneOutputNames(WaysOf(Zone, Configuration));
        // A way that the zone's crossover does not have still gets a name: output 3 of a zone with
        // two ways is "X3".
        return QObject::tr("Zone %1, %2").arg(Zone + 1).arg(Names.value(Output, QString("X%1").arg(Output)));
    }
    case eAudioSourceType::eMonitorOutput:
        return Number % 2 == 0 ? QObject::tr("Monitor Out L") : QObject::tr("Monitor Out R");
    default:
        break;
    }
    // By type. Those without a number are told above.
    static const QString LABELS[] = {
        QObject::tr("Local Input %1"),
        {}, // no source
        QObject::tr("Mixer Output %1"),
        QObject::tr("I/P Direct Out %1"),
        QObject::tr("Playback %1"),
        QObject::tr("SigGen %1"),
        QObject::tr("AEC %1"),
        QObject::tr("I/O Port Input %1"),
        QObject::tr("Tether Input %1"),
        {}, // zone
        {}, // crossover way
        {}, // monitor output
        QObject::tr("Input %1 Insert A Send"),
        QObject::tr("Input %1 Insert B Send"),
        QObject::tr("Zone %1 Insert Send"),
    };
    // The type's value is the index into the table, so the table has to keep the order of
    // eAudioSourceType, with empty places for types told above. Being static, the labels are
    // translated once, at the first call.
    const auto Type = std::size_t(Source.mSourceType);
    return Type < std::size(LABELS) ? LABELS[Type].arg(Number + 1) : QObject::tr("Source Type %1").arg(Type);
}

QString LabelForPatch(cChannelMapperBase::ePatchType Type, int Index)
{
    // In the order of ePatchType, whose value is the index. A type beyond the table gets the
    // general text.
    static const QString LABELS[] = {
        QObject::tr("I/P %1"),           QObject::tr("I/P %1 InsA Ret"),    QObject::tr("I/P %1 InsB Ret"),
        QObject::tr("Zone %1 Ins Ret"),  QObject::tr("Local Output %1"),    QObject::tr("iMX6 I/P %1"),
        QObject::tr("Tether Output %1"), QObject::tr("I/O Port Output %1"), QObject::tr("AEC %1"),
    };
    return Type < std::size(LABELS) ? LABELS[Type].arg(Index + 1) : QObject::tr("Unknown Patch Type");
}
