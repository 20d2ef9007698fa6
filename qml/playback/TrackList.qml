import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The unit's tracks. Enter plays the present one, 1 and 2 do so on a channel of split mono, Delete deletes it.
RowList {
    id: list

    required property QtObject playback
    readonly property bool canPlay: !playback.currentlyPlayingMaximum && !systemManager.isRunningOffline

    signal deleteWanted(int number)

    /// Somebody else has deleted the track that waits for its cue: Enter would play the next one.
    function chooseNone() { currentIndex = -1 }
    /// The user deletes that track himself.
    function leave(number) {
        if (currentItem && currentItem.number === number)
            currentIndex += currentIndex + 1 < count ? 1 : -1
    }

    model: playback.trackList
    Accessible.name: qsTr("Tracks")

    // Rows move beneath the pointer when somebody else deletes or adds one above.
    UnseenCover {
        id: unseen
        parent: list
        anchors.fill: parent
        z: 1
    }
    Connections {
        target: list.model
        // The model still has the old count.
        function onRowsInserted(parent, first) { if (first < target.count) unseen.cover() }
        function onRowsRemoved(parent, first, last) { if (last + 1 < target.count) unseen.cover() }
    }

    delegate: ItemDelegate {
        id: row

        readonly property int number: model.uniqueIndex

        function play(channel) {
            if (list.canPlay)
                list.playback.startPlayingTrack(channel, row.number)
        }

        width: list.width
        height: 11 * Style.unit
        leftPadding: 2 * Style.unit
        rightPadding: 3 * Style.unit
        focusPolicy: Qt.NoFocus
        highlighted: ListView.isCurrentItem && list.activeFocus
        Accessible.name: model.name
        onClicked: {
            list.currentIndex = index
            list.forceActiveFocus(Qt.MouseFocusReason)
        }
        ListView.onRemove: if (ListView.isCurrentItem) Qt.callLater(list.chooseNone)
        // The list leaves the keyboard with a row that is no longer chosen.
        Keys.enabled: ListView.isCurrentItem
        Keys.onReturnPressed: play(0)
        Keys.onEnterPressed: play(0)
        // Where there is one player, a digit may be meant for the track of that number.
        Keys.onDigit1Pressed: if (list.playback.splitMono) play(0)
        Keys.onDigit2Pressed: if (list.playback.splitMono) play(1)
        Keys.onDeletePressed: list.deleteWanted(row.number)

        contentItem: RowLayout {
            spacing: Style.smallSpacing

            Label {
                Layout.minimumWidth: 7 * Style.unit
                text: row.number
                color: Style.secondaryText
                horizontalAlignment: Text.AlignRight
            }
            TextMetrics {
                // Only one line can be cut in its middle. Of two, the room behind the last word of the first is lost.
                id: fitting
                font: title.font
                text: model.name
                elide: Text.ElideMiddle
                elideWidth: 1.8 * title.width
            }
            Label {
                id: title
                Layout.fillWidth: true
                Layout.leftMargin: Style.unit
                text: fitting.elidedText
                font.pixelSize: Style.valueText
                // The pieces of one ceremony may differ only in the middle of their names.
                wrapMode: Text.Wrap
                maximumLineCount: 2
                elide: Text.ElideRight
            }
            Repeater {
                model: list.playback.splitMono ? [qsTr("Mono 1"), qsTr("Mono 2")] : [qsTr("Play")]

                Button {
                    enabled: list.canPlay
                    focusPolicy: Qt.NoFocus
                    text: modelData
                    onClicked: row.play(index)
                    // Or a double click would play it twice at once.
                    onDoubleClicked: { }
                }
            }
            IconButton {
                focusPolicy: Qt.NoFocus
                icon.name: "close"
                text: qsTr("Delete track %1").arg(row.number)
                onClicked: list.deleteWanted(row.number)
            }
        }
        FocusRing {
            target: list
            anchors.margins: 1
            visible: row.highlighted
        }
    }
}
