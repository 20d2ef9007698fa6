import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The track that a preset starts when it is recalled.
PageDialog {
    id: dialog

    property QtObject presets
    property QtObject preset

    readonly property QtObject playback: systemManager.audioPlaybackBackend
    /// -1 until the unit has told it, 0 for none.
    property int track: -1

    showsChannels: false
    helpPlace: "presets.htm#track"
    title: qsTr("Playback for %1: ").arg(preset.sceneNumber + 1) + preset.name
    acceptable: track >= 0 && !preset.locked
    onAboutToShow: presets.requestPlaybackInfoForScene(preset.sceneNumber)
    onAccepted: presets.setPlaybackInfoForScene(preset.sceneNumber, track, channel.value)
    leftOfButtons: LockNote { preset: dialog.preset }

    Connections {
        target: dialog.presets
        function onPlaybackInfoReady() {
            dialog.track = presets.playbackTrackForScene
            channel.value = presets.playbackChannelForScene
        }
        function onTrackPopupSelectedItem(selected) { dialog.track = selected }
        function onFetchFailed() { dialog.close() }
    }
    Label {
        width: parent.width
        visible: dialog.playback.trackList.count === 0
        text: qsTr("No tracks yet. Upload some under Playback.")
        color: Style.secondaryText
        wrapMode: Text.Wrap
    }
    Button {
        width: parent.width
        enabled: dialog.acceptable && (dialog.track > 0 || dialog.playback.trackList.count > 0)
        text: dialog.track < 0 ? "" : dialog.track === 0 ? qsTr("None")
                                    : dialog.playback.trackNameBackend.labelForUniqueIndex(dialog.track)
        Accessible.name: qsTr("Choose track")
        Accessible.description: text
        onClicked: Shell.pick(dialog.presets.createTrackGridSelection())
    }
    Choice {
        id: channel
        width: parent.width
        visible: dialog.playback.splitMono
        enabled: dialog.acceptable && dialog.track > 0
        asButtons: true
        label: qsTr("Channel")
        labels: [qsTr("Mono 1"), qsTr("Mono 2")]
        onActivated: channel.value = value
    }
}
