#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QPointer>
#include <QSet>

#include "HeldKeys.h"

class QKeyEvent;

/// What holds for the keys in all windows of the program, before any page hears of them:
///
/// A key that is held down counts once, so that nothing is switched to and fro. Only what moves, and what is written
/// into a text, repeats.
///
/// Who is typing a text whose field goes away goes on typing for a moment. Those keys were not meant for the page
/// below: they count for nothing until a click, a shortcut or a pause. Nor do those behind two letters that no control
/// takes: the "2" of a name that is typed beside its field is no level.
///
/// Enter presses a button and opens a drop-down list as Space does. In a pop-up it is the answer, also on a box that
/// can be ticked.
///
/// Letters are for a drop-down list while it is open, otherwise for the page: never for both.
///
/// A button has no shortcut: Qt takes the "&" in a source's name "R&B" for one, and Alt+B would play it.
///
/// A window with a `focusReason` learns why an item has got the keyboard. Qt tells that only to controls, not to lists.
/// One that `isPointed` has been clicked since the last key.
class cKeyRules : public QObject {
public:
    explicit cKeyRules(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    bool Counts(const QKeyEvent &Key) const;
    void Remember(const QKeyEvent &Key);
    bool PressByEnter(QObject &Button, QKeyEvent &Key);

    std::optional<cHeldKeys> mRepeatsOnX;
    /// Those whose press has reached a window.
    QSet<int> mHeldKeys;
    /// The time of the present key, in ms.
    ulong mNow = 0;
    /// When a text was last written into. Keys have their own times: those pressed while the program was busy come
    /// late.
    std::optional<ulong> mWrittenAt;
    QPointer<QObject> mPressedByEnter;
    // A letter that no control has taken: the present key, and the one before it.
    int mStray = 0;
    int mStrayBefore = 0;
    ulong mStrayAt = 0;
    bool mIsInText = false;
    bool mHandlesInput = false;
    /// Since the field in which one could write has gone by itself.
    QElapsedTimer mSinceFieldWent;
};
