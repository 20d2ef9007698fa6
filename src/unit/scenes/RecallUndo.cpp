#include "RecallUndo.h"

#include <algorithm>
#include <functional>

const cRecallUndo::sUndo &cRecallUndo::Get()
{
    if (mLast.mHasChangedNothing)
        mLast = mEarlier;
    return mLast;
}

void cRecallUndo::RecallBegins(const sUndo &Undo)
{
    const bool IsRepeated = Undo.mScene == mLast.mScene && mSinceRecall.isValid() && !mSinceRecall.hasExpired(60'000);
    mSinceRecall.start();
    mEarlier = IsRepeated ? Get() : sUndo();
    mLast = Undo;
}

void cRecallUndo::MoreFollows(const cUnitSceneSafesOrRecallFilter &Filters, std::size_t Zones)
{
    mSinceRecall.start();
    for (sUndo *Undo : {&mLast, &mEarlier}) {
        std::ranges::transform(Undo->mFilters.Entries(), Filters.Entries(), Undo->mFilters.Entries().begin(),
                               std::logical_or());
        Undo->mZones = std::max(Undo->mZones, Zones);
    }
}

void cRecallUndo::RecallHasEnded(const cSceneData &States)
{
    // What had not followed the first time changes something in any case.
    if (++mLast.mRecalls <= mEarlier.mRecalls)
        mLast.mHasChangedNothing = States.mBytes == mLast.mStates.mBytes;
}
