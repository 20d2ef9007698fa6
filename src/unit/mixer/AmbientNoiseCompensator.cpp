/*
 * Steers the level of one zone by two meters whose levels arrive as messages. Each programme level
 * sets the pace: while it is low a countdown runs, and after that every further low level moves
 * the gain one step towards what the last ambient level asks for. Settings are kept by the base
 * class and take effect through Apply(), which renews the links to the meters or pulls the level
 * within its limits. UpdateLinks() decides whether it is active, and levels that come while it is
 * not are discarded. The gain itself stays in the mixer and is read from there.
 */
#include "AmbientNoiseCompensator.h"

#include "model/mixer/MeteringRepeaterBase.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/Metering.h"
#include "unit/dsp/CoeffLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

using namespace nAmbientCompensator;

namespace {

// FollowLeft() links every parameter in this table, so a setting that is added here also passes
// from left to right in a stereo pair. The two limits are kept as words, and WithinLimits() turns
// them back into gains.
constexpr auto SETTINGS = SettingsOf({
    {cAmbientNoiseCompensator::ePointType, Setting(POINT_TYPE)},
    {cAmbientNoiseCompensator::ePointIndex, Setting(POINT_INDEX)},
    {cAmbientNoiseCompensator::eReference, Setting(GAIN_DIFFERENTIAL)},
    {cAmbientNoiseCompensator::eThreshold, Setting(GAP_THRESHOLD)},
    {cAmbientNoiseCompensator::eGapTime, Setting(GAP_TIME)},
    {cAmbientNoiseCompensator::eMinimum, Setting(MINIMUM_GAIN.AsWord())},
    {cAmbientNoiseCompensator::eMaximum, Setting(MAXIMUM_GAIN.AsWord())},
    {cAmbientNoiseCompensator::eStep, Setting(RATE)},
    {cAmbientNoiseCompensator::eEnable, Setting(ENABLE)},
});

constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 41411,
                                  .mSentinelEnd = 45989,
                                  .mVersionTrace = "Mismatched version numbers"};

/// Pages count levels from the nominal level, meters from full scale.
constexpr int HEADROOM = GainOf(18);
// The page gives a rate for one second, but the gain moves once for each programme level. A rate
// of 200 becomes a step of 200 / 50 = 4.
constexpr int METERS_A_SECOND = 50;
constexpr int LONGEST_GAP_TIME = 0xFF;
/// Types beyond it are not checked.
constexpr int LAST_KNOWN_METER_TYPE = 20;

} // namespace

cAmbientNoiseCompensator::cAmbientNoiseCompensator(UBYTE Zone, cNonVolatileStorageManager &Storage,
                                                   const cMixerConfigurationBase &Configuration, cMixer &Mixer,
                                                   sUnitFollowers &Followers)
    : cUnitSettings(OF_ZONE.Name(Zone), TABLE, Storage, OF_ZONE.mParameters - std::size(SETTINGS)),
      cUnitFollower(Followers), mZone(Zone), mConfiguration(Configuration), mMixer(Mixer)
{
    SetRecallFlag(Followers.mRecall.mFilter.mANC[Zone]);
    Start();
    // mFollowsLeft starts as false, so this makes links only if the zone is already the right half
    // of a pair.
    FollowLeft();
}

cAmbientNoiseCompensator::~cAmbientNoiseCompensator()
{
    Unregister();
}

SLONG cAmbientNoiseCompensator::FromParameter(int Setting, SLONG Value) const
{
    switch (Setting) {
    case eReference:
        // The sign turns, too. Counted in the units of GainOf(), a reference of 10 is held as -18
        // - 10 = -28, and the same formula turns -28 back into 10, which is why ToParameter()
        // calls this method.
        return std::max<SLONG>(-HEADROOM - Value, GAIN_OFF);
    case eThreshold:
        return AddGains(GAIN(Value), -HEADROOM);
    case eGapTime:
        return std::min<SLONG>(Value, LONGEST_GAP_TIME);
    case eStep:
        // Rates that are too small for a whole step still move the gain, by 1. Division drops the
        // remainder: 199 gives 3.
        return std::abs(Value) < METERS_A_SECOND ? 1 : Value / METERS_A_SECOND;
    default:
        return Value;
    }
}

SLONG cAmbientNoiseCompensator::ToParameter(int Setting, SLONG Value) const
{
    switch (Setting) {
    case eReference:
        return FromParameter(Setting, Value);
    case eThreshold:
        return AddGains(GAIN(Value), HEADROOM);
    case eStep:
        // What the division has dropped does not come back: 199 was held as 3 and is told as 150.
        // The product is clamped because it may exceed what a gain can hold.
        return std::clamp<SLONG>(GAIN(Value) * METERS_A_SECOND, GAIN_OFF, -GAIN_OFF);
    default:
        return Value;
    }
}

