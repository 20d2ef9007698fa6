/*
 * Looks at mouse events on their way to child items and turns the chosen ones into signals.
 */
#include "DoubleClickThief.h"

#include <QMouseEvent>

cDoubleClickThief::cDoubleClickThief(QQuickItem *Parent) : QQuickItem(Parent)
{
    // Without this flag Qt does not call childMouseEventFilter.
    setFiltersChildMouseEvents(true);
}

bool cDoubleClickThief::childMouseEventFilter(QQuickItem *, QEvent *Event)
{
    const auto IsRightClick = [&] {
        return mStealRightClick && static_cast<QMouseEvent *>(Event)->button() == Qt::RightButton;
    };
    switch (Event->type()) {
    case QEvent::MouseButtonPress:
        // The press is held back like the release, so that the child sees neither half of the
        // click. The signal waits for the release.
        return IsRightClick();
    case QEvent::MouseButtonRelease:
        if (!IsRightClick())
            return false;
        emit rightMouseClicked();
        return true;
    case QEvent::MouseButtonDblClick:
        if (mStealDoubleClick)
            emit doubleClicked();
        return mStealDoubleClick;
    default:
        return false;
    }
}
