/*
 * Builds the unit's audio objects on shared storage and signal drivers, and keeps them in step
 * with stereo pairing and the mixer configuration. A configuration change takes three calls:
 * MixerConfigAboutToChange copies the old configuration and deletes the mix channels,
 * MixerConfigChanged builds them anew at their old storage address, and SettingsAreBack settles
 * pairs and levels and opens the outputs. A pair change deletes no channel, only the objects that
 * pages see. The recall state is a reference into the followers, so what is written to it here is
 * shared.
 */
#include "AudioCoreDM.h"

#include "base/UnitModel.h"
#include "model/protocol/AmbientCompensator.h"
#include "unit/automix/AutoMicMixer.h"
#include "unit/metering/RTAControl.h"
#include "unit/midi/MIDITargets.h"

namespace {

/// The flags of inputs, zones or groups.
template <class tFilter>
cNameColourManager::fIsRecalled NamesIn(const tFilter *Flags)
{
    // The lambda holds the pointer and reads the flag when called, so it follows later changes of
    // the filter.
    return [Flags](UBYTE Channel) { return Flags[Channel][tFilter::eNameAndColour]; };
}

} // namespace

cAudioCoreDM::cAudioCoreDM(nZemUnitType::eZemUnitType UnitType, cNonVolatileStorageManager &Storage,
                           cFDSPDriver &FDSPDriver, cFPGADelayUnitBase &DelayUnit, cUnitMicPreInputDriver &MicPreamps,
                           cMixerConfigurationFollower &Unit, sUnitFollowers &Followers)
    : mStorage(Storage), mDelayUnit(DelayUnit), mMicPreamps(MicPreamps), mRecall(Followers.mRecall),
      mMixerConfiguration(Storage, NumberOfChannels(UnitType), NumberOfChannels(UnitType), Unit),
      mChannelMapper(Storage, mMixerConfiguration, MicPreamps.NumberOfInputs(), mRecall,
                     std::bind_front(&cAudioCoreDM::SourceChanged, this)),
      mInputProc(FDSPDriver), mMixProc(FDSPDriver), mMonitorProc(FDSPDriver), mDynamicsProc(FDSPDriver),
      mFPGAMixer(FDSPDriver, NumberOfChannels(UnitType), NumberOfChannels(UnitType)),
      mMeteringDriver(NumberOfChannels(UnitType), NumberOfChannels(UnitType)),
      mDucker(Storage, mMixerConfiguration, mRecall),
      mMixer(Storage, mFPGAMixer, mMixProc, mMixerConfiguration, mDucker, mRecall),
      mMixMixer(Storage, mFPGAMixer, mMixerConfiguration, mDucker, mRecall),
      mExpanderReturnMixer(Storage, mFPGAMixer, mMixerConfiguration, mDucker, mRecall),
      mInputNames(nNames::OF_INPUTS, "Input ", Storage, NamesIn(mRecall.mFilter.mInputs)),
      mZoneNames(nNames::OF_ZONES, "Zone ", Storage, NamesIn(mRecall.mFilter.mMixes)),
      mGroupNames(nNames::OF_GROUPS, "Group ", Storage, NamesIn(mRecall.mFilter.mGroups)), mOutputPolarity(Storage),
      mDirectOutputs(Storage, NumberOfChannels(UnitType)), mDelaySettings(Storage),
      mMonitor(Storage, mInputProc, mMixProc, mMonitorProc, mChannelMapper),
      mMeteringRepeater(nMetering::OBJECT.mName, Storage, NumberOfChannels(UnitType), NumberOfChannels(UnitType))
{
    // The mixers take the ducker by reference and so are made after it; it can only get their
    // addresses now.
    mDucker.SetMixers({&mMixer, &mMixMixer, &mExpanderReturnMixer});
    mMeteringRepeater.CreateAssignments(nMeteringSources::OBJECT.mName, false, false);
    cRTAControl::InitaliseRTA(mMonitorProc);

    for (int Input = 0; Input < mMixerConfiguration.GetNumberOfInputs(); ++Input) {
        mInputChannels.push_back(std::make_unique<cInputChannel>(
            UBYTE(Input), mMixerConfiguration.IsInputPairStereo(Input / 2),
            sInputChannelParts{Storage, mInputProc, mDelayUnit, mChannelMapper, mRecall}));
        AssignInsert(cChannelMapper::eInputInsertReturn1, UBYTE(Input));
        AssignInsert(cChannelMapper::eInputInsertReturn2, UBYTE(Input));
    }
    for (int Input = 0; Input < mMixerConfiguration.GetNumberOfInputs(); ++Input)
        CreateInputIntermediates(Input);

    // Each rebuilding starts again from this address, so the mix channels must stay the next thing
    // to take storage after this line.
    mMixChannelsAddress = Storage.GetNextFreeAddress();
    CreateMixChannels();
    for (UBYTE Zone = 0; Zone < mMixerConfiguration.GetNumberOfMixes(); ++Zone) {
        mXOverLevels.push_back(
            std::make_unique<cXOverLevelControl>(nXOverLevels::OF_ZONE.Name(Zone), Zone, mMixerConfiguration, Storage));
    }

    for (UBYTE Generator = 0; Generator < nSignalGenerator::COUNT; ++Generator)
        mSignalGenerators.push_back(std::make_unique<cSignalGeneratorDriver>(mMonitorProc, Storage, Generator));
    mAutoMicMixer =
        std::make_unique<cAutoMicMixer>(Storage, mMixerConfiguration, mInputProc, mMeteringDriver, Followers);
    for (UBYTE Zone = 0; Zone < mMixerConfiguration.GetNumberOfMixes(); ++Zone) {
        mSourceSelectors.push_back(
            std::make_unique<cSourceSelectorController>(Zone, Storage, mMixerConfiguration, mMixer, Followers));
    }
    mMixer.WhenLevelsChange([this] {
        for (const auto &Selector : mSourceSelectors)
            Selector->LevelsChanged();
    });
    for (UBYTE Zone = 0; Zone < nAmbientCompensator::COUNT; ++Zone) {
        mAmbientCompensators.push_back(
            std::make_unique<cAmbientNoiseCompensator>(Zone, Storage, mMixerConfiguration, mMixer, Followers));
    }

    mMicPreamps.CreateNetObjects(Storage, mChannelMapper);
    for (UBYTE Input = 0; Input < mMicPreamps.NumberOfInputs(); ++Input)
        mMicPreamps.GetAnalogueInput(Input)->SetRecallFlag(mRecall.mFilter.mUnitMicPres[Input][0]);
    mOutputPolarity.SetRecallFlag(mRecall.mFilter.mOther[sOtherSceneSafeRecallFilter::eOutputPolarity]);
}

