import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import VarrowEnums 1.0

/// What one of the unit's players plays.
RowLayout {
    id: row

    property QtObject slot
    property bool splitMono: false
    readonly property bool isPlaying: slot.playState === Playback.Playing
    readonly property bool isIdle: slot.playState === Playback.Idle

    spacing: 0

    Label {
        visible: row.splitMono && !row.isIdle
        rightPadding: Style.smallSpacing
        text: qsTr("Mono %1").arg(row.slot.channel + 1)
        color: Style.secondaryText
    }
    Label {
        Layout.fillWidth: true
        text: row.isIdle ? qsTr("Idle") : row.slot.track + ": " + row.slot.name
        color: row.isIdle ? Style.secondaryText : row.isPlaying ? Style.accent : Style.text
        elide: Text.ElideMiddle
    }
    // A click leaves the keyboard with the tracks. It would come back here with the next one, and Enter would silence that.
    IconButton {
        enabled: !row.isIdle
        focusPolicy: Qt.TabFocus
        icon.name: row.isPlaying || row.isIdle ? "pause" : "playback"
        text: row.isPlaying || row.isIdle ? qsTr("Pause") : qsTr("Resume")
        onClicked: row.slot.playPause()
    }
    IconButton {
        enabled: !row.isIdle
        focusPolicy: Qt.TabFocus
        icon.name: "stop"
        text: qsTr("Stop")
        onClicked: row.slot.stop()
    }
}
