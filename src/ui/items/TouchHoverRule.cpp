/*
 * Remembers the controls that touch events reach and, once the touch has ended or been cancelled
 * at the window, sends leave events to the window and to them. The filter only listens: it holds
 * back no event.
 */
#include "TouchHoverRule.h"

#include <QCoreApplication>
#include <QHoverEvent>
#include <QTimer>

cTouchHoverRule::cTouchHoverRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cTouchHoverRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    const bool IsOver = Type == QEvent::TouchEnd || Type == QEvent::TouchCancel;
    if (!IsOver && Type != QEvent::TouchBegin && Type != QEvent::TouchUpdate)
        return false;
    // The timer lets the window handle the end of the touch first, and drops the call if the
    // window is deleted before.
    if (IsOver && Receiver->isWindowType())
        QTimer::singleShot(0, Receiver, [this, Receiver] { Leave(*Receiver); });
    else if (Receiver->inherits("QQuickControl") && !mTouched.contains(static_cast<QQuickItem *>(Receiver)))
        mTouched.append(static_cast<QQuickItem *>(Receiver));
    return false;
}

void cTouchHoverRule::Leave(QObject &Window)
{
    // The window takes the finger's last place for that of a pointer, and controls where it moved remember it, too.
    QEvent LeaveWindow(QEvent::Leave);
    QCoreApplication::sendEvent(&Window, &LeaveWindow);
    // The list is emptied before the events go out, so that whatever they set off cannot change it
    // under the loop.
    for (const QPointer<QQuickItem> &Control : std::exchange(mTouched, {})) {
        QHoverEvent LeaveControl(QEvent::HoverLeave, QPointF(-1, -1), QPointF());
        if (Control)
            QCoreApplication::sendEvent(Control, &LeaveControl);
    }
}
