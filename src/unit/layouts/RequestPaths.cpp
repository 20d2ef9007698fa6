#include "RequestPaths.h"

#include "base/Trace.h"
#include "model/protocol/Compressor.h"
#include "model/protocol/Gate.h"
#include "model/protocol/Limiter.h"
#include "model/protocol/Metering.h"
#include "model/protocol/MIDI.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/Names.h"
#include "model/protocol/Playback.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/SourceSelector.h"

namespace CustomController {

namespace {

using tParts = std::vector<std::string_view>;
using tEntries = std::vector<sObjectParameter>;

/// A number in a path that names something which the unit has.
struct sNumber {
    /// The part before it: "ip", "zone", "controlgrp" or a keyword.
    std::string_view mOf;
    int mAsGiven;
    /// Of a stereo pair the left member, which speaks for both.
    int mLeft;

    bool IsInput() const { return mOf == "ip"; }
    bool IsZone() const { return mOf == "zone"; }
};

/// A path that has a form.
struct sPath {
    const sUnitShape &mUnit;
    const tParts &mParts;
    std::vector<sNumber> mNumbers = {};

    const sNumber &operator[](std::size_t Index) const { return mNumbers[Index]; }
};

struct sForm {
    /// A part is one of some words, * for any, # for a number, or % for a number of which only the low byte counts.
    /// Further parts of a path are ignored.
    std::string_view mPattern;
    /// What the path stands for; none when it does not resolve after all.
    tEntries (*mEntries)(const sPath &);
    sResolution::eResult mResult = sResolution::RESOLVED;
};

/// A separator at the end adds no part.
tParts Split(std::string_view Text, char Separator)
{
    tParts Parts;
    while (!Text.empty()) {
        Parts.push_back(Text.substr(0, Text.find(Separator)));
        Text.remove_prefix(std::min(Parts.back().size() + 1, Text.size()));
    }
    return Parts;
}

std::optional<int> ToPositiveInt(std::string_view Text)
{
    constexpr std::size_t MOST_DIGITS = 5;
    if (Text.empty() || Text.size() > MOST_DIGITS || Text.find_first_not_of("0123456789") != Text.npos)
        return {};
    return std::stoi(std::string(Text));
}

/// None when the unit has no such thing.
std::optional<sNumber> NumberOf(std::string_view Of, int Number, const sUnitShape &Unit)
{
    const cMixerConfiguration &Mixer = Unit.mMixer;
    const auto IfBelow = [&](int Count, bool IsRight = false) {
        return Number < Count ? std::optional(sNumber{Of, Number, Number - IsRight}) : std::nullopt;
    };
    if (Of == "ip" || Of == "paging" || Of == "ammchactive")
        return IfBelow(Mixer.GetNumberOfInputs(), Mixer.IsInputStereoRight(Number));
    if (Of == "zone")
        return IfBelow(Mixer.GetNumberOfZones(), Mixer.IsZoneStereoRight(Number));
    if (Of == "controlgrp")
        return IfBelow(nMixer::GROUPS);
    if (Of == "sourcesel")
        return IfBelow(Mixer.GetNumberOfMixes(), Mixer.IsZoneStereoRight(Number));
    return IfBelow(Of == "amminout" ? Unit.mNumberOfAMMs : NUMBER_OF_SCENES);
}

bool Match(const sForm &Form, sPath &Path)
{
    const tParts Pattern = Split(Form.mPattern, '/');
    if (Path.mParts.size() < Pattern.size())
        return false;
    for (std::size_t i = 0; i < Pattern.size(); ++i) {
        if (Pattern[i] == "#" || Pattern[i] == "%") {
            const std::optional<int> Given = ToPositiveInt(Path.mParts[i]);
            const auto Number =
                Given ? NumberOf(Path.mParts[i - 1], Pattern[i] == "%" ? UBYTE(*Given) : *Given, Path.mUnit)
                      : std::nullopt;
            if (!Number)
                return false;
            Path.mNumbers.push_back(*Number);
        } else if (Pattern[i] != "*" && std::ranges::count(Split(Pattern[i], '|'), Path.mParts[i]) == 0) {
            return false;
        }
    }
    return true;
}

sObjectParameter On(const sObject &Object, const auto &Parameter)
{
    return {Object.mName, Parameter.mId};
}

/// What an input, a zone or a control group has.
struct sChannelKind {
    sIndexed<sGainParameter> mLevel;
    sIndexed<sFlagParameter> mMute;
    sNamesAndColours mNames;
};

sChannelKind KindOf(const sNumber &Channel)
{
    if (Channel.IsInput())
        return {nMixer::INPUT_LEVEL, nMixer::INPUT_MUTE, nNames::OF_INPUTS};
    if (Channel.IsZone())
        return {nMixer::ZONE_LEVEL, nMixer::ZONE_MUTE, nNames::OF_ZONES};
    return {nMixer::GROUP_LEVEL, nMixer::GROUP_MUTE, nNames::OF_GROUPS};
}

sObjectParameter Level(const sNumber &Channel)
{
    return On(nMixer::OBJECT, KindOf(Channel).mLevel[Channel.mLeft]);
}

sObjectParameter Mute(const sNumber &Channel)
{
    return On(nMixer::OBJECT, KindOf(Channel).mMute[Channel.mLeft]);
}

sObjectParameter Name(const sNumber &Channel)
{
    return On(KindOf(Channel).mNames.mObject, KindOf(Channel).mNames.mName[Channel.mLeft]);
}

sObjectParameter Colour(const sNumber &Channel)
{
    return On(KindOf(Channel).mNames.mObject, KindOf(Channel).mNames.mColour[Channel.mLeft]);
}

/// Of the send between an input and a zone, named in either order, or from zone to zone. Empty for any others.
template <class tParameter>
sObjectParameter Send(sGrid<tParameter> sSendParameters::*What, const sNumber &From, const sNumber &To)
{
    if (From.IsZone() && To.IsZone())
        return On(nMixMixer::OBJECT, (nMixMixer::SENDS.*What)[From.mLeft][To.mLeft]);
    if (From.IsZone() && To.IsInput())
        return Send(What, To, From);
    if (From.IsInput() && To.IsZone())
        return On(nMixer::OBJECT, (nMixer::SENDS.*What)[From.mLeft][To.mLeft]);
    return {};
}

template <auto tWhat>
tEntries SendOfPath(const sPath &Path)
{
    return Path[0].IsInput() && Path[1].IsInput() ? tEntries() : tEntries{Send(tWhat, Path[0], Path[1])};
}

template <const nMetering::tMeters &tMeters>
tEntries Meter(const sPath &Path)
{
    return {On(nMetering::OBJECT, tMeters[Path[0].mAsGiven])};
}

tEntries UnknownMeter(const sPath &Path)
{
    ERR_TRACE("Invalid Metering Source Point for %s channel type %s", Path[0].IsInput() ? "input" : "mix",
              std::string(Path.mParts[1]).c_str());
    return {};
}

/// The meter of a block's gain reduction, and the switch of that block.
tEntries Reduction(const nMetering::tMeters &Meters, const sBlock &Block, const sFlagParameter &Switch, int Channel)
{
    return {On(nMetering::OBJECT, Meters[Channel]), {Block.Name(Channel), Switch.mId}};
}

tEntries Balance(const sPath &Path)
{
    if (!Path.mUnit.mMixer.IsZoneStereoLeft(Path[0].mLeft))
        return {};
    return {On(nMixer::OBJECT, nMixer::ZONE_BALANCE[Path[0].mLeft])};
}

tEntries SourceSelector(const sPath &Path)
{
    using namespace nSourceSelector;
    const std::string Selector = OF_ZONE.Name(Path[0].mLeft);
    return {{Selector, NUMBER_OF_SOURCES.mId},
            {Selector, CURRENT_SOURCE.mId},
            {Selector, NAME[0].mId},
            {Selector, COLOUR[0].mId}};
}

/// The input's sends into all zones that follow it in the path.
tEntries Paging(const sPath &Path)
{
    tEntries Entries;
    for (std::size_t i = 2; i < Path.mParts.size(); ++i) {
        const std::optional<int> Given = ToPositiveInt(Path.mParts[i]);
        if (const auto Zone = Given ? NumberOf("zone", *Given, Path.mUnit) : std::nullopt)
            Entries.push_back(On(nMixer::OBJECT, nMixer::SENDS.mMute[Path[0].mLeft][Zone->mLeft]));
    }
    return Entries;
}

using namespace nMetering;

/// The first that fits counts.
constexpr sForm FORMS[] = {
    {"mute/ip|zone|controlgrp/#", [](const sPath &Path) { return tEntries{Mute(Path[0])}; }},
    {"levelup|leveldown|mainlevel|faderonoff|faderstart/ip|zone|controlgrp/#",
     [](const sPath &Path) { return tEntries{Level(Path[0])}; }},
    {"sendlevelup|sendleveldown|sendlevel/ip|zone/#/ip|zone/%", SendOfPath<&sSendParameters::mLevel>},
    {"xpmute/ip|zone/#/ip|zone/%", SendOfPath<&sSendParameters::mMute>},
    {"outputBal/*/zone/#", Balance},
    {"paging/#", Paging},
    {"sourcesel/#", SourceSelector},

    {"channelname/ip|zone|controlgrp/#",
     [](const sPath &Path) {
         return tEntries{Colour(Path[0]), Name(Path[0])};
     }},
    {"channellevel/mainlevel/ip|zone|controlgrp/#",
     [](const sPath &Path) {
         return tEntries{Colour(Path[0]), Level(Path[0])};
     }},
    {"channellevel/sendlevel/ip|zone|controlgrp/#/ip|zone/#",
     [](const sPath &Path) {
         return tEntries{Colour(Path[0]), Send(&sSendParameters::mLevel, Path[0], Path[1])};
     }},
    {"channellevel/sendlevel/ip|zone|controlgrp/#/*/*",
     [](const sPath &Path) {
         return tEntries{Colour(Path[0]), {}};
     },
     sResolution::NOT_RESOLVED},

    {"meter/postpre/ip/#", Meter<INPUT_POST_TRIM>},
    {"meter/postpeq/ip/#", Meter<INPUT_POST_PEQ>},
    {"meter/postcomp/ip/#", Meter<INPUT_POST_COMPRESSOR>},
    {"meter/postdelay/ip/#", Meter<INPUT_POST_DELAY>},
    {"meter/postpre/zone/#", Meter<MIX_POST_EXTERNAL_INPUT>},
    {"meter/postins/zone/#", Meter<MIX_POST_INSERT>},
    {"meter/postpeq/zone/#", Meter<MIX_POST_PEQ>},
    {"meter/postgeq/zone/#", Meter<MIX_POST_GEQ>},
    {"meter/postcomp/zone/#", Meter<MIX_POST_COMPRESSOR>},
    {"meter/postfad/zone/#", Meter<MIX_POST_FADER>},
    {"meter/postlim/zone/#", Meter<MIX_POST_LIMITER>},
    {"meter/*/ip|zone/#", UnknownMeter},

    {"grmeter/comp/ip/#",
     [](const sPath &Path) {
         return Reduction(INPUT_COMPRESSOR_REDUCTION, nCompressor::OF_INPUT, nCompressor::ENABLE, Path[0].mLeft);
     }},
    {"grmeter/gate/ip/#",
     [](const sPath &Path) { return Reduction(INPUT_GATE_REDUCTION, nGate::OF_INPUT, nGate::ENABLE, Path[0].mLeft); }},
    {"grmeter/comp/zone/#",
     [](const sPath &Path) {
         return Reduction(MIX_COMPRESSOR_REDUCTION, nCompressor::OF_ZONE, nCompressor::ENABLE, Path[0].mLeft);
     }},
    {"grmeter/limiter/zone/#",
     [](const sPath &Path) {
         return Reduction(MIX_LIMITER_REDUCTION, nLimiter::OF_ZONE, nLimiter::BYPASS, Path[0].mAsGiven);
     }},

    {"scenerecall/#",
     [](const sPath &) {
         return tEntries{{nScenes::OBJECT.mName, P_SCENE_RECALL}};
     }},
    {"scenename/#", [](const sPath &Path) { return tEntries{On(SCENE_NAMES, SCENE_NAME[Path[0].mAsGiven])}; }},
    {"ammchactive/#",
     [](const sPath &Path) { return tEntries{On(nAutoMicMixer::OBJECT, nAutoMicMixer::INPUT_ON[Path[0].mAsGiven])}; }},
    {"amminout/#",
     [](const sPath &Path) { return tEntries{On(nAutoMicMixer::OBJECT, nAutoMicMixer::BYPASS[Path[0].mAsGiven])}; }},
    {"custmidi", [](const sPath &) { return tEntries{On(nMIDI::OBJECT, nMIDI::BYTES)}; }},
    {"playback",
     [](const sPath &) {
         return tEntries{On(nPlayback::OBJECT, nPlayback::START_PLAYING),
                         On(nPlayback::OBJECT, nPlayback::REQUEST_STATE), On(nPlayback::OBJECT, nPlayback::SLOT_STATE)};
     }},
};

} // namespace

sResolution ResolveRequestPath(const std::string &Text, const sUnitShape &Unit)
{
    const tParts Parts = Split(Text, '/');
    for (const sForm &Form : FORMS) {
        sPath Path = {Unit, Parts};
        if (!Match(Form, Path))
            continue;
        const tEntries Entries = Form.mEntries(Path);
        return Entries.empty() ? sResolution() : sResolution{Form.mResult, Entries};
    }
    return {};
}

} // namespace CustomController
