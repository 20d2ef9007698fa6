#pragma once

#include <QElapsedTimer>
#include <QQuickItem>

/// Where a hand moves a value: it reports how far a mouse or finger went since the last report, so that a value never
/// jumps to the finger. Every area follows a finger of its own, and lists around it never take the drag away.
class cDragArea : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(bool pressed READ pressed NOTIFY pressedChanged)
    /// Off by default, so that scrolling a page changes nothing on it. Once the wheel has turned anywhere else it is
    /// scrolling, which may bring the area under the pointer: then it takes another press.
    Q_PROPERTY(bool takesWheel MEMBER mTakesWheel WRITE SetTakesWheel NOTIFY takesWheelChanged)

public:
    explicit cDragArea(QQuickItem *Parent = nullptr);

    bool pressed() const { return mPressed; }

signals:
    void pressedChanged();
    void takesWheelChanged();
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
    void SetTakesWheel(bool Takes);
    /// Positions are those in the window: the area itself may follow the hand.
    void Press(QPointF Position);
    void Move(QPointF Position, Qt::KeyboardModifiers Modifiers);
    void Release();

    bool mTakesWheel = false;
    bool mHasScrolled = false;
    bool mPressed = false;
    QPointF mPosition;
    int mWheelAngle = 0;
    int mFinger = -1;
    QElapsedTimer mSinceTap;
};
