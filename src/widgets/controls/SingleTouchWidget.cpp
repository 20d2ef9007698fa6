/*
 * Funnels mouse and touch into BeginGesture, UpdateGesture and EndGesture for one pointer at a
 * time. mPointer holds its owner; Begin takes it when it is free, and End gives it up only for
 * that owner. BreakOff ends a gesture that gets no release of its own.
 */
#include "SingleTouchWidget.h"

#include <QTouchEvent>

cSingleTouchWidget::cSingleTouchWidget(QWidget *Parent) : cSquishableWidget(Parent)
{
    setAttribute(Qt::WA_AcceptTouchEvents);
}

bool cSingleTouchWidget::event(QEvent *Event)
{
    switch (Event->type()) {
    case QEvent::TouchBegin:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
        if (!isEnabled())
            return false;
        // Unless the begin is accepted, Qt sends no later touches.
        Event->accept();
        touchEvent(*static_cast<QTouchEvent *>(Event));
        return true;
    case QEvent::TouchCancel:
        BreakOff();
        return true;
    // The gesture ends first, then the base handles the event as usual.
    case QEvent::Hide:
    case QEvent::EnabledChange:
        BreakOff();
        break;
    default:
        break;
    }
    return cSquishableWidget::event(Event);
}

void cSingleTouchWidget::touchEvent(const QTouchEvent &Event)
{
    for (const QTouchEvent::TouchPoint &Finger : Event.touchPoints()) {
        const QPoint Point = Finger.pos().toPoint();
        if (Finger.state() == Qt::TouchPointPressed)
            Begin(Finger.id(), Point);
        else if (Finger.state() == Qt::TouchPointReleased)
            End(Finger.id(), Point);
        else if (Finger.id() == mPointer)
            UpdateGesture(Point);
    }
}

void cSingleTouchWidget::mousePressEvent(QMouseEvent *Event)
{
    if (Event->button() != Qt::LeftButton)
        return;
    // A pop-up may have taken the last release.
    if (mPointer == MOUSE)
        BreakOff();
    Begin(MOUSE, Event->pos());
}

void cSingleTouchWidget::mouseMoveEvent(QMouseEvent *Event)
{
    if (mPointer == MOUSE && Event->buttons().testFlag(Qt::LeftButton))
        UpdateGesture(Event->pos());
}

void cSingleTouchWidget::mouseReleaseEvent(QMouseEvent *Event)
{
    if (Event->button() == Qt::LeftButton)
        End(MOUSE, Event->pos());
}

void cSingleTouchWidget::Begin(int Pointer, QPoint Point)
{
    if (mPointer != NOBODY)
        return;
    mPointer = Pointer;
    BeginGesture(Point);
}

void cSingleTouchWidget::End(int Pointer, QPoint Point)
{
    if (Pointer != mPointer)
        return;
    // Freed first, so that an EndGesture that hides or disables the widget does not end it twice.
    mPointer = NOBODY;
    EndGesture(Point);
}

void cSingleTouchWidget::BreakOff()
{
    // So far out that no test for nearness takes it for a release on the widget.
    if (mPointer != NOBODY)
        End(mPointer, {-QWIDGETSIZE_MAX, -QWIDGETSIZE_MAX});
}
