/*
 * Works out from the mixer configuration which objects scenes have states of, and reads the zones
 * and ways back out of a scene's object names. ObjectsOfScenes goes through the tables and the
 * configured mixes and inputs; it makes names without asking whether the unit has such objects,
 * which is left to whoever uses the list. WaysOf and FollowersInPairs tell a recall what a scene
 * covers and which halves of stereo pairs to leave out.
 */
#include "SceneObjects.h"

#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/Attenuator.h"
#include "model/protocol/AutoMicMixer.h"
#include "model/protocol/ChromaticMeter.h"
#include "model/protocol/Clock.h"
#include "model/protocol/DelaySettings.h"
#include "model/protocol/DigitalSockets.h"
#include "model/protocol/DirectOutput.h"
#include "model/protocol/EchoCanceller.h"
#include "model/protocol/Email.h"
#include "model/protocol/FrontPanel.h"
#include "model/protocol/Gate.h"
#include "model/protocol/Limiter.h"
#include "model/protocol/Metering.h"
#include "model/protocol/MicPre.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/Names.h"
#include "model/protocol/OptionCards.h"
#include "model/protocol/PatchBay.h"
#include "model/protocol/Playback.h"
#include "model/protocol/PriorityDucker.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/Schedule.h"
#include "model/protocol/SignalGenerator.h"
#include "model/protocol/SoftControls.h"
#include "model/protocol/SourceSelector.h"
#include "model/protocol/StereoImage.h"
#include "model/protocol/WallControllers.h"
#include "model/protocol/XOver.h"
#include "model/scenes/SceneData.h"
#include "unit/channels/InputChannel.h"
#include "unit/channels/MixChannel.h"

#include <algorithm>

namespace {

// Adding a line to one of these tables adds a kind of object to all scenes. The blocks of channels are in tables of
// their own, BLOCKS_OF_INPUTS and BLOCKS_OF_MIXES.

constexpr sBlock OF_ZONES[] = {
    nSourceSelector::OF_ZONE,
    nXOverLevels::OF_ZONE,
};

/// The right half of a stereo pair does not follow the left one in these.
constexpr sBlock OF_EACH_HALF[] = {
    nAttenuator::OF_INPUT,
    nCompressor::OF_WAY,
    nSideChain::SOURCE_OF_COMPRESSOR.mOfWay,
    nInsert::OF_WAY,
};

/// One object, or as many numbered ones as a unit has at most.
struct sKind {
    constexpr sKind(const sObject &Object, eSceneUpdate Update = UPDATE_WITHOUT_STATE)
        : mName(Object.mName), mUpdate(Update)
    {
    }
    // mName stays null, which tells ObjectsOfScenes to make a name from mBlock for each index
    // below Count.
    constexpr sKind(const sBlock &Block, int Count, eSceneUpdate Update = UPDATE_WITHOUT_STATE)
        : mBlock(Block), mCount(Count), mUpdate(Update)
    {
    }

