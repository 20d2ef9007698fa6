/*
 * Turns movements into steps of a value or places in a list. Small ranges collect movements in
 * mAccumulator until they make a step, while large ones get their step count from the movement
 * alone. The steps are applied to the raw value and clamped to the range.
 */
#include "DeltaLaw.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int LARGE_RANGE = 136;
constexpr int MOST_MOVEMENTS_PER_STEP = 10;

/// The part of a large range that a movement of 3 or more crosses at least.
double LeastFraction(int Movement)
{
    constexpr double FROM_THREE[] = {0.0001, 0.00033, 0.001, 0.0033, 0.01, 0.02, 0.04, 0.04, 0.06, 0.06};
    if (Movement <= 12)
        return FROM_THREE[Movement - 3];
    // Beyond 12 the part grows by 0.007 per count, and beyond 26 by 0.017: 20 gives 0.116 and 30
    // gives 0.226. It passes 1 from 76 on, so the caller has to cap it.
    return 0.06 + 0.007 * (Movement - 12) + 0.01 * std::max(Movement - 26, 0);
}

} // namespace

float cDeltaLaw::Move(const sControllerRange &Range, float Position, SWORD Delta)
{
    const int Span = Range.Span();
    // Also keeps a span of 0 out of the division in StepsForSmallRange().
    if (Span < 2)
        return Position;
    const int Steps = Span >= LARGE_RANGE ? StepsForLargeRange(Span, Delta) : StepsForSmallRange(Span, Delta);
    return Steps == 0 ? Position : ApplyRawModifierInt(Range, Position, Delta < 0 ? -Steps : Steps);
}

float cDeltaLaw::ApplyRawModifierInt(const sControllerRange &Range, float Position, int Steps)
{
    return Range.GetFloatForUWORD(
        Range.ClampValue(Range.DecodeLevelTypeValue(Range.GetUWORDForFloat(Position)) + Steps));
}

int cDeltaLaw::StepsForSmallRange(int Span, SWORD Delta)
{
    // A span of 20 needs 136 / 20 = 6 movements per step. Two deltas of 4 give no step with 4
    // kept, then one step with 2 kept.
    const int PerStep = std::min(LARGE_RANGE / Span, MOST_MOVEMENTS_PER_STEP);
    const int Sum = mAccumulator + Delta;
    mAccumulator = Sum % PerStep;
    return std::abs(Sum / PerStep);
}

int cDeltaLaw::StepsForLargeRange(int Span, SWORD Delta)
{
    const int Movement = std::abs(Delta);
    if (Movement <= 2)
        return std::max(Movement, 1);
    const double Fraction = std::clamp(double(Delta) / Span, std::min(LeastFraction(Movement), 1.0), 1.0);
    return std::max(int(Fraction * Span + 0.5), 1);
}

UBYTE cListPosition::Move(int Count, SWORD Delta)
{
    const int Last = std::clamp(Count - 1, 0, 255);
    // Short lists need more movements per item: with 11 items each movement adds 30 of 256 places,
    // so the ninth from the start reaches item 1.
    mPosition = std::clamp(mPosition + Delta * std::min(3 * Last, PER_ITEM), 0, Last * PER_ITEM);
    return UBYTE(mPosition / PER_ITEM);
}
