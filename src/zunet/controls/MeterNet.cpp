/*
 * Turns level messages into what a meter shows. Apply() changes the ballistics, which live in the
 * driver, or the display and peak, which live here, and tells whether the message could be read;
 * only then is it passed on. MoveTowards() takes one step per level message, so the meter's speed
 * depends on how often levels arrive.
 */
#include "MeterNet.h"

#include <algorithm>

void cMeterNet::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod < M_METER_VALUE || Message.mMethod > M_METER_FLAG)
        cNetObject::EntrypointMessage(Message);
    else if (Apply(Message))
        InformOtherObjects(Message);
}

bool cMeterNet::Apply(const cZuNetMessage &Message)
{
    sMeterBallistics &Ballistics = mDriver.Ballistics();
    switch (Message.mMethod) {
    case M_METER_VALUE: {
        SWORD Level = 0;
        UBYTE Snap = 0;
        if (!Message.GetValues(Level, Snap))
            return false;
        // The first level has no earlier display to move from, so it is shown like a snap.
        if (Snap || mSnap)
            mDisplay = mPeak = Level;
        else
            MoveTowards(Level);
        mSnap = false;
        mDriver.NewMeterValueLog(mDisplay, mPeak);
        return true;
    }
    case M_METER_VALUE_NO_BALLISTICS:
        if (!Message.GetValues(mDisplay, mPeak))
            return false;
        mDriver.NewMeterValueLog(mDisplay, mPeak);
        return true;
    case M_METER_ATTACK_STEP:
    case M_METER_DECAY_STEP: {
        UWORD Word = 0;
        if (!Message.GetValues(Word))
            return false;
        (Message.mMethod == M_METER_ATTACK_STEP ? Ballistics.mAttackStep : Ballistics.mDecayStep) = UWORDToGain(Word);
        return true;
    }
    case M_METER_PEAK_HOLD_TIME:
        return Message.GetValues(Ballistics.mPeakHoldTime);
    case M_METER_PEAK_HOLD_ENABLED:
        return Message.GetValues(Ballistics.mPeakHold);
    // Only M_METER_FLAG gets here, since EntrypointMessage() keeps other methods out.
    default: {
        bool Flag = false;
        if (!Message.GetValues(Flag))
            return false;
        mDriver.WriteMeterFlag(Flag);
        return true;
    }
    }
}

void cMeterNet::MoveTowards(SWORD Level)
{
    const sMeterBallistics &Ballistics = mDriver.Ballistics();
    const bool Rises = mDisplay < Level;
    const SWORD Step = Rises ? Ballistics.mAttackStep : Ballistics.mDecayStep;
    // Other steps are added, so a decay step has to be negative, and they stop at the level: from
    // -1000 towards -900, a step of 256 would give -744 and ends at -900.
    if (Step == (Rises ? sMeterBallistics::INSTANT_ATTACK : sMeterBallistics::INSTANT_DECAY))
        mDisplay = Level;
    else
        mDisplay = SWORD(std::clamp<int>(mDisplay + Step, std::min(mDisplay, Level), std::max(mDisplay, Level)));

    // A held peak gives way to a higher level at once, or when its counter runs out. With a hold
    // time of 3, two lower levels leave it and the third replaces it. A time of 0 starts no
    // countdown.
    if (!Ballistics.mPeakHold) {
        mPeak = mDisplay;
    } else if (mPeak < Level || (mPeakHoldCounter > 0 && --mPeakHoldCounter == 0)) {
        mPeak = Level;
        mPeakHoldCounter = Ballistics.mPeakHoldTime;
    }
}
