#pragma once

#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>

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
    /// Whether it is the second press, on something else.
    bool Begin(QQuickWindow &Window, QPointF Place, int Reach, ulong Time);

    // Of the last press.
    QPointer<QQuickWindow> mWindow;
    QPointer<QQuickItem> mItem;
    QPointF mPlace;
    ulong mTime = 0;
    /// A button that a finger has clicked. One that only stops a moving list clicks nothing.
    QPointer<QObject> mTapped;

    bool mIsSecond = false;
    bool mIsRefused = false;
};
