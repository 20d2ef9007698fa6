#pragma once

#include "base/Types.h"

#include <algorithm>

/// A gain that gets to where it was set by and by. Its setting is the target: that is what is told, stored and
/// recalled. Its owner calls RampGain on every fourth tick, so that a fade of T ticks lasts about T ticks. Kept in the
/// unit's stored memory as it stands.
struct sGainXFade {
    static constexpr int TICKS_PER_STEP = 4;

    /// The gain in force.
    GAIN mCurrent = GAIN_OFF;
    GAIN mTarget = GAIN_OFF;
    UWORD mTicksLeft = 0;
    /// Ticks that a recall takes.
    UWORD mFadeTime = 0;

    /// True when the gain is on its way; otherwise it is there at once.
    bool SetGain(GAIN Target, bool Fade) { return FadeTo(Target, Fade ? mFadeTime : UWORD(0)); }
    bool FadeTo(GAIN Target, UWORD Ticks);
    /// For a gain of which nothing is heard yet: gliding down from where it was, it would be too loud once it is.
    void DropTo(GAIN Target) { mCurrent = std::min(mCurrent, Target); }
    void RampGain();
    bool IsFading() const { return mCurrent != mTarget; }

    bool operator==(const sGainXFade &) const = default;
};