    const char *mName = nullptr;
    sBlock mBlock;
    int mCount = 1;
    eSceneUpdate mUpdate;
};

// AskAll asks in the order of the list, where these 12 names stand before those of the channels.
constexpr sKind BEFORE_CHANNELS[] = {
    {nMicPre::OF_UNIT, 12},
};

// The counts are upper limits: nMicPre::OF_TETHER alone gives 128 names, and Ask() passes over
// those for which the unit has no object.
constexpr sKind OF_UNIT[] = {
    {nMADI::OBJECT},
    {nMicPre::OF_TETHER, 128, UPDATE_RELATIVE},
    {nDigitalInput::OF_TETHER, 64},
    {nDigitalOutput::OF_TETHER, 64},
    {nFrontPanel::OBJECT},
    {nFrontPanelBrightness::OBJECT},
    {nPatchBay::OBJECT, UPDATE_ABSOLUTE},
    {nOutputPolarity::OBJECT},
    {nMicPre::OF_IO_PORT, 128},
    {nDigitalInput::OF_IO_PORT, 64},
    {nDigitalOutput::OF_IO_PORT, 64},
    {nAmbientCompensator::OF_ZONE, nAmbientCompensator::COUNT},
    {nMixer::OBJECT, UPDATE_ABSOLUTE},
    {nMixMixer::OBJECT, UPDATE_ABSOLUTE},
    {nExpanderReturnMixer::OBJECT, UPDATE_ABSOLUTE},
    {nNames::OF_INPUTS.mObject, UPDATE_ABSOLUTE},
    {nNames::OF_ZONES.mObject, UPDATE_ABSOLUTE},
    {nNames::OF_GROUPS.mObject, UPDATE_ABSOLUTE},
    {nWallControllers::REMO_6.mOfSlot, nWallControllers::REMO_6.mTargets.mCount},
    {nWallControllers::REMO_8.mOfSlot, nWallControllers::REMO_8.mTargets.mCount},
    {nWallControllers::REMO_1.mOfSlot, nWallControllers::REMO_1.mTargets.mCount},
    {nWallControllers::REMO_GPIO.mOfSlot, nWallControllers::REMO_GPIO.mTargets.mCount, UPDATE_ABSOLUTE},
    {nGPIO::OBJECT, UPDATE_ABSOLUTE},
    {nAutoMicMixer::OBJECT},
    {nPriorityDucker::OBJECT, UPDATE_ABSOLUTE},
    {nLevelSensing::OBJECT, UPDATE_ABSOLUTE},
};

/// What is no matter of scenes, but of the unit's present settings.
constexpr sKind OF_CURRENT_SETTINGS[] = {
    {nClockSource::OBJECT},
    {nMetering::OBJECT},
    {nSchedule::OBJECT},
    {nSignalGenerator::GENERATOR, nSignalGenerator::COUNT},
    {nChromaticMeter::OBJECT},
    {nDelaySettings::OBJECT},
    {nWallControllers::HOLDER},
    {nPlayback::OBJECT},
    {nGlobalDirectOutputs::OBJECT},
    {nScenes::OBJECT},
    {nEmail::OBJECT},
};

} // namespace

std::vector<sSceneObjectName> ObjectsOfScenes(const cMixerConfigurationBase &Configuration, bool CurrentSettings)
{
    std::vector<sSceneObjectName> Objects;
    const auto Add = [&](std::span<const sKind> Kinds) {
        for (const sKind &Kind : Kinds) {
            for (int Index = 0; Index < Kind.mCount; ++Index)
                Objects.push_back({Kind.mName ? Kind.mName : Kind.mBlock.Name(Index), Kind.mUpdate});
        }
    };

    Add(BEFORE_CHANNELS);
    for (int Mix = 0; Mix < Configuration.GetNumberOfMixes(); ++Mix) {
        // A mix that is neither a zone nor a way of a crossover adds nothing to scenes.
        const sMixUse Use = sMixUse::Of(Mix, Configuration);
        if (!Use.IsZone() && !Use.IsXOverWay())
            continue;
        for (const sChannelBlock &Block : BLOCKS_OF_MIXES)
            Objects.push_back({Use.NameOf(Block.mNames)});
        // Zones and ways both have the channel blocks, but these objects exist once for a zone, so
        // a way adds none of them.
        for (const sBlock &Block : OF_ZONES) {
            if (Use.IsZone())
                Objects.push_back({Block.Name(Use.mZone)});
        }
    }
    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input) {
        for (const sChannelBlock &Block : BLOCKS_OF_INPUTS)
            Objects.push_back({Block.mNames.mOfInput.Name(Input)});
    }
    Add(OF_UNIT);
    for (int Channel = 0; Channel < nEchoCanceller::CHANNELS; ++Channel)
        Objects.push_back({nEchoCanceller::ChannelName(Channel)});
    // nScenes::OBJECT is among these, the name of cSceneManager itself.
    if (CurrentSettings)
        Add(OF_CURRENT_SETTINGS);
    return Objects;
}

