import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// The sources of a zone on its strip, with the one that is heard. A tap on a name switches to it.
Control {
    id: sources

    property QtObject channel
    readonly property QtObject selector: channel.sourceSelector
    readonly property int current: selector.currentSource
    /// The present source comes into view when the pointer leaves: others have chosen it, or the wheel has moved it away.
    property bool isCurrentDue: false

    /// The selector's page is wanted.
    signal opened()

    function showCurrent() {
        isCurrentDue = hovered
        if (!hovered)
            list.positionViewAtIndex(current, ListView.Contain)
    }

    hoverEnabled: true
    background: Rectangle { radius: Style.radius; color: Style.well; visible: list.count > 0 }
    onCurrentChanged: showCurrent()
    // A finger that lifts leaves the list where it has scrolled to.
    onHoveredChanged: if (isCurrentDue) showCurrent()

    ListView {
        id: list
        anchors.fill: parent
        model: sources.selector.sourcesList
        // When others change the list, the keyboard goes to no other source.
        currentIndex: -1
        keyNavigationEnabled: false
        interactive: contentHeight > height
        clip: interactive
        boundsBehavior: Flickable.StopAtBounds
        snapMode: ListView.SnapToItem
        onCountChanged: Qt.callLater(sources.showCurrent)
        onMovementStarted: sources.isCurrentDue = !dragging
        // Says that there are more. Clicks are for the sources.
        ScrollBar.vertical: ScrollBar { interactive: false }

        delegate: SourceButton {
            // Beside the scroll bar.
            width: list.width - (list.interactive ? 2 * Style.unit : 0)
            height: Style.touchSize
            topInset: 1
            bottomInset: 1
            horizontalPadding: 1
            selector: sources.selector
            source: qtObject
            place: index
            text: source && source.name.trim() || String(place + 1)
            font { family: Style.narrowFamily; pixelSize: Style.smallText }
            Accessible.name: qsTr("%1 in ").arg(text) + sources.channel.numberedName
        }
    }
    StripLink {
        anchors.fill: parent
        visible: list.count === 0
        text: qsTr("Plays its mix")
        isEmpty: true
        Accessible.name: qsTr("Sources of %1").arg(sources.channel.numberedName)
        onClicked: sources.opened()
    }
    // Others change the list beneath the pointer.
    UnseenCover { id: unseen; anchors.fill: parent }
    Connections {
        target: list.model
        function onRowsInserted() { unseen.cover() }
        function onRowsRemoved() { unseen.cover() }
    }
}
