/*
 * Gives a child control its own net object and turns steps into value changes scaled to its range.
 */
#include "MultiCCDriverChild.h"

#include "ContinuousController.h"

#include <algorithm>

cMultiCCDriverChild::cMultiCCDriverChild(cMultiContinuousControllerDriverBase &Parent, UBYTE Index,
                                         const std::string &Name)
    : cContinuousControllerDriver("", {}), mParent(Parent), mIndex(Index)
{
    CreateAudioObject<cContinuousController>(Name, *this);
}

void cMultiCCDriverChild::Turn(SBYTE Steps)
{
    // About 3/256 of the span, rounded, within 1 to 256: a span of 1000 gives 12, a span of 10
    // gives 1.
    const int ValuesPerStep = std::clamp((Range().Span() * 3 + 128) / 256, 1, 256);
    mValue = Range().ClampValue(mValue + Steps * ValuesPerStep);
}
