/*
 * Holds a draft of stereo pairs, zones and crossovers, compares it with the configuration of the
 * unit and sends it when the user applies it. Edits change only the draft. Those of zones end in
 * ZonesEdited, which restores the rules between count, pairs and ways before it emits the change.
 * When the unit tells a new configuration, the Follow methods merge it into the draft, using the
 * previous telling to see what has changed on which side. The properties and the list of losses
 * are computed afresh from the draft and the unit at each call.
 */
#include "MixerConfigDraft.h"

#include "app/context/GridSelections.h"
#include "app/context/PatchLabels.h"
#include "ui/lists/GridSelection.h"
#include "zunet/objects/SharedRecords.h"

#include <numeric>

namespace {

// One entry per two channels, and a last one with a single name when the count is odd: 5 channels
// give entries for 0, 2 and 4, the last with one name. Entries beyond the end of a list of pairs
// count as mono.
QVariantList PairsOf(cKnownChannels &Channels, int Count, const QList<bool> &Wanted, const QList<bool> &Present)
{
    QVariantList Pairs;
    for (int Left = 0; Left < Count; Left += 2) {
        QStringList Names{Channels[Left].Name()};
        if (Left + 1 < Count)
            Names.append(Channels[Left + 1].Name());
        const bool IsStereo = Wanted.value(Left / 2);
        Pairs.append(
            QVariantMap{{"isStereo", IsStereo}, {"isChanged", IsStereo != Present.value(Left / 2)}, {"names", Names}});
    }
    return Pairs;
}

/// "3/4, 7/8" for those among the first channels that become a pair.
QString NewPairs(int Count, const QList<bool> &Wanted, const QList<bool> &Present)
{
    QStringList Numbers;
    // A last channel without a neighbour is left out, as it cannot become a pair.
    for (int Left = 0; Left + 1 < Count; Left += 2) {
        if (Wanted.value(Left / 2) && !Present.value(Left / 2))
            Numbers.append(NumberText(Left, true));
    }
    return Numbers.join(", ");
}

} // namespace

cMixerConfigDraft::cMixerConfigDraft(cPageContext &Context) : mContext(Context)
{
    using tConfiguration = cSystemManagerMixerConfigurationDiscovery;
    connect(&Context.mConfiguration, &tConfiguration::InputsTold, this, &cMixerConfigDraft::FollowInputs);
    connect(&Context.mConfiguration, &tConfiguration::ZonesTold, this, &cMixerConfigDraft::FollowZones);
    connect(&Context.mChannels, &cChannelDirectory::AnyChannelChangedNameOrStereoStatus, this,
            &cMixerConfigDraft::changed);
    Context.mShown.mixerConfigDraft = this;
}

void cMixerConfigDraft::FollowInputs()
{
    // The exchange hands over what the unit told last time and stores the new telling for the next
    // merge. With both at hand, a difference made by the user can be told from one made by the
    // unit.
    TakeOver(mInputPairs, std::exchange(mToldInputPairs, InputPairsOfUnit()), InputPairsOfUnit());
    emit changed();
}

void cMixerConfigDraft::FollowZones()
{
    TakeOver(mZones, std::exchange(mToldZones, ZonesOfUnit()), ZonesOfUnit());
    // The merge can join a pair from one side with ways from the other, so the rules for zones are
    // restored before anyone is notified.
    ZonesEdited();
}

cMixerConfigDraft::sZones cMixerConfigDraft::ZonesOfUnit() const
{
    const auto &Unit = mContext.mConfiguration;
    return {Unit.Get().GetNumberOfZones(), Unit.GetZonesStereoConfig(), Unit.GetZonesXOverConfig()};
}

QVariantList cMixerConfigDraft::inputPairs() const
{
    return PairsOf(mContext.mChannels.mInputs, mContext.mUnit.mNumberOfInputs, mInputPairs, InputPairsOfUnit());
}

QVariantList cMixerConfigDraft::zonePairs() const
{
    return PairsOf(mContext.mChannels.mZones, mZones.mCount, mZones.mPairs, ZonesOfUnit().mPairs);
}

