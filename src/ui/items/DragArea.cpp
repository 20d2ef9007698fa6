#include "DragArea.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

cDragArea::cDragArea(QQuickItem *Parent) : QQuickItem(Parent)
{
    setAcceptedMouseButtons(Qt::LeftButton);
    setAcceptTouchEvents(true);
}

void cDragArea::Press(QPointF Position)
{
    setKeepMouseGrab(true);
    setKeepTouchGrab(true);
    mPosition = Position;
    mPressed = true;
    mHasScrolled = false;
    emit pressedChanged();
}

void cDragArea::Move(QPointF Position, Qt::KeyboardModifiers Modifiers)
{
    if (!mPressed || Position == mPosition)
        return;
    const QPointF Way = Position - mPosition;
    mPosition = Position;
    mSinceTap.invalidate();
    emit moved(Way.x(), Way.y(), Modifiers & Qt::ShiftModifier);
}

void cDragArea::Release()
{
    mFinger = -1;
    if (!mPressed)
        return;
    mPressed = false;
    emit pressedChanged();
}

void cDragArea::mousePressEvent(QMouseEvent *Event)
{
    Press(Event->windowPos());
}

void cDragArea::mouseMoveEvent(QMouseEvent *Event)
{
    Move(Event->windowPos(), Event->modifiers());
}

void cDragArea::mouseReleaseEvent(QMouseEvent *)
{
    Release();
}

void cDragArea::mouseDoubleClickEvent(QMouseEvent *)
{
    emit doubleClicked();
}

void cDragArea::mouseUngrabEvent()
{
    Release();
}

void cDragArea::touchEvent(QTouchEvent *Event)
{
    for (const QTouchEvent::TouchPoint &Point : Event->touchPoints()) {
        if (Point.state() == Qt::TouchPointPressed && mFinger < 0) {
            mFinger = Point.id();
            if (mSinceTap.isValid() &&
                mSinceTap.elapsed() < QGuiApplication::styleHints()->mouseDoubleClickInterval()) {
                mSinceTap.invalidate();
                emit doubleClicked();
                continue;
            }
            mSinceTap.start();
            Press(Point.scenePos());
        } else if (Point.id() == mFinger && Point.state() == Qt::TouchPointMoved) {
            Move(Point.scenePos(), Event->modifiers());
        } else if (Point.id() == mFinger && Point.state() == Qt::TouchPointReleased) {
            Release();
        }
    }
}

void cDragArea::touchUngrabEvent()
{
    Release();
}

void cDragArea::SetTakesWheel(bool Takes)
{
    if (Takes == mTakesWheel)
        return;
    mTakesWheel = Takes;
    mHasScrolled = false;
    if (window() && Takes)
        window()->installEventFilter(this);
    else if (window())
        window()->removeEventFilter(this);
    emit takesWheelChanged();
}

bool cDragArea::eventFilter(QObject *, QEvent *Event)
{
    if (Event->type() == QEvent::Wheel) {
        const auto &Wheel = static_cast<const QWheelEvent &>(*Event);
        const bool IsSideways = std::abs(Wheel.angleDelta().x()) > std::abs(Wheel.angleDelta().y());
        mHasScrolled = mHasScrolled || IsSideways || !contains(mapFromScene(Wheel.position()));
    }
    return false;
}

void cDragArea::wheelEvent(QWheelEvent *Event)
{
    Event->setAccepted(mTakesWheel && !mHasScrolled);
    if (!Event->isAccepted())
        return;
    mWheelAngle += Event->angleDelta().y();
    const int Steps = mWheelAngle / QWheelEvent::DefaultDeltasPerStep;
    mWheelAngle -= Steps * QWheelEvent::DefaultDeltasPerStep;
    if (Steps != 0)
        emit wheelTurned(Steps, Event->modifiers() & Qt::ShiftModifier);
}
