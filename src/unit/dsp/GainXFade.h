#pragma once

#include "base/Types.h"

#include <algorithm>

/// A gain that gets to where it was set by and by. Its setting is the target: that is what is told, stored and
/// recalled. Its owner calls Step on every fourth tick, so that a fade of T ticks lasts about T ticks. Kept in the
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
    /// Settled leaves out what the gain has still to glide down.
    GAIN Get(bool Settled) const { return Settled ? std::min(mCurrent, mTarget) : mCurrent; }
    /// False when the gain is there already.
    bool Step();
    bool IsFading() const { return mCurrent != mTarget; }

    bool operator==(const sGainXFade &) const = default;
};

/// What is heard behind several faders, each on its way for itself. Only what was heard before glides down with them:
/// all else opens as if those that fall were there, and would be too loud otherwise.
class cGainInForce {
public:
    GAIN Get() const { return mGain; }
    /// Both are sums of the faders. True when the gain changes.
    bool Set(GAIN Sum, GAIN Settled, bool WasHeard);

private:
    GAIN mGain = GAIN_OFF;
    /// How far the gain lies below the sum.
    int mHeldBack = 0;
};