std::optional<SLONG> cAmbientNoiseCompensator::Accept(int Setting, SLONG Value) const
{
    // Only the low eight bits of a gap time are kept: 300 becomes 44. No value is refused.
    return Setting == eGapTime ? Value & LONGEST_GAP_TIME : Value;
}

void cAmbientNoiseCompensator::Apply(int Setting)
{
    // The other settings need no action here, since NewProgrammeLevel() reads them each time. A
    // new gap time counts from the next start of the countdown.
    if (Setting == ePointType || Setting == ePointIndex || Setting == eEnable)
        UpdateLinks();
    else if (Setting == eMinimum || Setting == eMaximum)
        KeepWithinLimits();
}

void cAmbientNoiseCompensator::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cUnitSettings::SetStatus(Status, Recall);
    // Has to come after the base class has taken the record, which may name a channel that this
    // configuration lacks.
    ValidatePoint();
}

void cAmbientNoiseCompensator::NewMixerConfiguration(const cMixerConfigurationBase &)
{
    FollowLeft();
    // While it is off, a point whose channel has gone is kept, and may be valid again in a later
    // configuration.
    if (Value(eEnable))
        ValidatePoint();
    // Needed even if the point is valid: the zone itself may have gone, come back or become the
    // right half of a pair.
    UpdateLinks();
}

bool cAmbientNoiseCompensator::IsPointValid() const
{
    switch (Value(ePointType)) {
    case eMeterInputPostTrim:
    case eMeterInputPostPEQ:
    case eMeterInputPostDelay:
        return Value(ePointIndex) < mConfiguration.GetNumberOfInputs();
    case eMeterZonePostPEQ:
    case eMeterZonePostFader:
    case eMeterZonePostLimiter:
        return Value(ePointIndex) < mConfiguration.GetNumberOfZones();
    default:
        return Value(ePointType) > LAST_KNOWN_METER_TYPE;
    }
}

void cAmbientNoiseCompensator::ValidatePoint()
{
    if (IsPointValid())
        return;
    // The enable goes first, so the point changes only after it.
    for (const eSetting Setting : {eEnable, ePointType, ePointIndex})
        SetAndInform(Setting, DefaultOf(Setting));
}

void cAmbientNoiseCompensator::UpdateLinks()
{
    // The number of zones is compared first, so the stereo question is asked only about a zone
    // that exists.
    const bool Active =
        Value(eEnable) && mZone < mConfiguration.GetNumberOfZones() && !mConfiguration.IsZoneStereoRight(mZone);
    // 0 while inactive, so switching off removes the ambient link in the same way as a change of
    // point does.
    const UWORD AmbientMeter =
        Active ? GetMeteringParameter(eMeterType(Value(ePointType)), UBYTE(Value(ePointIndex))) : 0;
    if (AmbientMeter != mAmbientMeter) {
        LinkMeter(std::exchange(mAmbientMeter, AmbientMeter), AMBIENT_METER.mId, true);
        LinkMeter(AmbientMeter, AMBIENT_METER.mId, false);
        // The level of the former point must not steer the gain until the new meter has sent one.
        mAmbientLevel = GAIN_OFF;
    }
    // A mere change of point ends here. What follows is for switching on or off.
    if (std::exchange(mActive, Active) == Active)
        return;
    // In a recall the mixer's turn comes after this.
    mFollowers.mRecall.mKeptLevels.reset(mZone);
    // mActive is already the new state, so this corrects the level when switching on and leaves
    // the fader alone when switching off.
    KeepWithinLimits();
    LinkMeter(GetMeteringParameter(eMeterZonePostLimiter, mZone), PROGRAMME_METER.mId, !Active);
    // The programme has to be low for a whole gap time before the first step.
    mGapCountdown = Value(eGapTime);
    SetSampling(false);
}

void cAmbientNoiseCompensator::FollowLeft()
{
    const bool Follows = mConfiguration.IsZoneStereoRight(mZone);
    // Only a change makes or removes links, so repeated configurations do not add them twice.
    if (std::exchange(mFollowsLeft, Follows) == Follows)
        return;
    for (const sUnitSetting &Setting : SETTINGS)
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Setting.mParameter,
                                              .mDestParam = Setting.mParameter,
                                              .mSourcePath = OF_ZONE.Name(mZone - 1),
                                              .mDestinationPath = GetName(),
                                              .mSync = true,
                                              .mRemove = !Follows});
}

