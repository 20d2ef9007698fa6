#include "ScrollRule.h"

#include <private/qquickflickable_p.h>

cScrollRule::cScrollRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cScrollRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    if ((Event->type() != QEvent::TouchUpdate && Event->type() != QEvent::TouchEnd) ||
        !Receiver->inherits("QQuickAbstractButton"))
        return false;
    auto *Button = static_cast<QQuickItem *>(Receiver);
    for (const QQuickItem *Item = Button->parentItem(); Item; Item = Item->parentItem()) {
        const auto *View = qobject_cast<const QQuickFlickable *>(Item);
        if (View && View->isDragging()) {
            Button->ungrabTouchPoints();
            return true;
        }
    }
    return false;
}
