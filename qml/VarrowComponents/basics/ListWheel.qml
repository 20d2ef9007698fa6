import QtQuick 2.15

/// Scrolls a list whose rows are chosen by a click. The list stands still at once: while one glides on, a click only stops
/// it, and the row before stays the chosen one.
WheelHandler {
    property Flickable view

    enabled: view.contentHeight > view.height
    onWheel: view.contentY = Math.max(view.originY, Math.min(view.contentY - event.angleDelta.y,
                                                             view.originY + view.contentHeight - view.height))
}
