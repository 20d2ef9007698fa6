import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Edits one event of the schedule. The unit hears nothing of it before OK.
PageDialog {
    id: dialog

    enum Kind { Preset, Track, Email }

    required property QtObject schedule
    readonly property QtObject playback: systemManager.audioPlaybackBackend

    property int number: 0
    /// The event when the dialog opened: it may happen meanwhile, or somebody else may change it.
    property var seen
    property int kind: ScheduledEventDialog.Preset
    property var days: Array(7).fill(false)
    /// The preset and the track are -1 until one is chosen.
    property int scene: -1
    property int track: -1

    readonly property bool isPreset: kind === ScheduledEventDialog.Preset
    readonly property bool isTrack: kind === ScheduledEventDialog.Track
    /// Tracks that an offline unit lacks may be on the one in the rack, for which its events are.
    readonly property bool hasTrack: track > 0 && (systemManager.isRunningOffline || playback.trackNameBackend.has(track))
    /// An empty preset may still be stored before the event's hour comes.
    readonly property bool isEmptyPreset: isPreset && scene >= 0 && !systemManager.sceneManager.sceneBackends.get(scene).hasData
    /// What keeps an active event from ever happening.
    readonly property string missing: !active.checked ? ""
                                    : isPreset && scene < 0 ? qsTr("Choose a preset.")
                                    : isTrack && !hasTrack ? qsTr("Choose a track.")
                                    : !days.includes(true) ? qsTr("Choose at least one day.") : ""

    function edit(event) {
        number = event.eventNumber
        seen = event.present()
        // Whoever fills an empty event wants it to happen.
        active.checked = event.isActive || event.eventDescription === ""
        once.value = event.isOnce
        days = [event.monday, event.tuesday, event.wednesday, event.thursday, event.friday, event.saturday, event.sunday]
        time.show(event)
        scene = event.sceneNumber
        track = event.trackNumber
        channel.value = event.trackChannel
        kind = event.emailLogs ? ScheduledEventDialog.Email : track >= 0 ? ScheduledEventDialog.Track : ScheduledEventDialog.Preset
        open()
    }

    showsChannels: false
    title: qsTr("Event %1").arg(number + 1)
    acceptable: time.isValid && missing === ""
    onAccepted: schedule.updateEvent(number, active.checked, once.value, ...days, isPreset ? scene : -1,
                                     isTrack ? track : -1, channel.value, !isPreset && !isTrack,
                                     time.hour, time.minute, time.second, seen)

    Connections {
        target: dialog.schedule
        function onSceneSelected(sceneNumber) { dialog.scene = sceneNumber }
        function onTrackSelected(trackNumber) { dialog.track = trackNumber }
    }

    RowLayout {
        width: parent.width

        CheckBox {
            id: active
            Layout.fillWidth: true
            text: qsTr("Active")
        }
        Choice {
            id: once
            label: qsTr("How often")
            labels: [qsTr("Repeat"), qsTr("Once")]
            asButtons: true
            onActivated: once.value = value
        }
    }
    Choice {
        width: parent.width
        label: qsTr("What happens")
        labels: [qsTr("Preset"), qsTr("Track"), qsTr("Email Logs")]
        asButtons: true
        value: dialog.kind
        onActivated: dialog.kind = value
    }
    RowLayout {
        width: parent.width
        height: Style.touchSize
        spacing: Style.smallSpacing

        Button {
            Layout.fillWidth: true
            visible: dialog.isPreset
            text: dialog.scene < 0 ? qsTr("Choose a preset...")
                                   : systemManager.sceneManager.sceneNameBackend.sceneLabelForIndex(dialog.scene)
            onClicked: Shell.pick(dialog.schedule.createSceneGridSelection(dialog.scene))
        }
        Button {
            Layout.fillWidth: true
            visible: dialog.isTrack
            text: dialog.track < 0 ? qsTr("Choose a track...")
                                   : dialog.playback.trackNameBackend.labelForUniqueIndex(dialog.track)
            onClicked: Shell.pick(dialog.schedule.createTrackGridSelection(dialog.track))
        }
        Choice {
            id: channel
            visible: dialog.isTrack && dialog.playback.splitMono
            label: qsTr("Channel")
            labels: [qsTr("Mono 1"), qsTr("Mono 2")]
            asButtons: true
            onActivated: channel.value = value
        }
        Label {
            Layout.fillWidth: true
            visible: !dialog.isPreset && !dialog.isTrack
            text: qsTr("Needs the email settings under Configure.")
            color: Style.secondaryText
        }
    }
    TimeEntry { id: time }
    RowLayout {
        width: parent.width
        spacing: Style.unit

        Repeater {
            model: [qsTr("Mo"), qsTr("Tu"), qsTr("We"), qsTr("Th"), qsTr("Fr"), qsTr("Sa"), qsTr("Su")]

            Button {
                Layout.fillWidth: true
                Layout.preferredWidth: Style.touchSize
                text: modelData
                checked: dialog.days[index]
                Spoken.role: Accessible.CheckBox
                Spoken.checked: checked
                onClicked: dialog.days = dialog.days.map((isSet, day) => day === index ? !isSet : isSet)
            }
        }
    }
    Label {
        // Keeps its room when it is empty, so that the days stay under the pointer.
        width: parent.width
        height: 4 * Style.unit
        text: !active.checked ? qsTr("Tick Active to have it run.")
            : dialog.missing || (dialog.isEmptyPreset ? qsTr("This preset is empty.")
                               : once.value ? qsTr("Only the next time.") : "")
        color: Style.warning
    }
}
