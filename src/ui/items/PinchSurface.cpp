/*
 * Turns the touches of two fingers into changes of the distance between them. Touch events come to
 * Follow through the filter on child items or directly, and it gathers the fingers that belong
 * here from the window's record. Once two are far enough apart it grabs both, and reports how
 * their distance changes from then on.
 */
#include "PinchSurface.h"

#include <private/qquickwindow_p.h>
#include <QGuiApplication>
#include <QStyleHints>

cPinchSurface::cPinchSurface(QQuickItem *Parent) : QQuickItem(Parent)
{
    setAcceptTouchEvents(true);
    setFiltersChildMouseEvents(true);
}

bool cPinchSurface::childMouseEventFilter(QQuickItem *, QEvent *Event)
{
    const auto Type = Event->type();
    const bool IsTouch = Type == QEvent::TouchBegin || Type == QEvent::TouchUpdate || Type == QEvent::TouchEnd;
    // True keeps the event from the child, so a pinch stops what the child was doing with its
    // finger.
    return IsTouch && Follow(static_cast<const QTouchEvent &>(*Event));
}

void cPinchSurface::touchEvent(QTouchEvent *Event)
{
    Follow(*Event);
}

bool cPinchSurface::Follow(const QTouchEvent &Event)
{
    // The event has only the fingers on one item. The window knows all, and whose they are.
    const auto *Window = QQuickWindowPrivate::get(window());
    const auto *All = Window->pointerEventInstance(QQuickPointerDevice::touchDevice(Event.device()), Event.type());
    QVector<int> Ids;
    QVector<QPointF> Places;
    for (int Place = 0; Place < All->pointCount(); ++Place) {
        const QQuickEventPoint *Finger = All->point(Place);
        const QQuickItem *Holder = Finger->grabberItem();
        const bool IsOurs =
            Holder ? Holder == this || isAncestorOf(Holder)
                   : Finger->state() == QQuickEventPoint::Pressed && contains(mapFromScene(Finger->scenePosition()));
        if (!IsOurs || Finger->state() == QQuickEventPoint::Released)
            continue;
        Ids += Finger->pointId();
        Places += Finger->scenePosition();
    }

    // Any other number of fingers gives 0, so a third one ends the pinch just as a lifted one
    // does.
    const double Distance = Ids.size() == 2 ? QLineF(Places[0], Places[1]).length() : 0;
    // A wet finger may count as two that lie close together.
    if (mDistance == 0 && Distance < 3 * QGuiApplication::styleHints()->startDragDistance())
        return false;
    // The first distance only sets the start: 0 to 100 grabs the fingers and emits nothing, 100 to
    // 130 then emits 30.
    const double Before = std::exchange(mDistance, Distance);
    const bool Pinches = mDistance > 0;
    setKeepTouchGrab(Pinches);
    if (Pinches && Before == 0)
        grabTouchPoints(Ids);
    else if (Pinches && mDistance != Before)
        emit pinched(mDistance - Before);
    return Pinches;
}
