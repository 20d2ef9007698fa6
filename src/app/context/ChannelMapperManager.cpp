/*
 * Checks what pages want to patch, writes it to the patch tables and tells what feeds what. A
 * request passes its checks, is patched under the poll lock, and is then announced through
 * SourceChanged, the same hook by which the base class reports changes. Its signal and the
 * configuration's ZonesTold both schedule the delayed combinedChanged. The look-ups build on
 * ShownPoints and PointsFedBy, and ask the mixer configuration which zones and pairs there are
 * now.
 */
#include "ChannelMapperManager.h"

#include "ConnectedUnit.h"
#include "PatchLabels.h"
#include "SystemManagerMixerConfigurationDiscovery.h"

#include "base/Trace.h"

namespace {

/// The processor that plays the tracks has two channels in each direction.
constexpr int SERIAL_CHANNELS = 2;

} // namespace

cChannelMapperManager::cChannelMapperManager(const sConnectedUnit &Unit,
                                             const cSystemManagerMixerConfigurationDiscovery &Configuration)
    : cChannelMapperDiscovery("SM Channel Mapper Manager", Unit.ConnectedUnitPath(nPatchBay::OBJECT.mName),
                              {Unit.mNumberOfInputs, Unit.mNumberOfMixes, Unit.mNumberOfMicPres}),
      mUnit(Unit), mConfiguration(Configuration)
{
    // The signal may come from the syscall thread. With this object as context the lambda then
    // runs queued, in the object's own thread, so the coalescer is not scheduled from two threads.
    connect(this, &cChannelMapperManager::PatchSourceChanged, this, [this] { mCombined.Schedule(); });
    // Labels of sources and the answers of IsThere depend on the zones, so pages need the same
    // news when only the configuration changes.
    connect(&mConfiguration, &cSystemManagerMixerConfigurationDiscovery::ZonesTold, this,
            [this] { mCombined.Schedule(); });
}

void cChannelMapperManager::SetSourceForPatch(ePatchType Type, UWORD Index, const sAudioSource &Source)
{
    // Comes first because the next check uses the type as index into the tables.
    if (Type >= NUMBER_OF_PATCH_TYPES) {
        ERR_TRACE("Unknown Patch Type %d", int(Type));
        return;
    }
    if (Index >= mTables[Type].size()) {
        ERR_TRACE("Patch type %d has no point %d", int(Type), Index);
        return;
    }
    // A type with no sources at all is refused like an unknown one.
    const int End = NumberOfSources(Source.mSourceType);
    if (End == 0) {
        ERR_TRACE("Unknown SourceType");
        return;
    }
    if (!HasSource(Source)) {
        ERR_TRACE("SourceNumber out-of-bounds (max %d, value %d, type %d)", End, Source.mSourceNumber,
                  int(Source.mSourceType));
        return;
    }
    // Pairs matter for input channels alone. Insert returns and outputs are patched one by one,
    // even where their channel is half of a pair.
    const bool Pair = Type == eInputChannel && mConfiguration.Get().IsInputStereoLeft(Index);
    // No source and the signal generator have no neighbour to go on the right, so both halves get
    // the very same source.
    const bool Same =
        Source.mSourceType == eAudioSourceType::eNoSource || Source.mSourceType == eAudioSourceType::eSignalGenerator;
    // Adds 1, or 0 when both halves share the source: local input 4 on the left puts 5 on the
    // right, while signal generator 0 stays 0.
    const sAudioSource Right{Source.mSourceType, UWORD(Source.mSourceNumber + !Same)};
    sAudioSource Prior;
    sAudioSource PriorRight;
    {
        // The old sources are read and the new ones patched under one hold of the lock, so that
        // what is told as prior is what was replaced. The block ends before the signals go out, so
        // slots do not run under this hold.
        const cPollLock Lock;
        Prior = mTables[Type][Index];
        if (Pair)
            PriorRight = mTables[Type][Index + 1];
        // Both halves go out in one call, as consecutive points from Index on.
        Patch(Type, Index, Pair ? std::vector{Source, Right} : std::vector{Source});
    }
    // The halves are told separately, left first, also when the source is the one that was there
    // already.
    SourceChanged(Type, Index, Source, Prior);
    if (Pair)
        SourceChanged(Type, Index + 1, Right, PriorRight);
}

void cChannelMapperManager::SourceChanged(ePatchType Type, UWORD Index, const sAudioSource &Source,
                                          const sAudioSource &Prior)
{
    // Plain ints can travel through queued connections without registering the enums as meta
    // types.
    emit PatchSourceChanged(int(Type), Index, int(Source.mSourceType), Source.mSourceNumber, int(Prior.mSourceType),
                            Prior.mSourceNumber);
}

std::vector<sPatchFamily<cChannelMapperBase::ePatchType>> cChannelMapperManager::OutputFamilies() const
{
    std::vector<sPatchFamily<ePatchType>> Families{{eLocalOutput, tr("Local Outputs")},
                                                   {eTetherOutput, tr("Tether Outputs")},
                                                   {eIOPortOutput, tr("I/O Port Outputs")}};
    // Erasing from the full list keeps the order of the tabs for the families that remain.
    std::erase_if(Families, [this](const auto &Family) { return Family.mType == eTetherOutput && !HasTether(); });
    return Families;
}

