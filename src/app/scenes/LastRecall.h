#pragma once

#include "model/protocol/Scenes.h"

#include <QElapsedTimer>

#include <optional>

/// The unit's last recall, as far as this program has heard of it: the one that an undo takes back.
class cLastRecall {
public:
    /// The unit tells the current preset when this program comes, before each recall starts, and after an undo.
    void PresetIsCurrent(UWORD Number)
    {
        mByOthers += mOfUser == 0;
        // Who comes later has not heard of an undo, and believes that the last recall is in force.
        mToUndo = mCurrent ? NO_SCENE : Number;
        mCurrent = Number;
    }
    void Starts(UWORD Number)
    {
        mByOthers += mOfUser == 0;
        mToUndo = Number;
        // Whoever has not recalled it himself is asked before an undo: it may be on the air by now.
        if (mOfUser > 0)
            mSince.start();
        else
            mSince.invalidate();
    }
    /// Until the unit has done what the user wants, its news are none to him.
    void UserRecalls() { ++mOfUser; }
    void UserUndoes()
    {
        ++mOfUser;
        mToUndo = NO_SCENE;
    }
    void UnitHasDoneIt() { --mOfUser; }

    UWORD Current() const { return mCurrent.value_or(NO_SCENE); }
    /// NO_SCENE for nothing. It may be another one than the current: embedded recalls count as such only when they are
    /// tracked.
    UWORD ToUndo() const { return mToUndo; }
    /// What was changed since is next to nothing. The unit may not start what the user recalls: then an earlier recall
    /// stays the last one.
    bool IsFresh() const { return mOfUser > 0 || (mSince.isValid() && !mSince.hasExpired(60'000)); }
    int ByOthers() const { return mByOthers; }

private:
    std::optional<UWORD> mCurrent;
    UWORD mToUndo = NO_SCENE;
    QElapsedTimer mSince;
    int mByOthers = 0;
    int mOfUser = 0;
};
