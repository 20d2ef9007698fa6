#pragma once

/// Keeps a change from clicking: the signal is muted on the next tick, and what changed is written on the fourth. A
/// further change begins anew.
class cSettle {
public:
    enum eStep { eNothing, eMute, eApply };

    void Start() { mTicksLeft = TICKS; }
    /// Writes on the second tick, without muting.
    void StartUnmuted() { mTicksLeft = 2; }

    /// What is to be done on this tick.
    eStep Tick()
    {
        if (mTicksLeft == 0)
            return eNothing;
        const int TicksLeft = mTicksLeft--;
        return TicksLeft == TICKS ? eMute : TicksLeft == 1 ? eApply : eNothing;
    }

private:
    static constexpr int TICKS = 4;

    int mTicksLeft = 0;
};

/// -64 dB: silent, but without the edge of an open circuit.
inline constexpr short SETTLE_GAIN = -16384;