// Defaulted here and not in the header, where cAutoMicMixer is only declared: unique_ptr needs the
// complete type to delete it.
cAudioCoreDM::~cAudioCoreDM() = default;

UBYTE cAudioCoreDM::NumberOfChannels(nZemUnitType::eZemUnitType UnitType)
{
    return UnitModelOf(UnitType).mChannels;
}

sMIDITargets cAudioCoreDM::GetMIDITargets()
{
    return {mMixerConfiguration,
            mChannelMapper,
            mMixer,
            mMixMixer,
            mInputChannels,
            mSourceSelectors,
            {&mInputNames, &mZoneNames, &mGroupNames}};
}

// A right half gets no entry. With inputs 6 and 7 as a stereo pair, key 6 holds the objects for
// both and key 7 is absent.
void cAudioCoreDM::CreateInputIntermediates(int Input)
{
    if (!mMixerConfiguration.IsInputStereoRight(Input)) {
        mInputIntermediates[Input] =
            MakeIntermediates(BLOCKS_OF_INPUTS, sPlace::Input(Input), mMixerConfiguration.IsInputStereoLeft(Input));
    }
}

// Serves the first building and each rebuilding. It only adds to mMixChannels and
// mZoneIntermediates, so both must be empty; MixerConfigAboutToChange sees to that.
void cAudioCoreDM::CreateMixChannels()
{
    // On a rebuilding this lies beyond the objects that were made after the mix channels. It is
    // put back below, or the next object to take storage would overlap them.
    const std::size_t NextFreeAddress = mStorage.GetNextFreeAddress();
    mStorage.SetNextFreeAddress(mMixChannelsAddress);

    const cMixerConfigurationBase &Now = mMixerConfiguration;
    const std::vector<sMixUse> OldUses = std::move(mMixUses);
    // On the first building there are no old uses, so no mix counts as changed and no output is
    // closed. Otherwise the mix's new use must already be in mMixUses when this is called.
    const auto IsUsedAnew = [&](int Mix) {
        return !OldUses.empty() && OldUses[std::size_t(Mix)] != mMixUses[std::size_t(Mix)];
    };
    mMixUses.clear();
    for (int Mix = 0; Mix < mMixerConfiguration.GetNumberOfMixes(); ++Mix) {
        mMixUses.push_back(sMixUse::Of(UBYTE(Mix), mMixerConfiguration));
        // A tweeter would play the woofer's band until its mix has got the right filters.
        if (IsUsedAnew(Mix))
            mMixer.CloseOutput(Mix);
    }
    for (int Mix = 0; Mix < mMixerConfiguration.GetNumberOfMixes(); ++Mix) {
        // The channel starts with the pairing from before the change, which the settings to be
        // restored belong to. If zones 2 and 3 were a pair and no longer are, both start as
        // stereo, and SettingsAreBack parts them through ZonePairChanged(1).
        mMixChannels.push_back(std::make_unique<cMixChannel>(
            UBYTE(Mix), mMixUses[std::size_t(Mix)],
            (mConfigurationBefore ? *mConfigurationBefore : Now).IsZonePairStereo(Mix / 2),
            sMixChannelParts{mStorage, mMixProc, mDelayUnit, mChannelMapper, mRecall}, IsUsedAnew(Mix)));
        AssignInsert(cChannelMapper::eZoneInsertReturn, UBYTE(Mix));
    }
    // The larger address wins: first the end of the mix channels, later the end of what was made
    // after them.
    mStorage.SetNextFreeAddress(std::max(NextFreeAddress, mStorage.GetNextFreeAddress()));

    for (int Zone = 0; Zone < mMixerConfiguration.GetNumberOfZones(); ++Zone)
        CreateZoneIntermediates(Zone);
}

