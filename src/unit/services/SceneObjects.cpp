#include "SceneObjects.h"

#include "channels/MixChannel.h"

#include "FormatText.h"

#include <iterator>

namespace {

// A line here adds a kind of object to all scenes.

/// For each mix that is a zone or a way of a crossover; in the place of the text stands which.
constexpr const char *OF_MIXES[] = {
    "Mix Delay, %s",  "Parametric EQ, %s",         "GEQ, %s",     "GEQ-PEQ, %s",
    "Compressor, %s", "Compressor side chain, %s", "Limiter, %s",
};

constexpr const char *OF_ZONES[] = {
    "XOver Levels %02d",
};

constexpr const char *OF_INPUTS[] = {
    "Delay, Input Channel %02d",     "Digital Attenuator Input Channel %02d",
    "Gate Input Channel %02d",       "Gate side chain, Input Channel %02d",
    "SCF Gate, Input Channel %02d",  "Parametric EQ, Input Channel %02d",
    "Compressor Input Channel %02d", "Compressor side chain, Input Channel %02d",
};

struct sUnitObject {
    const char *mName;
    /// How many there are at most; the name has a place for the number then.
    int mCount = 1;
    eSceneUpdate mUpdate = UPDATE_WITHOUT_STATE;
};

constexpr sUnitObject OF_MIC_PREAMPS[] = {
    {"Unit Analogue Input, Number %02d", 12},
};

constexpr sUnitObject OF_UNIT[] = {
    {"Unit Tether Analogue Input, Number %02d", 128, UPDATE_RELATIVE},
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
constexpr sUnitObject OF_CURRENT_SETTINGS[] = {
    {"Audio Clock Source"},
    {"Metering Repeater"},
    {"Unit Scene Manager"},
};

} // namespace

std::vector<sSceneObjectName> ObjectsOfScenes(const cMixerConfigurationBase &Configuration, bool CurrentSettings)
{
    std::vector<sSceneObjectName> Objects;
    const auto AddNumbered = [&](const auto &Names, int Number) {
        for (const char *Name : Names)
            Objects.push_back({FormatText(Name, Number)});
    };
    const auto AddOfUnit = [&](const auto &Rows) {
        for (const sUnitObject &Row : Rows) {
            for (int Number = 1; Number <= Row.mCount; ++Number)
                Objects.push_back({FormatText(Row.mName, Number), Row.mUpdate});
        }
    };

    AddOfUnit(OF_MIC_PREAMPS);
    for (int Mix = 0; Mix < Configuration.GetNumberOfMixes(); ++Mix) {
        const sMixUse Use = sMixUse::Of(Mix, Configuration);
        if (!Use.IsZone() && !Use.IsXOverWay())
            continue;
        for (const char *Name : OF_MIXES)
            Objects.push_back({FormatText(Name, Use.Name().c_str())});
        if (Use.IsZone())
            AddNumbered(OF_ZONES, Use.mZone + 1);
    }
    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input)
        AddNumbered(OF_INPUTS, Input + 1);
    AddOfUnit(OF_UNIT);
    if (CurrentSettings)
        AddOfUnit(OF_CURRENT_SETTINGS);
    return Objects;
}
