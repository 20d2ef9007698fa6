#pragma once

#include <QObject>
#include <QPointer>
#include <QSet>

#include <limits>
#include <optional>

class QKeyEvent;

/// What people know of keys from other programs and Qt Quick leaves out, in all windows:
///
/// A key that is held down counts once. Only what moves, and what is written into a text, repeats.
///
/// Enter presses a button and opens a drop-down list, as Space does. What is ticked or switched takes Space alone.
///
/// Like two quick clicks, two quick Enters are for what took the first: the second presses nothing that has come since.
///
/// Letters are for a drop-down list while it is open, otherwise for the page.
///
/// A name such as "R&B" is no shortcut.
///
/// A window with a `focusReason` learns why an item has got the keyboard. Qt tells that only to controls, not to lists.
class cKeyRules : public QObject {
public:
    explicit cKeyRules(QObject *Application);

    /// For how long the hand has held the key, button or finger that it let go last, in ms, however late the program
    /// has heard of that. While one is down, for ever.
    static ulong TimeHeld() { return sTimeHeld; }

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    bool Counts(const QKeyEvent &Key);

    inline static ulong sTimeHeld = 0;

    QSet<int> mDown;
    ulong mPressedAt = 0;
    /// Of the present key.
    ulong mNow = 0;
    std::optional<ulong> mEnteredAt;
    /// The keyboard has moved since that Enter.
    bool mHasMoved = false;
    QPointer<QObject> mPressedByEnter;
};
