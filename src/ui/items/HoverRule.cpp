#include "HoverRule.h"

#include <QCoreApplication>
#include <QHoverEvent>
#include <QTimer>

cHoverRule::cHoverRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cHoverRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Wheel || Type == QEvent::KeyPress || Type == QEvent::MouseButtonPress)
        mWheelTurns = Type == QEvent::Wheel;
    const bool IsHover = Type == QEvent::HoverEnter || Type == QEvent::HoverMove;
    // What comes beneath a resting pointer hears of it by an event without a way. An area must know that it is there,
    // but not where.
    if (IsHover && !mWheelTurns &&
        (Receiver->inherits("QQuickItemDelegate") || Receiver->inherits("QQuickMenuItem") ||
         (Type == QEvent::HoverMove && Receiver->inherits("QQuickMouseArea"))))
        return static_cast<QHoverEvent *>(Event)->posF() == static_cast<QHoverEvent *>(Event)->oldPosF();
    const bool IsOver = Type == QEvent::TouchEnd || Type == QEvent::TouchCancel;
    if (!IsOver && Type != QEvent::TouchBegin && Type != QEvent::TouchUpdate)
        return false;
    if (IsOver && Receiver->isWindowType())
        QTimer::singleShot(0, Receiver, [this, Receiver] { Leave(*Receiver); });
    else if (Receiver->inherits("QQuickControl") && !mTouched.contains(static_cast<QQuickItem *>(Receiver)))
        mTouched.append(static_cast<QQuickItem *>(Receiver));
    return false;
}

void cHoverRule::Leave(QObject &Window)
{
    // The window takes the finger's last place for that of a pointer, and controls where it moved remember it, too.
    QEvent LeaveWindow(QEvent::Leave);
    QCoreApplication::sendEvent(&Window, &LeaveWindow);
    for (const QPointer<QQuickItem> &Control : std::exchange(mTouched, {})) {
        QHoverEvent LeaveControl(QEvent::HoverLeave, QPointF(-1, -1), QPointF());
        if (Control)
            QCoreApplication::sendEvent(Control, &LeaveControl);
    }
}
