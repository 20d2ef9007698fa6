import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQml 2.15

/// Channels side by side. A strip is made when it first comes into view, one after another so that the window answers
/// meanwhile, and is used for another channel only if that `replaces` its own; out of view it rests, and does not keep the
/// keyboard.
Flickable {
    id: view

    required property var channels
    /// Makes one strip, which finds `channel`, `isCurrent` and `goBack` in its parent.
    required property Component strip
    /// The chosen one.
    property QtObject current: null
    /// Strips are narrow, and there are as many as fit.
    property bool isNarrow: false
    /// Whether a channel takes over the strip of one that has gone, with the keyboard there.
    property var replaces: (channel, before) => false

    readonly property real stripWidth: !isNarrow ? 26 * Style.unit
        : Math.max(7 * Style.unit, Math.min(14 * Style.unit, Math.floor(width / Math.max(1, shown.count))))

    /// Some strips in view are not made yet.
    readonly property alias isMaking: maker.running
    /// Strips are changing their places.
    property bool isTaking: false
    /// The channel whose strip is under the pointer.
    property QtObject pointed: null
    /// The chosen one that was last brought into view. Unless there is another, who comes back finds the strips in their
    /// places: a quick click on M would silence another channel.
    property QtObject broughtIn: null

    /// Strips come and go with pairs and zones, but the one under the hand stays there, or else the first in view. Where the
    /// strips end, an empty place holds it there until the hand leaves.
    function takeChannels() {
        const next = Array.from(channels), before = Array.from({ length: shown.count }, (none, place) => shown.get(place).channel)
        before.forEach((channel, place) => {
            const heir = !channel || next.includes(channel) ? null : next.find(other => replaces(other, channel))
            if (!heir)
                return
            before[place] = heir
            shown.set(place, { channel: heir })
        })
        const oldWidth = stripWidth, oldX = contentX
        const place = pointed ? before.indexOf(pointed) : Math.floor(oldX / oldWidth)
        // A right half goes into its pair.
        const left = before[place - 1], isInPair = left && left.isStereoLHS && !next.includes(before[place])
        const kept = next.indexOf(isInPair ? left : before[place])

        isTaking = true
        for (let index = before.length - 1; index >= 0; --index) {
            if (next.includes(before[index]))
                continue
            const gone = places.itemAt(index)
            if (gone.hasKeyboard)
                forceActiveFocus()
            // Its meters would look for themselves while all of it is deleted.
            gone.active = false
            shown.remove(index)
        }
        next.forEach((channel, index) => {
            if (index === shown.count || shown.get(index).channel !== channel)
                shown.insert(index, { channel: channel })
        })
        if (shown.count > next.length)
            shown.remove(next.length, shown.count - next.length)

        const x = kept < 0 ? oldX : oldX + kept * stripWidth - place * oldWidth
        scrollTo(x)
        if (pointed && kept >= 0) {
            leftMargin = Math.max(0, -x)
            rightMargin = Math.max(0, x + width - contentWidth)
            contentX = x
        }
        if (pointed)
            pointed = next[kept] || next.find((channel, index) => places.itemAt(index).containsMouse) || null
        isTaking = false
    }
    /// Makes the strips that have come near, as far as a frame's time allows.
    function makeStrips() {
        const start = Date.now()
        for (let place = 0; place < places.count; ++place) {
            const strip = places.itemAt(place)
            if (!strip || strip.active || strip.distance > 1)
                continue
            if (Date.now() - start > 15)
                return
            strip.active = true
        }
        maker.stop()
    }
    function scrollTo(x) {
        leftMargin = rightMargin = 0
        contentX = Math.max(0, Math.min(contentWidth - width, x))
    }
    function closeUp() {
        if (!pointed && leftMargin + rightMargin > 0)
            scrollTo(contentX)
    }
    function showCurrent() {
        const place = Array.from(channels).indexOf(current)
        if (!visible || width <= 0 || place < 0)
            return
        scrollTo(Math.max((place + 1) * stripWidth - width, Math.min(place * stripWidth, contentX)))
        broughtIn = current
    }
    /// Tab leads to the chosen strip: in the first one, whoever has chosen another would change the wrong channel.
    function enterCurrent() {
        showCurrent()
        const place = places.itemAt(Array.from(channels).indexOf(current))
        if (!place)
            return false
        place.active = true
        place.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
        return true
    }

    contentWidth: shown.count * stripWidth
    flickableDirection: Flickable.HorizontalFlick
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    ScrollBar.horizontal: ScrollBar { }
    Accessible.role: Accessible.List
    // No strip has the keyboard, as after a click on the choice of the view or when the wheel has moved one away.
    Keys.onTabPressed: event.accepted = activeFocus && enterCurrent()
    onChannelsChanged: takeChannels()
    onCurrentChanged: {
        // Who comes back has gone on to another channel: no key is meant for the strip by which they left, perhaps out of
        // view now.
        if (!visible)
            focus = true
        // Whoever has chosen it there sees it.
        else if (pointed)
            broughtIn = current
        else
            showCurrent()
    }
    // Between two strips there is none for a moment.
    onPointedChanged: Qt.callLater(closeUp)
    onVisibleChanged: if (current !== broughtIn) showCurrent()
    Component.onCompleted: Qt.callLater(showCurrent)

    // Where all strips fit, the wheel is the page's.
    WheelHandler {
        enabled: view.contentWidth > view.width
        onWheel: view.scrollTo(view.contentX - event.angleDelta.y)
    }
    Timer {
        id: maker
        interval: 1
        repeat: true
        onTriggered: view.makeStrips()
    }
    ListModel { id: shown }
    Repeater {
        id: places
        model: shown

        // Controls keep the pointer to themselves, but not from what they stand on.
        MouseArea {
            id: place

            readonly property QtObject channel: model.channel
            /// How many strips it is to the view. The next one is there for Tab to go on to.
            property int distance: 2
            property alias active: loader.active
            readonly property alias hasKeyboard: loader.activeFocus

            x: index * width
            width: view.stripWidth
            height: view.height - (view.contentWidth > view.width ? 3 * Style.unit : 0)
            visible: distance < 2
            // Without graphics hardware a curve that is wholly clipped would be drawn all the same.
            opacity: distance === 0 ? 1 : 0
            acceptedButtons: Qt.NoButton
            hoverEnabled: true
            onContainsMouseChanged: {
                if (containsMouse)
                    view.pointed = channel
                else if (view.pointed === channel)
                    view.pointed = null
            }
            onDistanceChanged: {
                maker.start()
                if (distance > 0 && hasKeyboard)
                    view.forceActiveFocus()
            }

            Binding on distance {
                // While strips change their places, none leaves the view only for that moment.
                when: !view.isTaking
                restoreMode: Binding.RestoreNone
                value: Math.max(0, Math.min(2, 1 + Math.floor(Math.max(view.contentX - x - width, x - view.contentX - view.width) / width)))
            }
            Loader {
                id: loader

                readonly property QtObject channel: place.channel
                readonly property bool isCurrent: channel === view.current

                /// Shift+Tab leads back to where the channel was chosen.
                function goBack() { view.nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason) }

                anchors.fill: parent
                active: false
                sourceComponent: view.strip
            }
        }
    }
}