std::vector<std::string> ObjectsThatScenesMayLack(const cMixerConfigurationBase &Configuration)
{
    std::vector<std::string> Objects;
    // The loop keeps the returned list alive and nobody else has it, so its names can be moved
    // out.
    for (sSceneObjectName &Object : ObjectsOfScenes(Configuration, false)) {
        // Most backups lack it because there was no such card, as in every offline unit.
        if (Object.mName != nMADI::OBJECT.mName)
            Objects.push_back(std::move(Object.mName));
    }
    // Adds the names that further zones would have, up to one zone for each mix: with 6 zones and
    // 8 mixes those at indexes 6 and 7.
    for (int Zone = Configuration.GetNumberOfZones(); Zone < Configuration.GetNumberOfMixes(); ++Zone) {
        for (const sBlock &Block : OF_ZONES)
            Objects.push_back(Block.Name(Zone));
    }
    return Objects;
}

// The result has an entry for each zone up to the highest number found, which holds the number of
// its ways. A scene with the levels of zones 1 and 2 and with three ways of zone 2 gives {0, 3}.
std::vector<int> WaysOf(const cSceneData &States)
{
    // Every zone has the one, every way the other, and nothing else has them.
    const std::string_view OfZone = nXOverLevels::OF_ZONE.mPrefix, OfWay = nLimiter::OF_WAY.mPrefix;
    std::vector<int> Ways;
    const auto WaysOfZone = [&Ways](std::string_view Number) -> int & {
        // The copy gives atoi the closing zero that a string_view may lack. atoi stops at the
        // first character that is no digit, so what follows the zone's number is ignored. Text
        // without a number gives 0, which becomes 1, and a number beyond MOST_MIXES becomes
        // MOST_MIXES: the index below stays valid and the list short.
        const auto Zones = std::size_t(std::clamp(std::atoi(std::string(Number).c_str()), 1, int(nMixer::MOST_MIXES)));
        // The list only grows, and new entries are 0. Growing may move the entries, so the
        // returned reference holds just until the next call.
        Ways.resize(std::max(Ways.size(), Zones));
        return Ways[Zones - 1];
    };
    // A zone's own object only makes sure that its entry exists: thus a zone without ways counts,
    // too, with 0.
    for (auto Object = States.GetObject(0); Object; Object = States.GetObject(Object->mEnd)) {
        if (Object->mName.starts_with(OfZone))
            WaysOfZone(Object->mName.substr(OfZone.size()));
        else if (Object->mName.starts_with(OfWay))
            ++WaysOfZone(Object->mName.substr(OfWay.size()));
    }
    // Without such names the scene tells nothing about its zones. It then counts as having
    // MOST_MIXES of them, so that Recall doesn't take their compensators for those of missing
    // zones.
    return Ways.empty() ? std::vector<int>(nMixer::MOST_MIXES, nXOver::ANY_WAYS) : Ways;
}

std::set<std::string, std::less<>> FollowersInPairs(const cMixerConfigurationBase &Configuration)
{
    std::set<std::string, std::less<>> Followers;
    const auto Add = [&](const sBlock &Block, sPlace Place) {
        // Compared as text, since equal prefixes need not have the same address.
        if (std::ranges::none_of(OF_EACH_HALF,
                                 [&](const sBlock &Own) { return std::string_view(Own.mPrefix) == Block.mPrefix; }))
            Followers.insert(Block.Name(Place));
    };

    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input) {
        if (!Configuration.IsInputStereoRight(Input))
            continue;
        for (const sChannelBlock &Block : BLOCKS_OF_INPUTS)
            Add(Block.mNames.mOfInput, sPlace::Input(Input));
    }
    for (int Zone = 0; Zone < Configuration.GetNumberOfZones(); ++Zone) {
        if (!Configuration.IsZoneStereoRight(Zone))
            continue;
        Followers.insert(nAmbientCompensator::OF_ZONE.Name(Zone));
        // The left half stands right before the right one, and its crossover decides for both: a
        // right half at index 3 takes the number of ways from index 2. Index 0 can't be a right
        // half.
        const int Ways = Configuration.GetXOverWays(Zone - 1);
        for (const sChannelBlock &Block : BLOCKS_OF_MIXES) {
            Add(Block.mNames.mOfZone, sPlace::Zone(Zone));
            for (int Way = 0; Way < Ways; ++Way)
                Add(Block.mNames.mOfWay, sPlace::Way(Zone, Way, Ways));
        }
    }
    return Followers;
}
