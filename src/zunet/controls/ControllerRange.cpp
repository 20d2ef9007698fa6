/*
 * Converts between a control's values and positions from 0 to 1, limiting both.
 */
#include "ControllerRange.h"

#include <algorithm>
#include <cmath>

UWORD sControllerRange::ClampValue(int Value) const
{
    return UWORD(std::max<int>(mMinimum, std::min<int>(Value, mMaximum)));
}

float sControllerRange::GetFloatForUWORD(UWORD Value) const
{
    return Span() == 0 ? 0.0F : float(ClampValue(Value) - mMinimum) / float(Span());
}

UWORD sControllerRange::GetUWORDForFloat(float Position) const
{
    // Also for what is no number.
    if (!(Position > 0.0F))
        return EncodeLevelTypeValue(mMinimum);
    // Rounded to the nearest value: position 0.256 in a range of 100 to 200 gives 126.
    return UWORD(mMinimum + std::lround(float(Span()) * std::min(Position, 1.0F)));
}
