#include "RecallUndo.h"

#include "SceneObjects.h"

#include <algorithm>
#include <functional>

/// Two seconds: nobody changes anything in between.
constexpr int TICKS_FOR_SECOND_PRESS = 100;

void cRecallUndo::Begin(const cSceneData &States, UWORD Scene, UWORD PreviousScene)
{
    mStates = States;
    mScene = Scene;
    mPreviousScene = PreviousScene;
    std::ranges::fill(mFilters.Entries(), false);
    mZones = 0;
}

bool cRecallUndo::Covers(const tSteps &Steps) const
{
    const bool IsRepeated = Steps.front().mScene == mScene && mTicksForSecondPress > 0;
    return Exists() && (IsRepeated || Steps.back().mNumber == mRecall);
}

void cRecallUndo::Add(const tSteps &Steps, const cUnitScene &Scene)
{
    mRecall = Steps.back().mNumber;
    if (Steps.front().mScene == mScene)
        mTicksForSecondPress = TICKS_FOR_SECOND_PRESS;
    std::ranges::transform(mFilters.Entries(), Scene.mRecallFilters.Entries(), mFilters.Entries().begin(),
                           std::logical_or());
    mZones = std::max(mZones, WaysOf(Scene.mData).size());
}