QVariantList cMixerConfigDraft::crossovers() const
{
    const sZones Present = ZonesOfUnit();
    QVariantList Crossovers;
    for (int Zone = 0; Zone < mZones.mCount; ++Zone) {
        const int Ways = mZones.Ways(Zone), PresentWays = Present.Ways(Zone);
        // A crossover that the draft takes away stays listed with 0 ways, so that the user sees
        // the change: 3 ways in the unit and 0 in the draft give an entry that is changed. A pair
        // has one entry, under its left zone. Zones beyond the count of the draft are not listed.
        if (!mZones.IsRight(Zone) && (Ways > 0 || PresentWays > 0))
            Crossovers.append(QVariantMap{{"zone", Zone},
                                          {"number", NumberText(Zone, mZones.IsStereo(Zone))},
                                          {"ways", Ways},
                                          {"isChanged", Ways != PresentWays}});
    }
    return Crossovers;
}

int cMixerConfigDraft::usedMixes() const
{
    // The sum starts with the zones themselves, then adds their ways. With 4 zones, of which the
    // first two are a pair with 2 ways, that is 4 + 2 + 2 = 8, as both halves of a pair count. The
    // list of ways must hold at least as many entries as there are zones.
    return std::accumulate(mZones.mWays.begin(), mZones.mWays.begin() + mZones.mCount, mZones.mCount);
}

void cMixerConfigDraft::toggleInputPair(int Pair)
{
    if (Pair < 0 || Pair >= mInputPairs.size())
        return;
    mInputPairs[Pair] = !mInputPairs[Pair];
    emit changed();
}

void cMixerConfigDraft::toggleZonePair(int Pair)
{
    // A last zone without a neighbour has no pair to toggle: of 5 zones only the pairs 0 and 1 can
    // be changed.
    if (Pair < 0 || Pair >= mZones.mCount / 2)
        return;
    mZones.mPairs[Pair] = !mZones.mPairs[Pair];
    // Who takes a new pair back finds the right zone as it was.
    const sZones Present = ZonesOfUnit();
    // Pairing has overwritten the ways of the right zone with those of the left. If the unit has
    // no pair here, its own value for the right zone is put back; otherwise both zones go on with
    // the ways of the draft.
    if (!mZones.mPairs[Pair] && !Present.mPairs[Pair])
        mZones.mWays[2 * Pair + 1] = Present.mWays[2 * Pair + 1];
    ZonesEdited();
}

void cMixerConfigDraft::SetNumberOfZones(int Count)
{
    // Who takes a lower number back finds the pair that it has cut.
    if (const int Cut = mZones.mCount / 2; mZones.mCount % 2 == 1)
        mZones.mPairs[Cut] = ZonesOfUnit().mPairs[Cut];
    // The count is changed only after the cut pair is put back, as the old count tells which pair
    // that is. Going from 6 zones to 5 clears pair 2; going back to 6 brings it back as the unit
    // has it.
    mZones.mCount = std::clamp(Count, 1, mContext.mUnit.mNumberOfMixes);
    ZonesEdited();
}

void cMixerConfigDraft::setWays(int Zone, int Ways)
{
    if (Zone < 0 || Zone >= mZones.mCount)
        return;
    // ZonesEdited copies the left zone over the right, so a value written to the right would be
    // lost. With zones 2 and 3 as a pair, setting 3 writes to 2 and the copy brings it to 3.
    mZones.mWays[mZones.IsRight(Zone) ? Zone - 1 : Zone] = Ways;
    ZonesEdited();
}

/// Half a pair is none, and both zones of a pair have the same crossover.
void cMixerConfigDraft::ZonesEdited()
{
    // This comes before the copying. With 5 zones, pair 2 would otherwise still make zone 5 a
    // right half, and its remembered ways would be overwritten with those of zone 4.
    if (mZones.mCount % 2 == 1)
        mZones.mPairs[mZones.mCount / 2] = false;
    // Runs over the zones beyond the count too, so pairs that come back with a higher count
    // already obey the rule.
    for (int Zone = 0; Zone < mZones.mWays.size(); ++Zone) {
        if (mZones.IsRight(Zone))
            mZones.mWays[Zone] = mZones.mWays[Zone - 1];
    }
    emit changed();
}

