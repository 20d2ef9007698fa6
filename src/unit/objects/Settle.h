#pragma once

#include "zunet/objects/NetObject.h"

/// Keeps a change from clicking: the signal is muted on the next tick, and what changed is written on the fourth. A
/// further change begins anew. Between changes its owner gets no ticks.
class cSettle {
public:
    enum eStep { eNothing, eMute, eApply };

    explicit cSettle(cNetObject &Owner) : mOwner(Owner) { }

    void Start() { Start(TICKS); }
    /// Writes on the second tick, without muting.
    void StartUnmuted() { Start(2); }

    /// What is to be done on this tick.
    eStep Tick()
    {
        if (mTicksLeft == 0) {
            mOwner.PauseTicks();
            return eNothing;
        }
        const int TicksLeft = mTicksLeft--;
        return TicksLeft == TICKS ? eMute : TicksLeft == 1 ? eApply : eNothing;
    }

private:
    static constexpr int TICKS = 4;

    void Start(int Ticks)
    {
        mTicksLeft = Ticks;
        mOwner.ResumeTicks();
    }

    cNetObject &mOwner;
    int mTicksLeft = 0;
};

/// -64 dB: silent, but without the edge of an open circuit.
inline constexpr short SETTLE_GAIN = -16384;
