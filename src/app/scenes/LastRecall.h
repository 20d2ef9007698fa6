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
        mCanUndo = !mCurrent && Number != NO_SCENE;
        mCurrent = Number;
    }
    void Starts(UWORD Number)
    {
        mByOthers += mOfUser == 0;
        mCanUndo = true;
        mStarted = Number;
        mSince.start();
    }
    /// The user recalls a preset or undoes a recall. Until the unit has done it, its news are none to him.
    void UserBegins(bool Undoes)
    {
        ++mOfUser;
        mCanUndo &= !Undoes;
        mSince.start();
    }
    void UserEnds() { --mOfUser; }

    UWORD Current() const { return mCurrent.value_or(NO_SCENE); }
    bool CanUndo() const { return mCanUndo; }
    /// What was changed since is next to nothing.
    bool IsFresh() const { return mSince.isValid() && !mSince.hasExpired(60'000); }
    /// That may be another one than the current: embedded recalls count as such only when they are tracked.
    UWORD ToUndo() const { return mStarted.value_or(Current()); }
    int ByOthers() const { return mByOthers; }

private:
    std::optional<UWORD> mCurrent;
    std::optional<UWORD> mStarted;
    QElapsedTimer mSince;
    bool mCanUndo = false;
    int mByOthers = 0;
    int mOfUser = 0;
};
