#include "ScrollRule.h"

#include <private/qquickflickable_p.h>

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

/// False where the view has ended. A notch passes over nothing, however low the view is.
bool Turn(QQuickFlickable &View, QPoint Angle)
{
    constexpr qreal NOTCH = QWheelEvent::DefaultDeltasPerStep;
    const QPointF Way(Angle.x() * qMin(1., View.width() / NOTCH), Angle.y() * qMin(1., View.height() / NOTCH));
    const QPointF Before(View.contentX(), View.contentY());
    const qreal Left = View.originX() - View.leftMargin(), Top = View.originY() - View.topMargin();
    const qreal Right = View.originX() + View.contentWidth() + View.rightMargin() - View.width();
    const qreal Bottom = View.originY() + View.contentHeight() + View.bottomMargin() - View.height();
    View.setContentX(qBound(Left, Before.x() - Way.x(), qMax(Left, Right)));
    View.setContentY(qBound(Top, Before.y() - Way.y(), qMax(Top, Bottom)));
    if (QPointF(View.contentX(), View.contentY()) == Before)
        return false;
    emit View.movementStarted();
    emit View.movementEnded();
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
    if (auto *View = Type == QEvent::Wheel ? qobject_cast<QQuickFlickable *>(Receiver) : nullptr;
        View && View->isInteractive() && IsNotch(static_cast<QWheelEvent &>(*Event))) {
        // A quick turn ends where the view does.
        const bool Moved = Turn(*View, static_cast<QWheelEvent *>(Event)->angleDelta());
        Event->setAccepted(Moved || (View == mTurned && mLastTurn.elapsed() < 300));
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