void cAmbientNoiseCompensator::LinkMeter(UWORD Meter, UWORD Parameter, bool Remove)
{
    if (Meter == 0)
        return;
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Meter,
                                          .mDestParam = Parameter,
                                          .mSourcePath = nMetering::OBJECT.mName,
                                          .mDestinationPath = GetName(),
                                          .mRemove = Remove});
    // Whoever shows this meter sees it drop, both for a new link and for a removed one, until a
    // level comes in.
    InformEverybody(Parameter, GAIN_OFF, GAIN_OFF);
}

void cAmbientNoiseCompensator::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != PROGRAMME_METER.mId && Message.mMethod != AMBIENT_METER.mId) {
        cUnitSettings::EntrypointMessage(Message);
        return;
    }
    GAIN Level = GAIN_OFF;
    // A message without a level changes nothing and is not passed on.
    if (!Message.GetValues(Level))
        return;
    // Levels still come until the links are gone.
    if (!mActive)
        Message.SetValues(GAIN_OFF, GAIN_OFF);
    else if (Message.mMethod == AMBIENT_METER.mId)
        mAmbientLevel = Level;
    else
        NewProgrammeLevel(Level);
    InformOtherObjects(Message);
}

void cAmbientNoiseCompensator::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                               UWORD SourceMethod)
{
    if (SourceMethod == PRESENT_GAIN.mId) {
        // While inactive it has no gain to tell, as the fader is then not its own.
        if (mActive)
            SendValues(ConnectionId, Handle, DestinationMethod, GainToUWORD(PresentGain()));
    } else if (SourceMethod == SAMPLING.mId) {
        SendValues(ConnectionId, Handle, DestinationMethod, mSampling);
    } else if (SourceMethod != PROGRAMME_METER.mId && SourceMethod != AMBIENT_METER.mId) {
        // Whoever asks for one of the two meters gets nothing here, and hears the next level that
        // comes in.
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cAmbientNoiseCompensator::NewProgrammeLevel(GAIN Level)
{
    if (Level > Value(eThreshold)) {
        SetSampling(false);
        mGapCountdown = Value(eGapTime);
        return;
    }
    // With a gap time of 3, three low levels only count down and the fourth makes the first step.
    // One loud level in between starts it all again.
    if (mGapCountdown > 0) {
        --mGapCountdown;
        return;
    }
    SetSampling(true);
    const int Target = WithinLimits(mAmbientLevel - GAIN(Value(eReference)));
    // Someone may have moved the fader out of the limits. Starting from the nearest limit brings
    // it back at once, not step by step.
    const int From = WithinLimits(PresentGain());
    // At least 1: with 0 the gain would stand still, and with a negative step the bounds of the
    // clamp below would cross, which std::clamp does not allow.
    const int Step = std::max<int>(GAIN(Value(eStep)), 1);
    // From -30 towards a target of -20 with a step of 4, the gain becomes -26, then -22, then -20.
    SetGain(GAIN(std::clamp(Target, From - Step, From + Step)));
}

void cAmbientNoiseCompensator::SetSampling(bool Sampling)
{
    if (std::exchange(mSampling, Sampling) != Sampling)
        InformEverybody(SAMPLING.mId, Sampling);
}

/// Of limits that cross, the maximum holds.
GAIN cAmbientNoiseCompensator::WithinLimits(int Gain) const
{
    // The maximum is applied last. With a minimum of -10 and a maximum of -20, every gain becomes
    // -20.
    return GAIN(
        std::min<int>(std::max<int>(Gain, UWORDToGain(UWORD(Value(eMinimum)))), UWORDToGain(UWORD(Value(eMaximum)))));
}

void cAmbientNoiseCompensator::KeepWithinLimits()
{
    // A fade to a level within them goes on.
    const GAIN Level = mMixer.GetLevel(cMixer::eZone, mZone);
    // Judged by the level that a fade is heading for, not by the gain it has reached so far.
    if (mActive && WithinLimits(Level) != Level)
        SetGain(WithinLimits(Level));
}

GAIN cAmbientNoiseCompensator::PresentGain() const
{
    return mMixer.GetGain(cMixer::eZone, mZone);
}

void cAmbientNoiseCompensator::SetGain(GAIN Gain)
{
    // Both must match. If a fade is just passing this gain, the level still has to be set, or the
    // fade would go on.
    if (Gain == PresentGain() && Gain == mMixer.GetLevel(cMixer::eZone, mZone))
        return;
    mMixer.SetLevel(cMixer::eZone, mZone, Gain);
    InformEverybody(PRESENT_GAIN.mId, GainToUWORD(Gain));
}
