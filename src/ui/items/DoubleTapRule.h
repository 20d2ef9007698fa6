#pragma once

#include <QElapsedTimer>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>

/// A double tap is for what lay there at the first tap, as a double click is: the second presses nothing in a pop-up
/// that the first has opened. On a row that waits for double clicks it is one, which Qt gives only to mouse areas.
class cDoubleTapRule : public QObject {
public:
    explicit cDoubleTapRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    bool HandleButton(QObject &Button, QEvent &Event);
    /// Whether it is the second tap, on something else.
    bool Begin(QQuickWindow &Window, QPointF Place);

    // Of the last tap.
    QPointer<QQuickWindow> mWindow;
    QPointer<QQuickItem> mItem;
    QPointF mPlace;
    QElapsedTimer mSince;
    /// A button that it has clicked. One that only stops a moving list clicks nothing.
    QPointer<QObject> mClicked;

    bool mIsSecond = false;
    bool mIsRefused = false;
};
