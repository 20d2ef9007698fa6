#pragma once

#include <QObject>
#include <QPointer>
#include <QSet>

#include <optional>

class QKeyEvent;

/// What people know of keys from other programs and Qt Quick leaves out, in all windows: what Enter presses, that a
/// held key counts once, that letters are for a drop-down list only while it is open. A name such as "R&B" is no
/// shortcut.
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
    /// The time of the present event.
    ulong mNow = 0;
    std::optional<ulong> mEnteredAt;
    /// The keyboard has moved since the last Enter.
    bool mHasMoved = false;
    QPointer<QObject> mPressedByEnter;
};
