#include "XOverLevelControl.h"

#include "zunet/objects/SystemBuilder.h"

namespace {

constexpr int MOST_WAYS = cMixerConfigurationBase::MOST_XOVER_WAYS;
constexpr UWORD LEVEL = 0x1000;
constexpr UWORD POLARITY = LEVEL + MOST_WAYS;
constexpr SLONG UNITY = 0x8000;

constexpr sUnitSetting SETTINGS[] = {
    {LEVEL, FORM_WORD, UNITY},     {POLARITY, FORM_FLAG, 0},      {LEVEL + 1, FORM_WORD, UNITY},
    {POLARITY + 1, FORM_FLAG, 0},  {LEVEL + 2, FORM_WORD, UNITY}, {POLARITY + 2, FORM_FLAG, 0},
    {LEVEL + 3, FORM_WORD, UNITY}, {POLARITY + 3, FORM_FLAG, 0},
};

constexpr UBYTE INFORM_ORDER[] = {0, 1, 2, 3, 4, 5, 6, 7};

/// The first one had no polarities.
constexpr UBYTE VERSION1 = 1;
constexpr UBYTE VERSION2 = 2;

/// Where the mixer takes the gain and the polarity of its first output.
constexpr UWORD MIXER_GAIN = 0x7100;
constexpr UWORD MIXER_POLARITY = 0x7140;

} // namespace

const sSettingsTable cXOverLevelControl::TABLE = {SETTINGS, INFORM_ORDER, 4908,
                                                  49680,    VERSION2,     "Mismatched version numbers"};

cXOverLevelControl::cXOverLevelControl(const std::string &Name, UBYTE Zone,
                                       const cMixerConfigurationBase &Configuration,
                                       cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage), mZone(Zone), mConfiguration(Configuration)
{
    Start();
    SetRecallSafe(true);
    LinkMixer(false);
}

cXOverLevelControl::~cXOverLevelControl()
{
    Unregister();
}

bool cXOverLevelControl::ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const
{
    for (std::size_t Way = 0; Way < MOST_WAYS; ++Way)
        Values[2 * Way] = ReadParameter(Status, FORM_WORD);
    return Version == VERSION1;
}

void cXOverLevelControl::NewMixerConfiguration(const cMixerConfigurationBase &Configuration)
{
    LinkMixer(true);
    mConfiguration = Configuration;
    LinkMixer(false);
}

void cXOverLevelControl::LinkMixer(bool Remove)
{
    if (mZone >= mConfiguration.GetNumberOfZones() || mConfiguration.IsZoneStereoRight(mZone))
        return;
    const auto Link = [&](UWORD Parameter, int MixerParameter) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = UWORD(MixerParameter),
                                              .mSourcePath = GetName(),
                                              .mDestinationPath = "Mixer",
                                              .mSync = true,
                                              .mRemove = Remove});
    };
    const UBYTE Ways = mConfiguration.GetXOverWays(mZone);
    for (UBYTE Way = 0; Way < Ways; ++Way) {
        const int Mix = mConfiguration.GetMixNumberForXOver(mZone, Way);
        Link(UWORD(LEVEL + Way), MIXER_GAIN + Mix);
        Link(UWORD(POLARITY + Way), MIXER_POLARITY + Mix);
        if (!mConfiguration.IsZoneStereoLeft(mZone))
            continue;
        Link(UWORD(LEVEL + Way), MIXER_GAIN + Mix + Ways);
        Link(UWORD(POLARITY + Way), MIXER_POLARITY + Mix + Ways);
    }
}
