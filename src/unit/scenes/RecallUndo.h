#pragma once

#include "model/protocol/Scenes.h"
#include "model/scenes/Scene.h"

#include <QElapsedTimer>

/// What an undo brings back: the unit as it was before the last recall and all that has followed from it.
///
/// Who recalls a preset twice, or just after somebody else, wants back what was there before the first time: a recall
/// that changes nothing leaves the undo of the earlier one, if that was the same preset within a minute.
class cRecallUndo {
public:
    struct sUndo {
        /// Empty when there is nothing to undo.
        cSceneData mStates;
        /// What the recall and all that followed may have changed.
        cUnitSceneSafesOrRecallFilter mFilters;
        /// As many as the recalled scenes have.
        std::size_t mZones = 0;
        UWORD mScene = NO_SCENE;
        UWORD mPreviousScene = NO_SCENE;
        /// It counts itself and those that have followed so far.
        int mRecalls = 0;
        bool mHasChangedNothing = false;
    };

    bool Exists() const { return mLast.mStates.GetLength() > 0; }
    const sUndo &Get();
    void Forget() { mLast = {}; }
    void ForgetPreviousScene() { mLast.mPreviousScene = mEarlier.mPreviousScene = NO_SCENE; }

    /// A recall begins with the unit as the undo's states say.
    void RecallBegins(const sUndo &Undo);
    /// The same for one that follows from the last recall: both are undone together.
    void MoreFollows(const cUnitSceneSafesOrRecallFilter &Filters, std::size_t Zones);
    /// The recall has ended with the unit like this.
    void RecallHasEnded(const cSceneData &States);
    /// Who recalls a preset again now and undoes that wants what has just been stored.
    void PresetIsStored() { mSinceRecall.invalidate(); }

private:
    sUndo mLast;
    /// Of the same scene. It holds again when the last recall, with all that followed both times, has changed nothing.
    sUndo mEarlier;
    QElapsedTimer mSinceRecall;
};
