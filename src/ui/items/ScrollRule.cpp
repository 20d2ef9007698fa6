#include "ScrollRule.h"

namespace {

bool IsDragged(const QQuickItem *Item)
{
    return Item && (Item->property("dragging").toBool() || IsDragged(Item->parentItem()));
}

/// A touchpad moves it in smaller steps, and may glide on.
bool IsNotch(const QWheelEvent &Event)
{
    const QPoint Angle = Event.angleDelta();
    return (Angle.x() + Angle.y()) % QWheelEvent::DefaultDeltasPerStep == 0;
}

/// False where the view has ended. A notch passes over nothing, however low the view is.
bool Turn(QObject &View, int Angle, const char *Place, const char *Start, const char *Content, const char *Size,
          const char *MarginBefore, const char *MarginBehind)
{
    constexpr qreal NOTCH = QWheelEvent::DefaultDeltasPerStep;
    const auto Get = [&](const char *Name) { return View.property(Name).toReal(); };
    const qreal Least = Get(Start) - Get(MarginBefore);
    const qreal Most = Get(Start) + Get(Content) + Get(MarginBehind) - Get(Size);
    const qreal Way = Angle * qMin(1., Get(Size) / NOTCH), Before = Get(Place);
    View.setProperty(Place, qBound(Least, Before - Way, qMax(Least, Most)));
    return Get(Place) != Before;
}

bool Turn(QObject &View, QPoint Angle)
{
    const bool IsAcross =
        Turn(View, Angle.x(), "contentX", "originX", "contentWidth", "width", "leftMargin", "rightMargin");
    const bool IsDown =
        Turn(View, Angle.y(), "contentY", "originY", "contentHeight", "height", "topMargin", "bottomMargin");
    if (!IsAcross && !IsDown)
        return false;
    QMetaObject::invokeMethod(&View, "movementStarted");
    QMetaObject::invokeMethod(&View, "movementEnded");
    return true;
}

} // namespace

cScrollRule::cScrollRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cScrollRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Wheel && Receiver->inherits("QQuickFlickable") && Receiver->property("interactive").toBool() &&
        IsNotch(static_cast<QWheelEvent &>(*Event))) {
        // A quick turn ends where the view does.
        const bool Moved = Turn(*Receiver, static_cast<QWheelEvent *>(Event)->angleDelta());
        Event->setAccepted(Moved || (Receiver == mTurned && mLastTurn.elapsed() < 300));
        if (Event->isAccepted()) {
            mTurned = Receiver;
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
