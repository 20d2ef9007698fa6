/*
 * Connects the functions of keys with the mixer parameters they work. A setting's function is
 * looked up in MIX_FUNCTIONS, which yields a target kind and an action; the setting's data add the
 * channel numbers. From such a target come its level and mute parameters, the object that owns
 * them, and the channels at its ends, which tell whether it exists in a given configuration.
 */
#include "MixTarget.h"

#include "model/protocol/MixMixer.h"

namespace {

using enum cSoftControlSetting::eSoftControlFunction;

/// By sMixTarget::eKind and sMixFunction::eAction.
constexpr cSoftControlSetting::eSoftControlFunction MIX_FUNCTIONS[][4] = {
    {eInputMute, eInputLevelUp, eInputLevelDown, eInputLevel},
    {eZoneMute, eZoneLevelUp, eZoneLevelDown, eZoneLevel},
    {eGroupMute, eGroupLevelUp, eGroupLevelDown, eGroupLevel},
    {eInputCrosspointMute, eInputCrosspointLevelUp, eInputCrosspointLevelDown, eInputCrosspointLevel},
    {eZoneCrosspointMute, eZoneCrosspointLevelUp, eZoneCrosspointLevelDown, eZoneCrosspointLevel},
};

// The channel numbers index the parameter tables directly, so they have to be in range for the
// target's kind. Zone crosspoints take the default branch, which gives every path a result.
std::pair<sGainParameter, sFlagParameter> LevelAndMute(const sMixTarget &Target)
{
    const int A = Target.mChannelA, B = Target.mChannelB;
    switch (Target.mKind) {
    case sMixTarget::INPUT:
        return {nMixer::INPUT_LEVEL[A], nMixer::INPUT_MUTE[A]};
    case sMixTarget::ZONE:
        return {nMixer::ZONE_LEVEL[A], nMixer::ZONE_MUTE[A]};
    case sMixTarget::GROUP:
        return {nMixer::GROUP_LEVEL[A], nMixer::GROUP_MUTE[A]};
    case sMixTarget::INPUT_CROSSPOINT:
        return {nMixer::SENDS.mLevel[A][B], nMixer::SENDS.mMute[A][B]};
    default:
        return {nMixMixer::SENDS.mLevel[A][B], nMixMixer::SENDS.mMute[A][B]};
    }
}

} // namespace

bool sMixChannel::Exists(const cMixerConfigurationBase &Configuration) const
{
    if (mKind == INPUT)
        return mNumber < Configuration.GetNumberOfInputs() && !Configuration.IsInputStereoRight(mNumber);
    if (mKind == ZONE)
        return mNumber < Configuration.GetNumberOfZones() && !Configuration.IsZoneStereoRight(mNumber);
    return mNumber < nMixer::GROUPS;
}

const sNamesAndColours &sMixChannel::Names() const
{
    return mKind == INPUT ? nNames::OF_INPUTS : mKind == ZONE ? nNames::OF_ZONES : nNames::OF_GROUPS;
}

std::vector<sMeterParameter> sMixChannel::Meters(const cMixerConfigurationBase &Configuration) const
{
    if (mKind == GROUP)
        return {};
    const nMetering::tMeters &Point = mKind == INPUT ? nMetering::INPUT_POST_FADER : nMetering::MIX_POST_LIMITER;
    // The left half answers for the pair: a stereo input 4 gives meters 4 and 5, a mono one just
    // meter 4.
    if (mKind == INPUT ? Configuration.IsInputStereoLeft(mNumber) : Configuration.IsZoneStereoLeft(mNumber))
        return {Point[mNumber], Point[mNumber + 1]};
    return {Point[mNumber]};
}

std::optional<sMixTarget> sMixTarget::Of(const cSoftControlSetting &Setting)
{
    const auto Function = sMixFunction::Of(Setting.mFunction);
    if (!Function)
        return {};
    // Mutes keep their channels in mMute, the three level actions in mLevel. B is copied for every
    // kind, but Channels uses it for crosspoints alone.
    if (Function->mAction == sMixFunction::MUTE)
        return sMixTarget{Function->mTarget, Setting.mMute.mChannelA, Setting.mMute.mChannelB};
    return sMixTarget{Function->mTarget, Setting.mLevel.mChannelA, Setting.mLevel.mChannelB};
}

std::vector<sMixChannel> sMixTarget::Channels() const
{
    // The cast relies on INPUT, ZONE and GROUP having the same values in both enums.
    if (!IsCrosspoint())
        return {{sMixChannel::eKind(mKind), mChannelA}};
    return {{mKind == INPUT_CROSSPOINT ? sMixChannel::INPUT : sMixChannel::ZONE, mChannelA},
            {sMixChannel::ZONE, mChannelB}};
}

bool sMixTarget::Exists(const cMixerConfigurationBase &Configuration) const
{
    // A crosspoint needs both ends, so one that leads to the right half of a stereo zone does not
    // exist.
    return std::ranges::all_of(Channels(), [&](const sMixChannel &Channel) { return Channel.Exists(Configuration); });
}

const char *sMixTarget::Object() const
{
    return mKind == ZONE_CROSSPOINT ? nMixMixer::OBJECT.mName : nMixer::OBJECT.mName;
}

sGainParameter sMixTarget::Level() const
{
    return LevelAndMute(*this).first;
}

sFlagParameter sMixTarget::Mute() const
{
    return LevelAndMute(*this).second;
}

std::optional<sMixFunction> sMixFunction::Of(cSoftControlSetting::eSoftControlFunction Function)
{
    for (const auto &OfTarget : MIX_FUNCTIONS) {
        // The row gives the kind and the column the action, so the table has to keep the order of
        // both enums. eGroupLevelDown is in row 2, column 2: GROUP and LEVEL_DOWN. OfTarget must
        // stay a reference, as its address gives the row.
        if (const auto *Found = std::ranges::find(OfTarget, Function); Found != std::end(OfTarget))
            return sMixFunction{sMixTarget::eKind(&OfTarget - MIX_FUNCTIONS), eAction(Found - OfTarget)};
    }
    return {};
}
