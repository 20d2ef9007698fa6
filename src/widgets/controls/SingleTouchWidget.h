#pragma once

#include "widgets/text/SquishableWidget.h"

class QTouchEvent;

/// Makes one gesture at a time of the left mouse button or of one finger; further fingers are ignored until they lift.
/// Every gesture that begins also ends, even when the touch is cancelled or the widget is hidden or disabled.
class cSingleTouchWidget : public cSquishableWidget {
    Q_OBJECT
    Q_PROPERTY(bool MousePressRedirect MEMBER mMousePressRedirect)
    Q_PROPERTY(bool MouseReleaseRedirect MEMBER mMouseReleaseRedirect)

public:
    explicit cSingleTouchWidget(QWidget *Parent = nullptr);

protected:
    virtual void BeginGesture(QPoint Point) = 0;
    virtual void UpdateGesture(QPoint Point) = 0;
    /// A gesture that is broken off ends far outside the widget.
    virtual void EndGesture(QPoint Point) = 0;

    bool event(QEvent *Event) override;
    void mousePressEvent(QMouseEvent *Event) override;
    void mouseMoveEvent(QMouseEvent *Event) override;
    void mouseReleaseEvent(QMouseEvent *Event) override;

private:
    /// Fingers have their touch ids, which are not negative.
    static constexpr int NOBODY = -2;
    static constexpr int MOUSE = -1;

    void touchEvent(const QTouchEvent &Event);
    void Begin(int Pointer, QPoint Point);
    void End(int Pointer, QPoint Point);
    void BreakOff();

    int mPointer = NOBODY;
    bool mMousePressRedirect = false;
    bool mMouseReleaseRedirect = false;
};