// Gathers the objects of each mix whose use names this zone into one list under the zone's number.
// The list is appended to, so an old entry must be erased first.
void cAudioCoreDM::CreateZoneIntermediates(int Zone)
{
    if (mMixerConfiguration.IsZoneStereoRight(Zone))
        return;
    const bool Stereo = mMixerConfiguration.IsZoneStereoLeft(Zone);
    auto &Intermediates = mZoneIntermediates[Zone];
    for (const sMixUse &Use : mMixUses) {
        if (Use.mZone == Zone)
            std::ranges::move(MakeIntermediates(BLOCKS_OF_MIXES, Use.Place(), Stereo),
                              std::back_inserter(Intermediates));
    }
    if (const int Ways = mMixerConfiguration.GetXOverWays(Zone))
        Intermediates.push_back(cMixChannel::CreateXOverIntermediate(Zone, Ways, Stereo));
}

void cAudioCoreDM::LinkXOverLevels()
{
    for (const auto &Levels : mXOverLevels)
        Levels->NewMixerConfiguration(mMixerConfiguration);
}

// An input's new source is marked only while a recall is under way; a change at another time
// clears the mark.
void cAudioCoreDM::SourceChanged(cChannelMapper::ePatchType Type, UBYTE Channel)
{
    if (Type == cChannelMapper::eInputChannel)
        mRecall.mNewSources[Channel] = mRecall.mIsUnderWay;
    else
        AssignInsert(Type, Channel);
}

// Asks the mapper for the present state, so callers need only say which insert to look at. If mix
// 5 has become a crossover way and its return is still patched, the channel is told false.
void cAudioCoreDM::AssignInsert(cChannelMapper::ePatchType Return, UBYTE Channel)
{
    const bool Patched = mChannelMapper.IsInsertAssigned(Return, Channel);
    // A crossover way has no control for an insert that its mix had as a zone.
    if (Return == cChannelMapper::eZoneInsertReturn)
        mMixChannels[Channel]->AssignInsert(Patched && mMixUses[Channel].IsZone());
    else
        mInputChannels[Channel]->AssignInsert(Return == cChannelMapper::eInputInsertReturn2, Patched);
}

void cAudioCoreDM::TickEvent()
{
    mMicPreamps.TickEvent();
    mAutoMicMixer->TickEvent();
}

// What pages see goes first and comes back last, because its keys depend on the pairing: for pair
// 3, keys 6 and 7 are erased, and a stereo pair gets only 6 back.
void cAudioCoreDM::InputStereoChanged(UBYTE Pair)
{
    const int Left = 2 * Pair;
    mInputIntermediates.erase(Left);
    mInputIntermediates.erase(Left + 1);
    InputPairChanged(Pair);
    CreateInputIntermediates(Left);
    CreateInputIntermediates(Left + 1);
}

void cAudioCoreDM::ZoneStereoChanged(UBYTE Pair)
{
    const int Left = 2 * Pair;
    for (const int Zone : {Left, Left + 1}) {
        mZoneIntermediates.erase(Zone);
        if (mMixerConfiguration.IsZonePairStereo(Pair))
            mMixChannels[std::size_t(Zone)]->Reset();
    }
    ZonePairChanged(Pair);
    CreateZoneIntermediates(Left);
    CreateZoneIntermediates(Left + 1);
    LinkXOverLevels();
}

