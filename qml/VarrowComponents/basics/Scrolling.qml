pragma Singleton
import QtQuick 2.15

/// Brings things into view. The window does that for whatever gets the keyboard, so no page has to.
QtObject {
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
    function offset(present, viewSize, origin, contentSize, start, size) {
        if (start >= present && start + size <= present + viewSize)
            return present
        const margin = Math.min(Style.panelGap, (viewSize - size) / 2)
        const wanted = start < present ? start - margin : start + size + margin - viewSize
        return Math.max(origin, Math.min(origin + contentSize - viewSize, wanted))
    }
}
