/*
 * Turns mouse and touch input into relative moves, taps and wheel steps. A mouse press goes
 * straight to Press, while a finger starts as eTaps until Decide makes it eDrags or ePasses, or
 * its release makes it a tap. Move reports only between Press and Release, so a finger that is
 * undecided or passes moves nothing. An event filter on the window supplies what the area's own
 * handlers don't see.
 */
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
    // Set before the signal: a handler that gives the control the focus leads to SetChosen, which
    // reads mPressed to tell a hand from Tab.
    mPressed = true;
    mChosenByHand = true;
    mHasScrolled = false;
    mSinceTap.invalidate();
    emit pressedChanged();
}

void cDragArea::Move(QPointF Position, Qt::KeyboardModifiers Modifiers)
{
    if (!mPressed || Position == mPosition)
        return;
    const QPointF Way = Position - mPosition;
    mPosition = Position;
    emit moved(Way.x(), Way.y(), Modifiers & Qt::ShiftModifier);
}

void cDragArea::Release()
{
    // Reset before Watch, which otherwise keeps the filter. Both a release and a lost grab lead
    // here, so a second call for the same press finds mPressed cleared and emits nothing.
    mFinger = eNone;
    Watch();
    setKeepMouseGrab(false);
    setKeepTouchGrab(false);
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
        // The first finger is followed until it is released or the grab is lost. Others are
        // skipped by their ids.
        if (Point.state() == Qt::TouchPointPressed && mFinger == eNone) {
            mFinger = eTaps;
            mFingerId = Point.id();
            Watch();
        } else if (Point.id() != mFingerId) {
            continue;
        } else if (Point.state() == Qt::TouchPointMoved) {
            if (mFinger == eTaps)
                Decide(Point.startScenePos(), Point.scenePos());
            Move(Point.scenePos(), Event->modifiers());
        } else if (Point.state() == Qt::TouchPointReleased) {
            // A tap presses only now, and Release follows at once, so pressed turns true and false
            // within one event.
            if (mFinger == eTaps)
                Tap(Point.scenePos());
            Release();
        }
    }
}

void cDragArea::touchUngrabEvent()
{
    Release();
}

void cDragArea::Tap(QPointF Position)
{
    if (mSinceTap.isValid() && mSinceTap.elapsed() < QGuiApplication::styleHints()->mouseDoubleClickInterval()) {
        mSinceTap.invalidate();
        emit doubleClicked();
        return;
    }
    Press(Position);
    // Started after Press, which invalidates it. The double click interval thus runs from one
    // release to the next, and a drag in between breaks the pair.
    mSinceTap.start();
}

void cDragArea::Decide(QPointF Start, QPointF Position)
{
    const QPointF Way = Position - Start;
    const double Across = std::abs(Way.x()), Down = std::abs(Way.y());
    // The part of the way that the drag distance takes up. With a distance of 10 and a finger 25
    // down, it is 0.4: Press starts at 10, and the Move after it reports 15. The 1.0 avoids
    // dividing by zero.
    const double Share = QGuiApplication::styleHints()->startDragDistance() / std::max({1.0, Across, Down});
    if (Share >= 1)
        return;
    const bool IsAlong = mAxes & (Across > Down ? Qt::Horizontal : Qt::Vertical);
    mFinger = IsAlong && (mCrowded ? mChosen : mChosenByHand || !PageScrolls(mAxes)) ? eDrags : ePasses;
    // The drag distance itself moves nothing.
    if (mFinger == eDrags)
        Press(Start + Share * Way);
}

bool cDragArea::PageScrolls(Qt::Orientations Ways) const
{
    for (const QQuickItem *Item = parentItem(); Item; Item = Item->parentItem()) {
        if (Item->inherits("QQuickFlickable") && Item->property("interactive").toBool() &&
            ((Ways & Qt::Horizontal && Item->property("contentWidth").toReal() > Item->width()) ||
             (Ways & Qt::Vertical && Item->property("contentHeight").toReal() > Item->height())))
            return true;
    }
    return false;
}

void cDragArea::SetChosen(bool Chosen)
{
    if (Chosen == mChosen)
        return;
    mChosen = Chosen;
    // Pressing a control that is chosen already never gets this far, so the true that Press has
    // set stays.
    mChosenByHand = Chosen && mPressed;
    mHasScrolled = false;
    Watch();
    emit chosenChanged();
}

void cDragArea::Watch()
{
    if (window() && (mChosen || mFinger != eNone))
        window()->installEventFilter(this);
    else if (window())
        window()->removeEventFilter(this);
}

bool cDragArea::eventFilter(QObject *, QEvent *Event)
{
    // A list would take the way from one finger to another for that of one, and with it the finger.
    if (mFinger == eTaps && Event->type() == QEvent::TouchUpdate &&
        static_cast<const QTouchEvent &>(*Event).touchPoints().size() > 1)
        setKeepTouchGrab(true);
    if (Event->type() == QEvent::Wheel) {
        const auto &Wheel = static_cast<const QWheelEvent &>(*Event);
        const bool IsSideways = std::abs(Wheel.angleDelta().x()) > std::abs(Wheel.angleDelta().y());
        // The window's filter runs before wheelEvent, which therefore reads a current value. It
        // stays set until a press or a change of chosen.
        mHasScrolled = mHasScrolled || IsSideways || !contains(mapFromScene(Wheel.position()));
    }
    return false;
}

void cDragArea::wheelEvent(QWheelEvent *Event)
{
    Event->setAccepted(mChosen && !mHasScrolled && !PageScrolls(Qt::Vertical));
    if (!Event->isAccepted())
        return;
    // Fine wheels send less than a step at a time, so the rest is kept: three turns of 50 make
    // 150, which is one step of 120 and leaves 30.
    mWheelAngle += Event->angleDelta().y();
    const int Steps = mWheelAngle / QWheelEvent::DefaultDeltasPerStep;
    mWheelAngle -= Steps * QWheelEvent::DefaultDeltasPerStep;
    if (Steps != 0)
        emit wheelTurned(Steps, Event->modifiers() & Qt::ShiftModifier);
}
