/*
 * Builds the lists of inputs, zones and groups and keeps them in step with the mixer
 * configuration. News of it passes through InputsTold() or ZonesTold(): Apply() stores and
 * announces the uses, the comparison with mApplied finds the channels to relink, and only then
 * does mApplied take over the new state. MakeLinks() comes last and waits until both lists have
 * been told. Changes of single names and colours leave through one common signal.
 */
#include "ChannelDirectory.h"

#include "ConnectedUnit.h"
#include "SystemManagerMixerConfigurationDiscovery.h"

cKnownChannels::cKnownChannels(cKnownChannel::eKind Kind, int Count, const std::string &HubName,
                               const sNamesAndColours &Names, const sConnectedUnit &Unit)
    : mHub(HubName, Unit.ConnectedUnitPath(Names.mObject.mName), Names.mObject.mParameters)
{
    for (int Number = 0; Number < Count; ++Number) {
        // Odd channels get a pointer to the one before, the other half of their pair: 1 to 0, 3 to
        // 2. The container must therefore not move its elements as it grows.
        mChannels.emplace_back(Kind, Number, *mHub.Driver(Names.mName[Number]), *mHub.Driver(Names.mColour[Number]),
                               Number % 2 == 1 ? &mChannels.back() : nullptr);
    }
}

cChannelDirectory::cChannelDirectory(const sConnectedUnit &Unit,
                                     const cSystemManagerMixerConfigurationDiscovery &Configuration)
    : mInputs(cKnownChannel::INPUT, Unit.mNumberOfInputs, "SM Input Names and Colours", nNames::OF_INPUTS, Unit),
      mZones(cKnownChannel::ZONE, Unit.mNumberOfMixes, "SM Zone Names and Colours", nNames::OF_ZONES, Unit),
      mGroups(cKnownChannel::GROUP, nMixer::GROUPS, "SM Group Names and Colours", nNames::OF_GROUPS, Unit), mUnit(Unit),
      mConfiguration(Configuration), mApplied(Configuration.Get())
{
    for (cKnownChannels *Channels : {&mInputs, &mZones, &mGroups}) {
        for (const cKnownChannel &Channel : *Channels) {
            for (const auto Signal : {&cKnownChannel::NameChanged, &cKnownChannel::ColourChanged})
                connect(&Channel, Signal, this, [this, &Channel] { emit NameOrColourChanged(Channel); });
            // Groups stop here: their names do not schedule mNamesOrPairs, and they do not count
            // towards Completed.
            if (Channels == &mGroups)
                continue;
            connect(&Channel, &cKnownChannel::NameChanged, this, [this] { mNamesOrPairs.Schedule(); });
            connect(&Channel, &cKnownChannel::Completed, this, [this, &Channel] { ChannelCompleted(Channel); });
        }
    }
    using tConfiguration = cSystemManagerMixerConfigurationDiscovery;
    connect(&Configuration, &tConfiguration::InputsTold, this, &cChannelDirectory::InputsTold);
    connect(&Configuration, &tConfiguration::ZonesTold, this, &cChannelDirectory::ZonesTold);
}

void cChannelDirectory::InputsTold()
{
    const cMixerConfigurationBase &Told = mConfiguration.Get();
    std::vector<cKnownChannel::sUse> Uses;
    for (int Input = 0; Input < mInputs.Size(); ++Input)
        Uses.push_back({true, Told.IsInputStereoLeft(Input), Told.IsInputStereoRight(Input)});
    const bool Changed = Apply(mInputs, Uses);
    for (cKnownChannel &Input : mInputs) {
        // Number / 2 is the pair, so both halves are relinked when it is joined or split: inputs 4
        // and 5 for pair 2.
        if (Told.IsInputPairStereo(Input.Number() / 2) != mApplied.IsInputPairStereo(Input.Number() / 2))
            Input.Relink(mUnit);
    }
    // Not before the loop above, which needs the former state to compare with.
    mApplied = Told;
    if (Changed)
        emit InputsChanged();
    MakeLinks();
}

void cChannelDirectory::ZonesTold()
{
    const cMixerConfigurationBase &Told = mConfiguration.Get();
    // Zones beyond the told number keep a default use.
    std::vector<cKnownChannel::sUse> Uses(mZones.Size());
    // The last zone can be half of a pair, which makes it mono.
    for (int Zone = 0; Zone < Told.GetNumberOfZones(); ++Zone) {
        // With five zones, zone 4 would be a left half, but 4 + 1 < 5 fails and it stays mono.
        Uses[Zone] = {true, Told.IsZoneStereoLeft(Zone) && Zone + 1 < Told.GetNumberOfZones(),
                      Told.IsZoneStereoRight(Zone), mConfiguration.GetZoneXOvers(Zone)};
    }
    const bool Changed = Apply(mZones, Uses);
    // For another number of zones or of ways the unit makes all blocks anew, else those of changed pairs.
    bool AllAnew = Told.GetNumberOfZones() != mApplied.GetNumberOfZones();
    // One zone that goes from no crossover to two ways is enough to relink them all.
    for (int Zone = 0; Zone < mZones.Size(); ++Zone)
        AllAnew |= Told.GetXOverWays(Zone) != mApplied.GetXOverWays(Zone);
    for (cKnownChannel &Zone : mZones) {
        if (AllAnew || Told.IsZonePairStereo(Zone.Number() / 2) != mApplied.IsZonePairStereo(Zone.Number() / 2))
            Zone.Relink(mUnit);
    }
    mApplied = Told;
    if (Changed)
        emit ZonesChanged();
    MakeLinks();
}

// Uses needs an entry for each channel number. Returns whether any use differs from before, so the
// callers stay quiet when told the same again.
bool cChannelDirectory::Apply(cKnownChannels &Channels, const std::vector<cKnownChannel::sUse> &Uses)
{
    // Whoever hears of one channel may look at the others.
    std::vector<cKnownChannel::sUse> Before;
    // First all uses are stored, then all are announced: in a single loop, a listener to channel 0
    // would still find the old use of channel 1.
    for (cKnownChannel &Channel : Channels) {
        Before.push_back(std::exchange(Channel.mUse, Uses[Channel.Number()]));
        Channel.mTold = true;
    }
    for (cKnownChannel &Channel : Channels)
        Channel.Announce(Before[Channel.Number()]);
    return Before != Uses;
}

void cChannelDirectory::MakeLinks()
{
    // The first channel speaks for its list, as Apply() marks a whole list at once. Whichever list
    // is told first returns here, and the second makes the links for both. Later news comes
    // through again, so a channel's MakeLinks() must bear repeated calls.
    if (!mInputs[0].mTold || !mZones[0].mTold)
        return;
    for (int Number = 0; Number < std::max(mInputs.Size(), mZones.Size()); ++Number) {
        mZones[Number].MakeLinks(mUnit);
        mInputs[Number].MakeLinks(mUnit);
    }
}

void cChannelDirectory::ChannelCompleted(const cKnownChannel &Channel)
{
    if (Channel.Kind() == cKnownChannel::INPUT && Channel.HasBlocks())
        emit InputCompleted(Channel.Number());
    // Only the call that brings the count to exactly zero emits, so each channel counted must
    // report once.
    if (--mIncomplete == 0)
        emit Completed();
}
