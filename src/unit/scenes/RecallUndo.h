#pragma once

#include "EmbeddedPatchRecall.h"

#include "model/protocol/Scenes.h"
#include "model/scenes/Scene.h"

/// What an undo brings back: the unit as it was before the last recall and all that has followed from it.
class cRecallUndo {
public:
    bool Exists() const { return mStates.GetLength() > 0; }
    /// A recall begins with the unit in these states.
    void Begin(const cSceneData &States, UWORD Scene, UWORD PreviousScene);
    /// Whether a recall is undone together with the last one: it follows from that, or somebody has pressed twice.
    bool Covers(const tSteps &Steps) const;
    void Add(const tSteps &Steps, const cUnitScene &Scene);
    void Tick() { mTicksForSecondPress -= mTicksForSecondPress > 0; }

    cSceneData mStates;
    UWORD mScene = NO_SCENE;
    UWORD mPreviousScene = NO_SCENE;
    /// The number of the recall that somebody has made, here or on another unit.
    ULONG mRecall = 0;
    /// What that and all that followed may have changed.
    cUnitSceneSafesOrRecallFilter mFilters;
    /// How many zones the recalled scenes have at most.
    std::size_t mZones = 0;

private:
    int mTicksForSecondPress = 0;
};
