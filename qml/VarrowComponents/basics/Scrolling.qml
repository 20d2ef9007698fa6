pragma Singleton
import QtQuick 2.15

/// Brings things into view. The window does that for whatever gets the keyboard, so no page has to.
///
/// Nothing moves under the pointer: a second click would hit something else. That is why a RowList doesn't follow its
/// current row (`highlightFollowsCurrentItem`); keys bring it into view all the same.
QtObject {
    /// What Tab reaches around an item, or null: a page has the keyboard only until one of its controls takes it.
    function controlOf(item) {
        while (item && !item.activeFocusOnTab)
            item = item.parent
        return item
    }
    /// Scrolls everything around the item, each no further than it takes.
    function reveal(item) {
        for (let view = item.parent; view; view = view.parent) {
            if (!(view instanceof Flickable))
                continue
            const place = item.mapToItem(view.contentItem, 0, 0)
            if (view.contentWidth > view.width && item.width < view.width)
                view.contentX = offset(view.contentX, view.width, view.originX, view.contentWidth, place.x, item.width)
            if (view.contentHeight > view.height && item.height < view.height)
                view.contentY = offset(view.contentY, view.height, view.originY, view.contentHeight, place.y, item.height)
        }
    }
    /// What arrows, Page, Home and End do in a list.
    function turn(list, event) {
        const page = Math.max(1, Math.floor(list.height / (list.contentHeight / list.count)) - 1)
        const rows = { [Qt.Key_Up]: -1, [Qt.Key_Down]: 1, [Qt.Key_PageUp]: -page, [Qt.Key_PageDown]: page,
                       [Qt.Key_Home]: -list.count, [Qt.Key_End]: list.count }[event.key]
        if (rows === undefined || list.count === 0)
            return
        event.accepted = true
        list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + rows))
        list.positionViewAtIndex(list.currentIndex, ListView.Contain)
    }
    function offset(present, viewSize, origin, contentSize, start, size) {
        if (start >= present && start + size <= present + viewSize)
            return present
        const margin = Math.min(Style.panelGap, (viewSize - size) / 2)
        const wanted = start < present ? start - margin : start + size + margin - viewSize
        return Math.max(origin, Math.min(origin + contentSize - viewSize, wanted))
    }
}
