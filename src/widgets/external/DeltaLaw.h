#pragma once

#include "zunet/controls/ControllerRange.h"

/// How far a movement of an encoder or a pointer takes a value: a small range needs several movements for one step, a
/// large one is crossed the faster the larger the movement is.
class cDeltaLaw {
public:
    /// The new position, 0 to 1.
    float Move(const sControllerRange &Range, float Position, SWORD Delta);

    /// The position that many raw steps further. "Off" counts as the minimum.
    static float ApplyRawModifierInt(const sControllerRange &Range, float Position, int Steps);

private:
    int StepsForSmallRange(int Span, SWORD Delta);
    static int StepsForLargeRange(int Span, SWORD Delta);

    int mAccumulator = 0;
};

/// The same for a list: a place between its items.
class cListPosition {
public:
    /// No index, -1, lies behind the last item.
    void SetIndex(int Index) { mPosition = UBYTE(Index) * PER_ITEM; }
    /// The new index; 0 for an empty list.
    UBYTE Move(int Count, SWORD Delta);

private:
    static constexpr int PER_ITEM = 256;
    int mPosition = 0;
};
