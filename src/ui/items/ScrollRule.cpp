#include "ScrollRule.h"

#include <private/qquickflickable_p.h>
#include <private/qquickflickable_p_p.h>

namespace {

bool IsDragged(const QQuickItem *Item)
{
    const auto *View = qobject_cast<const QQuickFlickable *>(Item);
    return Item && ((View && View->isDragging()) || IsDragged(Item->parentItem()));
}

/// A touchpad moves it in smaller steps, and may glide on.
bool IsNotch(const QWheelEvent &Event)
{
    const QPoint Angle = Event.angleDelta();
    return (Angle.x() + Angle.y()) % QWheelEvent::DefaultDeltasPerStep == 0;
}

} // namespace

cScrollRule::cScrollRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cScrollRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (auto *View = Type == QEvent::Wheel ? qobject_cast<QQuickFlickable *>(Receiver) : nullptr;
        View && IsNotch(static_cast<QWheelEvent &>(*Event))) {
        auto &Private = static_cast<QQuickFlickablePrivate &>(*QObjectPrivate::get(View));
        // With what a hand or other notches have just moved it would make a swing: one notch would go on by screens.
        View->cancelFlick();
        Private.hData.reset();
        Private.vData.reset();
        Receiver->event(Event);
        Private.timeline.complete();
        // A quick turn ends where the view does.
        if (View == mTurned && mLastTurn.elapsed() < 300)
            Event->accept();
        if (Event->isAccepted()) {
            mTurned = View;
            mLastTurn.start();
        }
        return true;
    }
    if (Type == QEvent::TouchBegin && Receiver->inherits("QQuickAbstractButton"))
        mTouched.append(static_cast<QQuickItem *>(Receiver));
    // A button that goes along with its finger hears nothing of the way: only the window does.
    if ((Type != QEvent::TouchUpdate && Type != QEvent::TouchEnd) || !Receiver->isWindowType())
        return false;
    for (const QPointer<QQuickItem> &Button : std::as_const(mTouched))
        if (IsDragged(Button))
            Button->ungrabTouchPoints();
    if (Type == QEvent::TouchEnd)
        mTouched.clear();
    return false;
}