QObject *cMixerConfigDraft::createZonesSelection()
{
    return CreateGenericNumberedGridSelection(this, tr("Number of zones"), NUMBER_OF_ZONES, 1,
                                              mContext.mUnit.mNumberOfMixes, 8, mZones.mCount, false, 200);
}

QObject *cMixerConfigDraft::createCrossoverSelection()
{
    QVector<sGridSelectionItem> Items;
    for (int Zone = 0; Zone < mZones.mCount; ++Zone) {
        // A pair is offered once, by its left zone. Zones that already have a crossover are shown
        // but cannot be chosen.
        if (!mZones.IsRight(Zone))
            Items.append({.mText = NumberText(Zone, mZones.IsStereo(Zone)),
                          .mParam1 = Zone,
                          .mSelectable = mZones.mWays[Zone] == 0,
                          .mHoveredInfo = mContext.mChannels.mZones[Zone].Name()});
    }
    auto *Picker = new cGridSelectionTabsBackend(
        {.mGridType = ZONE_FOR_CROSSOVER, .mTitle = tr("Add a crossover"), .mResultObject = this});
    Picker->AddPage({.mTitle = tr("Zones"), .mColumns = 8, .mItemWidth = 60, .mItemHeight = 35}, Items);
    return Picker;
}

void cMixerConfigDraft::gridItemChosen(int GridType, int Number, int)
{
    // The number means a count in the one picker and the index of a zone in the other. A crossover
    // added this way starts with the fewest ways.
    if (GridType == NUMBER_OF_ZONES)
        SetNumberOfZones(Number);
    else
        setWays(Number, FEWEST_WAYS);
}