void cAudioCoreDM::InputPairChanged(UBYTE Pair)
{
    for (const int Input : {2 * Pair, 2 * Pair + 1})
        mInputChannels[std::size_t(Input)]->SetStereo(mMixerConfiguration.IsInputPairStereo(Pair));
    mDucker.InputStereoChanged(Pair);
    mMixer.InputStereoChanged(Pair);
    RefreshSideChainSources();
}

// Also called by SettingsAreBack, so it leaves out what pages see: CreateMixChannels has by then
// built that for the new pairing.
void cAudioCoreDM::ZonePairChanged(UBYTE Pair)
{
    const std::size_t Left = 2 * Pair, Right = Left + 1;
    const bool Stereo = mMixerConfiguration.IsZonePairStereo(Pair);
    for (const std::size_t Zone : {Left, Right})
        mMixChannels[Zone]->SetStereo(Stereo);
    mDucker.ZoneStereoChanged(Pair);
    mMixer.ZoneStereoChanged(Pair);
    mMixMixer.ZoneStereoChanged(Pair);
    mExpanderReturnMixer.ZoneStereoChanged(Pair);
    if (!Stereo) {
        // In a right half these have slept, and the left ones have worked for both.
        mXOverLevels[Right]->TakeOver(*mXOverLevels[Left]);
        mSourceSelectors[Right]->TakeOver(*mSourceSelectors[Left]);
    }
    RefreshSideChainSources();
}

void cAudioCoreDM::RefreshSideChainSources()
{
    for (const auto &Channel : mInputChannels)
        Channel->RefreshSideChainSources();
    for (const auto &Channel : mMixChannels)
        Channel->RefreshSideChainSources();
}

// The copy must be taken while the configuration is still the old one, as CreateMixChannels and
// SettingsAreBack work from it. The pages' objects go before the channels, in reverse of the order
// in which they are made.
void cAudioCoreDM::MixerConfigAboutToChange()
{
    mConfigurationBefore.emplace(mMixerConfiguration);
    mZoneIntermediates.clear();
    mMixChannels.clear();
}

void cAudioCoreDM::MixerConfigChanged()
{
    CreateMixChannels();
    mMixer.MixerConfigurationChanged();
    mMixMixer.MixerConfigurationChanged();
    mExpanderReturnMixer.MixerConfigurationChanged();
    RefreshSideChainSources();
    LinkXOverLevels();
}

// Needs the copy that MixerConfigAboutToChange made. The outputs open last, after pairs are
// settled and former crossover ways are silenced, so that none opens at a leftover level.
void cAudioCoreDM::SettingsAreBack()
{
    for (UBYTE Pair = 0; Pair < mMixerConfiguration.GetNumberOfMixes() / 2; ++Pair) {
        if (mMixerConfiguration.IsZonePairStereo(Pair) != mConfigurationBefore->IsZonePairStereo(Pair))
            ZonePairChanged(Pair);
    }
    // A way's level is 0 dB as a rule, and would make a zone with old sends come back loud.
    for (UBYTE Mix = 0; Mix < mMixUses.size(); ++Mix) {
        if (sMixUse::Of(Mix, *mConfigurationBefore).IsXOverWay() && !mMixUses[Mix].IsXOverWay())
            mMixer.SilenceMix(Mix);
    }
    mMixer.OpenOutputs();
}

// The results go into the shared recall, so the owner must have stored the new recall there first;
// storing it afterwards would overwrite them.
void cAudioCoreDM::RecallBegins()
{
    // Zones play zones that play others.
    sRecall::tChannels &Heard = mRecall.mHeardZones.reset();
    // Repeats until a pass finds no new zone. If zone 1 plays only zone 5, and zone 5 plays an
    // input, the first pass marks 5, the second marks 1 and the third ends the loop. Bits are only
    // set here, so zones that play each other can't keep it running.
    for (bool IsMore = true; std::exchange(IsMore, false);) {
        for (int Zone = 0; Zone < mMixerConfiguration.GetNumberOfZones(); ++Zone) {
            if (!Heard[Zone] && mMixer.TotalOf(cMixer::eZone, Zone) != GAIN_OFF &&
                (mMixer.Feeds(Zone) || mExpanderReturnMixer.Feeds(Zone) || mMixMixer.Feeds(Zone, Heard))) {
                Heard.set(Zone);
                IsMore = true;
            }
        }
    }
    for (const auto &Selector : mSourceSelectors)
        Selector->RecallBegins();
    for (std::size_t Zone = 0; Zone < mAmbientCompensators.size(); ++Zone)
        mRecall.mKeptLevels[Zone] = mAmbientCompensators[Zone]->IsActive();
}
