#pragma once

#include <QPointer>
#include <QWindow>

#include <optional>

/// Two quick clicks, or taps, are for what lay there at the first: the second presses nothing that the first has opened
/// or uncovered. On a button each of them counts, where Qt would drop the second of a mouse. Only one that handles
/// `doubleClicked`, also by doing nothing, is not clicked twice.
class cDoubleClickRule : public QObject {
public:
    explicit cDoubleClickRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    bool HandleButton(QObject &Button, QEvent &Event);
    /// Whether it is the second press, on something else. Places are those on the screen.
    bool Begin(QWindow &Window, QPointF Place, int Reach, ulong Time);

    /// The last press, unless it was a second one: a third is a first again.
    std::optional<ulong> mFirstAt;
    QPointF mPlace;
    /// An item, or a window that has none, such as a file dialog.
    QPointer<QObject> mPressed;
    /// The same, or the button that took the press below a pop-up that it has closed.
    QPointer<QObject> mTaker;
    /// A button that a finger has clicked. One that only stops a moving list clicks nothing.
    QPointer<QObject> mTapped;

    bool mIsSecond = false;
    bool mIsRefused = false;
};
