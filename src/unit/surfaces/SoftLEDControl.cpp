/*
 * Drives LEDs by publishing a colour to a linked target, either fixed or worked out from a watched
 * value. A message on the watched parameter goes to WatchedValueChanged, which may call Show; Show
 * records the colour and sends it. The recorded colour also answers new links, and the meter LED
 * reads it back to learn whether it is lit.
 */
#include "SoftLEDControl.h"

#include "model/mixer/MeteringRepeaterBase.h"

namespace {

enum eParameter : UWORD { COLOUR = PARAMETER_BASE, WATCHED };

/// The types of meters before it are those of inputs.
constexpr UBYTE FIRST_ZONE_METER = 9;

} // namespace

cSoftLEDControl::cSoftLEDControl(const sIdentity &Identity, UBYTE Colour)
    : cNetObject(Identity.mName, 2), mColour(Colour)
{
    QueueLink({GetName(), COLOUR}, Identity.mTarget, {.mSync = true});
}

void cSoftLEDControl::Watch(const sLinkEnd &Value, sLinkManner Manner)
{
    QueueLink(Value, {GetName(), WATCHED}, Manner);
}

void cSoftLEDControl::Show(UBYTE Colour)
{
    mColour = Colour;
    InformEverybody(COLOUR, mColour);
}

void cSoftLEDControl::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == WATCHED)
        WatchedValueChanged(Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cSoftLEDControl::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == COLOUR)
        SendValues(ConnectionId, Handle, DestinationMethod, mColour);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

cWatchingSoftLED::cWatchingSoftLED(const sIdentity &Identity, const sLinkEnd &Value, tRule Rule)
    : cSoftLEDControl(Identity), mRule(std::move(Rule))
{
    Watch(Value, {.mSync = true});
}

void cWatchingSoftLED::WatchedValueChanged(const cZuNetMessage &Value)
{
    if (const auto Colour = mRule(Value))
        Show(*Colour);
}

cLevelSensingSoftLED::cLevelSensingSoftLED(const sIdentity &Identity, const sLevelSensingData &Sensing,
                                           const cMixerConfigurationBase &Configuration)
    : cSoftLEDControl(Identity), mSensing(Sensing), mHasMeter(HasMeter(Configuration))
{
    if (!mHasMeter)
        return;
    if (const UWORD Meter = GetMeteringParameter(eMeterType(Sensing.mMeteringPoint), Sensing.mChannel))
        Watch({nMetering::OBJECT.mName, Meter}, {});
}

bool cLevelSensingSoftLED::HasMeter(const cMixerConfigurationBase &Configuration) const
{
    // Channels count from zero: with 8 inputs, channel 7 has a meter and channel 8 has none.
    if (mSensing.mMeteringPoint < FIRST_ZONE_METER)
        return mSensing.mChannel < Configuration.GetNumberOfInputs();
    if (mSensing.mMeteringPoint <= eMeterZonePostLimiter)
        return mSensing.mChannel < Configuration.GetNumberOfZones();
    return mSensing.mChannel < nMetering::SIGNAL_GENERATOR.mCount;
}

bool cLevelSensingSoftLED::Outlives(const cMixerConfigurationBase &Configuration) const
{
    // A control stays only while having a meter has not changed, which preserves its hold count.
    // Input channel 5 stays when 8 inputs become 6, but not when they become 4.
    return HasMeter(Configuration) == mHasMeter;
}

void cLevelSensingSoftLED::WatchedValueChanged(const cZuNetMessage &Meter)
{
    GAIN Level = GAIN_OFF;
    if (!Meter.GetValues(Level))
        return;
    const bool IsLit = GetLEDState() != LED_OFF;
    if (Level >= mSensing.mOnThreshold) {
        mDropped = false;
        mHoldLeft = mSensing.mHoldTime;
        if (!IsLit)
            Show(LED_RED);
        return;
    }
    // Once the level has dropped, only reaching the on threshold clears that; a level between the
    // two thresholds still uses up the hold.
    mDropped |= Level < mSensing.mOffThreshold;
    // The hold counts meter messages: with mHoldTime 3, the message that drops finds 3, the next
    // ones 2 and 1, and the fourth finds 0 and puts the LED out.
    if (IsLit && mDropped && mHoldLeft-- == 0)
        Show(LED_OFF);
}
