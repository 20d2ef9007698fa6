/*
 * Swallows a window's touch events from the moment one has more than two points until the touch
 * ends, and first sends a cancel that releases what the earlier fingers held.
 */
#include "RestingHand.h"

#include <QCoreApplication>
#include <QTouchEvent>

cRestingHand::cRestingHand(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cRestingHand::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (!Receiver->isWindowType() ||
        (Type != QEvent::TouchBegin && Type != QEvent::TouchUpdate && Type != QEvent::TouchEnd))
        return false;
    const auto &Touch = static_cast<const QTouchEvent &>(*Event);
    if (!mRests && Touch.touchPoints().size() > 2) {
        mRests = true;
        QTouchEvent Cancel(QEvent::TouchCancel, Touch.device(), Touch.modifiers());
        QCoreApplication::sendEvent(Receiver, &Cancel);
    }
    // Read before the end clears it, so that the TouchEnd is refused, too.
    const bool IsRefused = mRests;
    if (Type == QEvent::TouchEnd)
        mRests = false;
    return IsRefused;
}
