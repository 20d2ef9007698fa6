#include "ScrollRule.h"

#include <private/qquickitemview_p.h>
#include <private/qquickwindow_p.h>

namespace {

bool IsDragged(const QQuickItem *Item)
{
    const auto *View = qobject_cast<const QQuickFlickable *>(Item);
    return Item && ((View && View->isDragging()) || IsDragged(Item->parentItem()));
}

/// Not a button in the row: that acts at once.
bool IsOverRow(QQuickWindow *Window)
{
    const auto &Hovered = QQuickWindowPrivate::get(Window)->hoverItems;
    return !Hovered.isEmpty() && Hovered.first()->inherits("QQuickItemDelegate");
}

} // namespace

cScrollRule::cScrollRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cScrollRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Wheel && Receiver->inherits("QQuickItemView"))
        mRolled = static_cast<QQuickItem *>(Receiver);
    if (auto *Window = qobject_cast<QQuickWindow *>(Receiver); Window && Type == QEvent::MouseButtonPress && mRolled) {
        auto *List = static_cast<QQuickItemView *>(std::exchange(mRolled, nullptr).data());
        if (IsOverRow(Window))
            List->cancelFlick();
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
