#include "GainXFade.h"

namespace {

/// Fades from and to silence pass through here: -72 dB.
constexpr GAIN NEARLY_OFF = -18432;

int FadeEnd(GAIN Gain)
{
    return Gain == GAIN_OFF ? NEARLY_OFF : Gain;
}

} // namespace

bool sGainXFade::FadeTo(GAIN Target, UWORD Ticks)
{
    // What is on its way there already may get there sooner, but no later.
    mTicksLeft = Target == mTarget ? std::min(Ticks, mTicksLeft) : Ticks;
    mTarget = Target;
    if (mTicksLeft == 0)
        mCurrent = Target;
    return IsFading();
}

bool sGainXFade::Step()
{
    if (!IsFading())
        return false;
    if (mTicksLeft <= TICKS_PER_STEP) {
        mCurrent = mTarget;
        return true;
    }
    // Each step takes its share of what is left, so that nothing is lost by rounding.
    const int From = FadeEnd(mCurrent);
    mCurrent = GAIN(From + TICKS_PER_STEP * (FadeEnd(mTarget) - From) / mTicksLeft);
    mTicksLeft -= TICKS_PER_STEP;
    return true;
}

bool cGainInForce::Set(GAIN Sum, GAIN Settled, bool WasHeard)
{
    const int Falling = Sum - Settled;
    mHeldBack = WasHeard && mGain != GAIN_OFF ? std::min(mHeldBack, Falling) : Falling;
    const GAIN Before = std::exchange(mGain, GAIN(Sum - mHeldBack));
    return mGain != Before;
}
