#pragma once

#include "base/Types.h"

/// A gain on its way to another. Its owner calls RampGain on every fourth tick, so that a fade of T ticks lasts about
/// T ticks. Kept in the unit's stored memory as it stands.
struct sGainXFade {
    static constexpr int TICKS_PER_STEP = 4;

    GAIN mCurrent = GAIN_OFF;
    GAIN mTarget = GAIN_OFF;
    /// Of one step.
    GAIN mDelta = 0;
    /// Ticks.
    UWORD mFadeTime = 0;

    /// True when a fade has begun; otherwise the gain is there at once.
    bool SetGain(GAIN Target, bool Fade);
    void CalculateFrameDelta();
    void RampGain();
    bool IsFading() const { return mCurrent != mTarget; }
};
