import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Audio files on their way to the unit.
Button {
    id: status

    readonly property QtObject playback: systemManager.audioPlaybackBackend
    readonly property real progress: playback ? playback.fileProgress : 0

    visible: playback !== null && playback.uploadingFiles
    flat: true
    text: !playback || playback.filesRemaining === 0 ? qsTr("Uploading 1 file")
                                                     : qsTr("Uploading %1 files").arg(playback.filesRemaining + 1)
    onClicked: Shell.go("playback", "tracks")

    contentItem: Row {
        spacing: Style.smallSpacing

        Label {
            anchors.verticalCenter: parent.verticalCenter
            text: status.text
            font.weight: Font.Normal
        }
        ProgressBar {
            anchors.verticalCenter: parent.verticalCenter
            width: 16 * Style.unit
            value: status.progress
        }
    }
}
