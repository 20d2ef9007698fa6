#pragma once

#include "EmbeddedPatchRecall.h"

#include "model/protocol/Scenes.h"
#include "model/scenes/Scene.h"

#include <set>

/// What an undo brings back: the unit as it was before the last recall and all that has followed from it. One that soon
/// repeats the recall before, and changes nothing, is undone together with that.
class cRecallUndo {
public:
    struct sUndo {
        cSceneData mStates;
        UWORD mScene = NO_SCENE;
        UWORD mPreviousScene = NO_SCENE;
        /// The number of the recall that somebody has made, here or on another unit.
        ULONG mRecall = 0;
        /// What that and all that followed may have changed.
        cUnitSceneSafesOrRecallFilter mFilters;
        std::set<std::string, std::less<>> mObjects;
        /// As many as the recalled scenes have.
        std::size_t mZones = 0;
    };

    bool Exists() const { return mLast.mStates.GetLength() > 0; }
    /// Whether a recall is undone together with the last one, from which it follows.
    bool Covers(const tSteps &Steps) const { return Exists() && Steps.back().mNumber == mLast.mRecall; }
    /// Another recall begins with the unit in these states.
    void Begin(const cSceneData &States, UWORD Scene, UWORD PreviousScene);
    void Add(const tSteps &Steps, const cUnitScene &Scene);
    void ForgetPreviousScene() { mLast.mPreviousScene = mEarlier.mPreviousScene = NO_SCENE; }
    /// Whoever recalls the scene again from now on wants back what is stored.
    void EndRepeats() { mTicksOfRepeats = 0; }
    void ActionTick() { mTicksOfRepeats = std::max(mTicksOfRepeats - 1, 0); }
    bool IsRepeated() const { return mEarlier.mStates.GetLength() > 0; }
    /// The repeated recall has left the unit in these states.
    void Settle(const cSceneData &States);
    /// Only once: a second undo would take back what has been changed by hand since.
    sUndo Take() { return std::exchange(*this, {}).mLast; }

private:
    sUndo mLast;
    /// Of the same scene.
    sUndo mEarlier;
    int mTicksOfRepeats = 0;
};
