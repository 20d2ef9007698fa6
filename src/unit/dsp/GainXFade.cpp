#include "GainXFade.h"

#include "base/Trace.h"

#include <algorithm>
#include <limits>

namespace {

/// Fades from and to silence pass through here: -72 dB.
constexpr GAIN NEARLY_OFF = -18432;

int FadeEnd(GAIN Gain)
{
    return Gain == GAIN_OFF ? NEARLY_OFF : Gain;
}

} // namespace

bool sGainXFade::SetGain(GAIN Target, bool Fade)
{
    mTarget = Target;
    if (!Fade || mFadeTime == 0) {
        mCurrent = Target;
        return false;
    }
    CalculateFrameDelta();
    return true;
}

void sGainXFade::CalculateFrameDelta()
{
    if (mFadeTime == 0) {
        ERR_TRACE("No Crossfade time set");
        return;
    }
    const int Distance = FadeEnd(mTarget) - FadeEnd(mCurrent);
    int Delta = TICKS_PER_STEP * Distance / mFadeTime;
    if (Delta == 0)
        Delta = Distance < 0 ? -1 : 1;
    mDelta = GAIN(std::clamp<int>(Delta, std::numeric_limits<GAIN>::min(), std::numeric_limits<GAIN>::max()));
}

void sGainXFade::RampGain()
{
    const int Next = FadeEnd(mCurrent) + mDelta;
    const int End = FadeEnd(mTarget);
    const bool Arrived = mDelta < 0 ? Next <= End : Next >= End;
    if (mTarget == GAIN_OFF)
        mCurrent = Next < NEARLY_OFF || mDelta > 0 ? GAIN_OFF : GAIN(Next);
    else
        mCurrent = Arrived ? mTarget : GAIN(Next);
}
