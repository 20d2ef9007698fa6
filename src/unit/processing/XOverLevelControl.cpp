/*
 * Stores level and polarity for each crossover way and has the mixer follow them over links, so
 * Apply has nothing to do. Which mixer parameters are linked depends on the held copy of the
 * configuration. A new configuration therefore means taking the old links away and making new
 * ones.
 */
#include "XOverLevelControl.h"

#include "zunet/objects/SystemBuilder.h"

namespace {

using nXOver::MOST_WAYS;
using nXOverLevels::LEVEL;
using nXOverLevels::POLARITY;

/// The status record has the levels as they travel.
constexpr sUnitSetting SETTINGS[] = {
    Setting(LEVEL[0].AsWord()), Setting(POLARITY[0]), Setting(LEVEL[1].AsWord()), Setting(POLARITY[1]),
    Setting(LEVEL[2].AsWord()), Setting(POLARITY[2]), Setting(LEVEL[3].AsWord()), Setting(POLARITY[3]),
};

/// The first status record had no polarities.
constexpr UBYTE VERSION1 = 1;
constexpr UBYTE VERSION2 = 2;

} // namespace

const sSettingsTable cXOverLevelControl::TABLE = {.mSettings = SETTINGS,
                                                  .mSentinelBegin = 4908,
                                                  .mSentinelEnd = 49680,
                                                  .mStatusVersion = VERSION2,
                                                  .mVersionTrace = "Mismatched version numbers"};

cXOverLevelControl::cXOverLevelControl(const std::string &Name, UBYTE Zone,
                                       const cMixerConfigurationBase &Configuration,
                                       cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage), mZone(Zone), mConfiguration(Configuration)
{
    Start();
    SetRecallFlag(NEVER);
    LinkMixer(false);
}

cXOverLevelControl::~cXOverLevelControl()
{
    Unregister();
}

bool cXOverLevelControl::ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const
{
    // An old record is four words, one level per way. They go to places 0, 2, 4 and 6, as SETTINGS
    // alternates level and polarity; the polarities keep what Values already holds.
    for (std::size_t Way = 0; Way < MOST_WAYS; ++Way)
        Values[2 * Way] = ReadParameter(Status, FORM_WORD);
    return Version == VERSION1;
}

void cXOverLevelControl::NewMixerConfiguration(const cMixerConfigurationBase &Configuration)
{
    // LinkMixer works out the links from mConfiguration, so the old ones must be removed before it
    // is replaced.
    LinkMixer(true);
    mConfiguration = Configuration;
    LinkMixer(false);
}

void cXOverLevelControl::LinkMixer(bool Remove)
{
    // The right zone of a stereo pair makes no links of its own; the left zone's object links the
    // outputs of both.
    if (mZone >= mConfiguration.GetNumberOfZones() || mConfiguration.IsZoneStereoRight(mZone))
        return;
    const auto Link = [&](UWORD Parameter, UWORD MixerParameter) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = MixerParameter,
                                              .mSourcePath = GetName(),
                                              .mDestinationPath = nMixer::OBJECT.mName,
                                              .mSync = true,
                                              .mRemove = Remove});
    };
    const UBYTE Ways = mConfiguration.GetXOverWays(mZone);
    for (UBYTE Way = 0; Way < Ways; ++Way) {
        const int Mix = mConfiguration.GetMixNumberForXOver(mZone, Way);
        Link(LEVEL[Way].mId, nMixer::ZONE_LEVEL[Mix].mId);
        Link(POLARITY[Way].mId, nMixer::ZONE_POLARITY[Mix].mId);
        if (!mConfiguration.IsZoneStereoLeft(mZone))
            continue;
        // The right zone's mixes follow the left's by the number of ways: with two ways, if a way
        // is on mix 4 at the left, it is on mix 6 at the right.
        Link(LEVEL[Way].mId, nMixer::ZONE_LEVEL[Mix + Ways].mId);
        Link(POLARITY[Way].mId, nMixer::ZONE_POLARITY[Mix + Ways].mId);
    }
}