// Collects the channels that each kind of loss would hit, as text, and builds a sentence only for
// kinds that hit some. Draft and unit are compared at the time of the call, so the answer changes
// with either.
QString cMixerConfigDraft::losses() const
{
    const sZones Present = ZonesOfUnit();
    // The zones that exist both before and after; those above are either removed or new.
    const int Kept = std::min(mZones.mCount, Present.mCount);
    QStringList WaysLost, WaysShifted, WaysSilent, WaysBack;
    for (int Zone = 0; Zone < mZones.mCount; ++Zone) {
        const int Ways = mZones.Ways(Zone), WaysBefore = Present.Ways(Zone);
        // Pairs and numbers are those of the unit as it is now, so a present pair is named once,
        // such as 3/4. Removed zones are not visited here, as they get a sentence of their own.
        if (Present.IsRight(Zone) || Ways == WaysBefore)
            continue;
        const QString Number = NumberText(Zone, Present.IsStereo(Zone));
        const bool FeedOutputs = mContext.mChannelMapper.DoWaysFeedOutputs(Zone);
        if (WaysBefore > 0)
            WaysLost.append(Number);
        // Matters only where ways feed outputs. From 2 ways to 0 the outputs fall silent, from 0
        // to 2 earlier ones come back, and from 3 to 2 they get other frequencies. That last zone
        // is also among those that lose their crossover settings, so it can appear in two
        // sentences.
        if (FeedOutputs)
            (Ways == 0 ? WaysSilent : WaysBefore == 0 ? WaysBack : WaysShifted).append(Number);
    }
    // A removed zone leaves its levels, sends, outputs and insert behind.
    QStringList Returning, InsertsBack;
    // Does nothing unless the draft has more zones than the unit. From 4 zones to 6 it looks at
    // the zones 4 and 5 for patches that are still there.
    for (int Zone = Present.mCount; Zone < mZones.mCount; ++Zone) {
        if (mContext.mChannelMapper.SourceOf({cChannelMapperBase::eZoneInsertReturn, Zone}) != sAudioSource())
            InsertsBack.append(NumberText(Zone, false));
        if (!mContext.mChannelMapper.PointsFedBy(sZoneOutput{Zone}.Source()).empty())
            Returning.append(NumberText(Zone, false));
    }
    // In a mono zone the sides of a pair add up, so each is lower there than an input of its own.
    QStringList Louder;
    for (int Left = 0; Left < mContext.mUnit.mNumberOfInputs; Left += 2) {
        bool PlaysInMono = false;
        for (int Zone = 0; Zone < Kept; ++Zone)
            PlaysInMono |= !mZones.IsStereo(Zone) && mContext.mMixer.Driver(nMixer::SENDS.mOn[Left][Zone])->value();
        // Concerns only pairs that the unit has and the draft splits. The switch of the left input
        // decides whether the pair plays in a zone, and one kept zone that is mono in the draft is
        // enough.
        if (PlaysInMono && InputPairsOfUnit().value(Left / 2) && !mInputPairs.value(Left / 2))
            Louder.append(NumberText(Left, true));
    }
    // A unit that only joins zones starts their blocks anew; one that rebuilds its zones keeps their settings.
    const bool Rebuilds = mZones.mCount != Present.mCount || mZones.mWays != Present.mWays;
    // From 8 zones to 7 this gives "8", from 8 to 5 it gives "6 to 8". It is empty when no zone
    // goes.
    const QString Removed = Kept == Present.mCount       ? QString()
                            : Kept + 1 == Present.mCount ? QString::number(Present.mCount)
                                                         : tr("%1 to %2").arg(Kept + 1).arg(Present.mCount);
    const QString InputPairs = NewPairs(mContext.mUnit.mNumberOfInputs, mInputPairs, InputPairsOfUnit());
    // Each sentence stands beside the numbers that fill its placeholder. The order here is the
    // order in which the user reads them.
    const std::pair<QString, QString> Losses[] = {
        {tr("Inputs %1: the right channel takes the settings of the left one. Both leave the mic mixers and "
            "stay open."),
         InputPairs},
        {tr("Inputs that get 6 dB louder in mono zones without their pair: %1. Turn them down there first."),
         Louder.join(", ")},
        {Rebuilds
             ? tr("Zones %1: the right channel takes the settings of the left one.")
             : tr("Zones %1: the right channel takes the mix of the left one. The processing of both goes back to its "
                  "defaults, limiters included."),
         NewPairs(Kept, mZones.mPairs, Present.mPairs)},
        {tr("Zones that are removed with their processing: %1."), Removed},
        {tr("New zones with outputs of earlier ones: %1. Those whose levels are still up play again, without the "
            "earlier equalisers and limiters. Turn their amplifiers down first."),
         Returning.join(", ")},
        {tr("New zones with inserts of earlier ones: %1. Unassign these under Insert."), InsertsBack.join(", ")},
        {tr("Zones that lose the filters, equalisers, delays and limiters of their crossover: %1."),
         WaysLost.join(", ")},
        {tr("Zones whose outputs stay patched but get other frequencies: %1. Turn their amplifiers down first."),
         WaysShifted.join(", ")},
        {tr("Zones with outputs of an earlier crossover: %1. These outputs play again, perhaps with other "
            "frequencies. Turn their amplifiers down first."),
         WaysBack.join(", ")},
        {tr("Zones whose crossover outputs fall silent: %1."), WaysSilent.join(", ")},
    };
    QStringList Sentences;
    for (const auto &[Sentence, Numbers] : Losses) {
        if (!Numbers.isEmpty())
            Sentences.append(Sentence.arg(Numbers));
    }
    return Sentences.join('\n');
}

void cMixerConfigDraft::apply()
{
    // What others have added meanwhile joins the draft; it would be removed with all its settings.
    mContext.mCatchUp.IfStill([this] { return losses(); },
                              [this] {
                                  // The draft may have grown since the user last looked, by zones
                                  // or ways that others have added. The mixes are therefore
                                  // counted again here, and with too many nothing is sent.
                                  if (!fits())
                                      return;
                                  // Input pairs that the unit already has are not sent again.
                                  if (mInputPairs != InputPairsOfUnit())
                                      mContext.mConfiguration.SetInputsStereoConfig(mInputPairs);
                                  mContext.mConfiguration.SetZonesConfig(mZones.mCount, mZones.mPairs, mZones.mWays);
                              });
}

void cMixerConfigDraft::revert()
{
    // Afterwards the draft equals the unit and isChanged is false. The values last told stay as
    // they are, since only a new telling moves them.
    mInputPairs = InputPairsOfUnit();
    mZones = ZonesOfUnit();
    emit changed();
}
