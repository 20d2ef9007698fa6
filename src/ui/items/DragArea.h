#pragma once

#include <QElapsedTimer>
#include <QQuickItem>

/// Where a hand moves a value: it reports how far a mouse or finger went since the last report, so that a value never
/// jumps to the finger. Every area follows a finger of its own.
///
/// A mouse has the value as soon as it presses, and lists around it never take the drag away. A finger may be there to
/// scroll or by accident: it has the value only once it has gone the drag distance along one of the `axes`. Where the
/// page scrolls the same way, a hand must have chosen the control before: Tab and dialogs give the focus, too.
class cDragArea : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(bool pressed READ pressed NOTIFY pressedChanged)
    /// The ways that the value goes.
    Q_PROPERTY(Qt::Orientations axes MEMBER mAxes NOTIFY axesChanged)
    /// The control has the focus. Only then it takes the wheel, so that scrolling a page changes nothing on it, and
    /// never where the page scrolls up and down: whoever has set a value there goes on to the next ones. Once the wheel
    /// has turned anywhere else it is scrolling, which may bring the area under the pointer: then it takes another
    /// press.
    Q_PROPERTY(bool chosen MEMBER mChosen WRITE SetChosen NOTIFY chosenChanged)
    /// Also where nothing scrolls a finger must have chosen the control before: it is one of many that lie close
    /// together.
    Q_PROPERTY(bool crowded MEMBER mCrowded NOTIFY crowdedChanged)

public:
    explicit cDragArea(QQuickItem *Parent = nullptr);

    bool pressed() const { return mPressed; }

signals:
    void pressedChanged();
    void axesChanged();
    void chosenChanged();
    void crowdedChanged();
    /// Fine while Shift is held.
    void moved(double x, double y, bool fine);
    void doubleClicked();
    void wheelTurned(int steps, bool fine);

protected:
    void mousePressEvent(QMouseEvent *Event) override;
    void mouseMoveEvent(QMouseEvent *Event) override;
    void mouseReleaseEvent(QMouseEvent *Event) override;
    void mouseDoubleClickEvent(QMouseEvent *Event) override;
    void mouseUngrabEvent() override;
    void touchEvent(QTouchEvent *Event) override;
    void touchUngrabEvent() override;
    void wheelEvent(QWheelEvent *Event) override;
    bool eventFilter(QObject *Window, QEvent *Event) override;

private:
    enum eFinger {
        eNone,
        /// The finger has not gone far.
        eTaps,
        eDrags,
        /// What it does is meant for others.
        ePasses
    };

    void SetChosen(bool Chosen);
    /// Positions are those in the window: the area itself may follow the hand.
    void Press(QPointF Position);
    void Move(QPointF Position, Qt::KeyboardModifiers Modifiers);
    void Release();
    void Tap(QPointF Position);
    /// What the finger does, as soon as it has gone far enough to tell.
    void Decide(QPointF Start, QPointF Position);
    bool PageScrolls(Qt::Orientations Ways) const;
    /// What else the wheel and the fingers do in the window.
    void Watch();

    Qt::Orientations mAxes = Qt::Vertical;
    bool mChosen = false;
    bool mChosenByHand = false;
    bool mCrowded = false;
    bool mHasScrolled = false;
    bool mPressed = false;
    QPointF mPosition;
    int mWheelAngle = 0;
    eFinger mFinger = eNone;
    int mFingerId = 0;
    QElapsedTimer mSinceTap;
};
