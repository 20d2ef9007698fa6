#include "SceneObjects.h"

#include "base/FormatText.h"
#include "model/protocol/Playback.h"
#include "model/protocol/Schedule.h"
#include "unit/channels/MixChannel.h"

namespace {

/// A kind of object. Adding a line to one of the tables below adds it to all scenes.
struct sKind {
    /// Where there are several, the channel or the number stands behind it.
    const char *mName;
    /// How many the unit has at most; each channel has one.
    int mCount = 1;
    eSceneUpdate mUpdate = UPDATE_WITHOUT_STATE;
};

constexpr sKind OF_MIC_PREAMPS[] = {
    {"Unit Analogue Input, Number ", 12},
};

/// Zones, and ways of their crossovers.
constexpr sKind OF_MIXES[] = {
    {"Mix Delay, "},  {"Parametric EQ, "},         {"GEQ, "},     {"GEQ-PEQ, "},
    {"Compressor, "}, {"Compressor side chain, "}, {"Limiter, "},
};

constexpr sKind OF_ZONES[] = {
    {"XOver Levels "},
};

constexpr sKind OF_INPUTS[] = {
    {"Delay, Input Channel "},     {"Digital Attenuator Input Channel "},
    {"Gate Input Channel "},       {"Gate side chain, Input Channel "},
    {"SCF Gate, Input Channel "},  {"Parametric EQ, Input Channel "},
    {"Compressor Input Channel "}, {"Compressor side chain, Input Channel "},
};

constexpr sKind OF_UNIT[] = {
    {"Unit Tether Analogue Input, Number ", 128, UPDATE_RELATIVE},
    {"Unit Front Panel Brightness"},
    {"Channel Mapper", 1, UPDATE_ABSOLUTE},
    {"Output Socket Polarity"},
    {"Mixer", 1, UPDATE_ABSOLUTE},
    {"Expander Return Mixer", 1, UPDATE_ABSOLUTE},
    {"Input Channel Name Colour Manager", 1, UPDATE_ABSOLUTE},
    {"Zone Channel Name Colour Manager", 1, UPDATE_ABSOLUTE},
    {"Group Channel Name Colour Manager", 1, UPDATE_ABSOLUTE},
    {"Multi Priority Ducker", 1, UPDATE_ABSOLUTE},
};

/// What is no matter of scenes, but of the unit's present settings.
constexpr sKind OF_CURRENT_SETTINGS[] = {
    {"Audio Clock Source"},    {"Metering Repeater"},  {nSchedule::OBJECT.mName},
    {nPlayback::OBJECT.mName}, {"Unit Scene Manager"},
};

std::string Number(int Index)
{
    return FormatText("%02d", Index + 1);
}

} // namespace

std::vector<sSceneObjectName> ObjectsOfScenes(const cMixerConfigurationBase &Configuration, bool CurrentSettings)
{
    std::vector<sSceneObjectName> Objects;
    const auto Add = [&](const auto &Kinds, const std::string &Channel = "") {
        for (const auto &[Name, Count, Update] : Kinds) {
            for (int Index = 0; Index < Count; ++Index)
                Objects.push_back({Name + (Count > 1 ? Number(Index) : Channel), Update});
        }
    };

    Add(OF_MIC_PREAMPS);
    for (int Mix = 0; Mix < Configuration.GetNumberOfMixes(); ++Mix) {
        const sMixUse Use = sMixUse::Of(Mix, Configuration);
        if (Use.IsZone() || Use.IsXOverWay())
            Add(OF_MIXES, Use.Name());
        if (Use.IsZone())
            Add(OF_ZONES, Number(Use.mZone));
    }
    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input)
        Add(OF_INPUTS, Number(Input));
    Add(OF_UNIT);
    if (CurrentSettings)
        Add(OF_CURRENT_SETTINGS);
    return Objects;
}
