#pragma once

#include "base/Types.h"

/// The values that a continuous control may have. A level-type control is off at its bottom: it then reports 0 instead
/// of its minimum. Small and aligned, so that it can be shared between threads as one atomic.
struct alignas(8) sControllerRange {
    UWORD mMinimum = 0;
    UWORD mMaximum = 0xFFFF;
    bool mLevelType = false;

    bool operator==(const sControllerRange &) const = default;

    /// 0 when the range is empty.
    int Span() const { return mMaximum > mMinimum ? mMaximum - mMinimum : 0; }
    UWORD ClampValue(int Value) const;
    UWORD EncodeLevelTypeValue(UWORD Value) const { return mLevelType && Value == mMinimum ? 0 : Value; }
    UWORD DecodeLevelTypeValue(UWORD Value) const { return mLevelType && Value == 0 ? mMinimum : Value; }
    /// Between a value and its position, 0 to 1.
    float GetFloatForUWORD(UWORD Value) const;
    UWORD GetUWORDForFloat(float Position) const;
};