std::vector<sPatchFamily<eAudioSourceType>> cChannelMapperManager::InputFamilies() const
{
    using enum eAudioSourceType;
    std::vector<sPatchFamily<eAudioSourceType>> Families{{eLocalInput, tr("Local Inputs")},
                                                         {ePlayback, tr("Playback")},
                                                         {eTetherInput, tr("Tether Inputs")},
                                                         {eIOPortInput, tr("I/O Port Inputs")},
                                                         {eSignalGenerator, tr("SigGen")}};
    std::erase_if(Families, [this](const auto &Family) { return Family.mType == eTetherInput && !HasTether(); });
    return Families;
}

int cChannelMapperManager::ShownPoints(ePatchType Type) const
{
    switch (Type) {
    case eZoneInsertReturn:
        return mConfiguration.Get().GetNumberOfZones();
    case eLocalOutput:
        // The smaller of the two wins: 8 local outputs with a table of 16 give 8, so look-ups stay
        // within the table.
        return std::min<int>(mUnit.mNumberOfLocalOutputs, NumberOfPatchPoints(Type));
    case eiMX6Input:
        return SERIAL_CHANNELS;
    case eTetherOutput:
        // With 0 here, PointsFedBy passes over the tether outputs when there is no tether.
        return HasTether() ? NumberOfPatchPoints(Type) : 0;
    default:
        return NumberOfPatchPoints(Type);
    }
}

int cChannelMapperManager::ShownSources(eAudioSourceType Type) const
{
    return Type == eAudioSourceType::ePlayback ? SERIAL_CHANNELS : NumberOfSources(Type);
}

// Walks the shown points only, so a patch that remains in a hidden point, such as the insert
// return of a zone that has gone, is not found. The lock is held for the whole walk, so that the
// result is one state of the tables.
std::vector<sPatchPoint> cChannelMapperManager::PointsFedBy(const sAudioSource &Source,
                                                            std::initializer_list<ePatchType> Kinds) const
{
    std::vector<sPatchPoint> Points;
    const cPollLock Lock;
    for (const ePatchType Type : Kinds) {
        for (int Index = 0, End = ShownPoints(Type); Index < End; ++Index) {
            if (mTables[Type][Index] == Source)
                Points.push_back({Type, Index});
        }
    }
    return Points;
}

bool cChannelMapperManager::IsThere(const sAudioSource &Source) const
{
    const int Zones = mConfiguration.Get().GetNumberOfZones();
    if (Source.mSourceType == eAudioSourceType::eNoSource)
        return false;
    if (Source.mSourceType == eAudioSourceType::eZoneInsertSend)
        return Source.mSourceNumber < Zones;
    const auto [Zone, Output] = sZoneOutput::Of(Source);
    // The zone is checked first, so the configuration is not asked about a zone that has gone.
    // With a count of 2, outputs 0, 1 and 2 are there and 3 is not.
    return Zone < Zones && Output <= mConfiguration.GetZoneXOvers(Zone);
}

bool cChannelMapperManager::DoWaysFeedOutputs(int Zone) const
{
    // Tries as many ways as a crossover can have, not as many as this one has now. That finds
    // patches left over from a crossover that was removed.
    for (int Way = 1; Way <= nXOver::MOST_WAYS; ++Way) {
        if (!PointsFedBy(sZoneOutput{Zone, Way}.Source()).empty())
            return true;
    }
    // For the left half of a pair the next zone is asked too: zone 2 answers for 2 and 3. It ends
    // there, as a right half is not itself a left one.
    return mConfiguration.Get().IsZoneStereoLeft(Zone) && DoWaysFeedOutputs(Zone + 1);
}

QString cChannelMapperManager::assignmentsForSource(const sAudioSource &Source, int Maximum,
                                                    const QString &Separator) const
{
    const auto Points = PointsFedBy(Source, {eInputChannel, eInputInsertReturn1, eInputInsertReturn2, eZoneInsertReturn,
                                             eLocalOutput, eTetherOutput, eIOPortOutput, eiMX6Input});
    QStringList Labels;
    for (const auto [Type, Index] : Points) {
        if (Labels.size() < Maximum)
            Labels.append(LabelForPatch(Type, Index));
    }
    // With five points and a Maximum of 3 this gives three labels and "+ 2 more". Without points
    // the text stays empty.
    if (const int More = int(Points.size()) - Labels.size(); More > 0)
        Labels.append(tr("+ %1 more").arg(More));
    return Labels.join(Separator);
}

QString cChannelMapperManager::assignmentForPatch(ePatchType Type, int Index) const
{
    const sAudioSource Source = SourceOf({Type, Index});
    return Source.mSourceType == eAudioSourceType::eNoSource ? QString()
                                                             : LabelForAudioSource(Source, mConfiguration.Get());
}
