/*
 * Keeps what one undo needs: Begin stores the states before a recall, Add gathers what a recalled
 * scene may change, and Settle folds a repeat that changed nothing into the undo before it.
 */
#include "RecallUndo.h"

#include "SceneObjects.h"

#include <algorithm>
#include <functional>

namespace {

constexpr int TICKS_PER_MINUTE = 3000;

} // namespace

void cRecallUndo::Begin(const cSceneData &States, UWORD Scene, UWORD PreviousScene)
{
    mEarlier = Scene == mLast.mScene && mTicksOfRepeats > 0 ? mLast : sUndo();
    mTicksOfRepeats = TICKS_PER_MINUTE;
    mLast = {.mStates = States, .mScene = Scene, .mPreviousScene = PreviousScene};
    std::ranges::fill(mLast.mFilters.Entries(), false);
}

void cRecallUndo::Add(const tSteps &Steps, const cUnitScene &Scene)
{
    mLast.mRecall = Steps.back().mNumber;
    std::ranges::transform(mLast.mFilters.Entries(), Scene.mRecallFilters.Entries(), mLast.mFilters.Entries().begin(),
                           std::logical_or());
    for (auto Object = Scene.mData.GetObject(0); Object; Object = Scene.mData.GetObject(Object->mEnd))
        mLast.mObjects.emplace(Object->mName);
    mLast.mZones = std::max(mLast.mZones, WaysOf(Scene.mData).size());
}

void cRecallUndo::Settle(const cSceneData &States)
{
    if (States.mBytes != mLast.mStates.mBytes)
        return;
    // The undo that is kept takes the newer recall's number, so Covers() still finds what follows
    // from it. With mEarlier empty, equal states would leave nothing to undo: IsRepeated() has to
    // hold.
    mEarlier.mRecall = mLast.mRecall;
    mLast = std::exchange(mEarlier, {});
}
