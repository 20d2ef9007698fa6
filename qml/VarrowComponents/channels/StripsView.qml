import QtQuick 2.15
import QtQuick.Controls 2.15

/// Channels side by side. A strip is made when it first comes into view, one after another so that the window answers
/// meanwhile, and is never used for another channel; out of view it rests, and does not keep the keyboard.
Flickable {
    id: view

    required property var channels
    /// Of one strip, which finds `channel` and `isCurrent` in its parent.
    required property Component strip
    /// A place among the channels.
    property int current: 0
    /// As many as fit.
    property bool isNarrow: false

    readonly property real stripWidth: !isNarrow ? 26 * Style.unit
        : Math.max(7 * Style.unit, Math.min(14 * Style.unit, Math.floor(width / channels.length)))

    /// Not all that are in view are there yet.
    readonly property alias isMaking: maker.running

    /// Those that have come near, for a frame's time.
    function makeStrips() {
        const start = Date.now()
        for (let place = 0; place < places.count; ++place) {
            const strip = places.itemAt(place)
            if (!strip || strip.active || !strip.isNear)
                continue
            if (Date.now() - start > 15)
                return
            strip.active = true
        }
        maker.stop()
    }
    function scrollTo(x) {
        contentX = Math.max(0, Math.min(contentWidth - width, x))
    }
    function showCurrent() {
        if (visible && width > 0)
            scrollTo(Math.max((current + 1) * stripWidth - width, Math.min(current * stripWidth, contentX)))
    }

    contentWidth: channels.length * stripWidth
    flickableDirection: Flickable.HorizontalFlick
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    ScrollBar.horizontal: ScrollBar { }
    Accessible.role: Accessible.List
    onCurrentChanged: {
        // Whoever has chosen it there sees it.
        if (!hand.hovered)
            showCurrent()
    }
    onVisibleChanged: showCurrent()
    Component.onCompleted: Qt.callLater(showCurrent)

    HoverHandler { id: hand }
    WheelHandler {
        onWheel: view.scrollTo(view.contentX - event.angleDelta.y)
    }
    Timer {
        id: maker
        interval: 1
        repeat: true
        onTriggered: view.makeStrips()
    }
    Repeater {
        id: places
        model: view.channels

        Loader {
            readonly property QtObject channel: modelData
            readonly property bool isCurrent: index === view.current
            readonly property bool isInView: x + width > view.contentX && x < view.contentX + view.width
            // One more on each side, for Tab to go on to.
            readonly property bool isNear: x + 2 * width > view.contentX && x - width < view.contentX + view.width

            x: index * width
            width: view.stripWidth
            height: view.height - (view.contentWidth > view.width ? 3 * Style.unit : 0)
            visible: isNear
            // Without graphics hardware a curve that is wholly clipped would be drawn all the same.
            opacity: isInView ? 1 : 0
            active: false
            sourceComponent: view.strip
            onIsNearChanged: maker.start()
            Component.onCompleted: maker.start()
            onIsInViewChanged: {
                if (!isInView && activeFocus)
                    view.forceActiveFocus()
            }
        }
    }
}
