import QtQuick 2.15

/// The areas of the rail and their pages. A page is one line here, once it works; an area shows once it has a page.
///
/// A page exists only while a unit is connected, unless its line says `needsUnit: false`. What not every unit
/// has names the flag of the system manager that it `needs`.
QtObject {
    readonly property var all: [
        { id: "presets", name: qsTr("Presets"), key: "Ctrl+1", tabs: [
            { id: "presets", name: qsTr("Presets"), page: "SceneManager.qml" },
            { id: "schedule", name: qsTr("Schedule"), page: "ScheduledEvents.qml" },
            { id: "crossfades", name: qsTr("Crossfades"), page: "SceneCrossfade.qml" },
        ] },
        { id: "inputs", name: qsTr("Inputs"), key: "Ctrl+2", tabs: [
            { id: "channels", name: qsTr("Channels"), page: "InputsForm.qml" },
            { id: "mixers", name: qsTr("Mic mixers"), page: "AMMManager.qml" },
            { id: "direct", name: qsTr("Direct outputs"), page: "DirectOutForm.qml" },
        ] },
        { id: "zones", name: qsTr("Zones"), key: "Ctrl+3", tabs: [
            { id: "zones", name: qsTr("Zones"), page: "ZonesForm.qml" },
        ] },
        { id: "groups", name: qsTr("Groups"), key: "Ctrl+4", tabs: [
            { id: "groups", name: qsTr("Groups"), page: "GroupStrips.qml" },
        ] },
        { id: "routing", name: qsTr("Routing"), key: "Ctrl+5", tabs: [
            { id: "patch", name: qsTr("Patch"), page: "IOForm.qml" },
            { id: "assign", name: qsTr("Assign"), page: "AssignsForm.qml" },
        ] },
        { id: "playback", name: qsTr("Playback"), key: "Ctrl+6", tabs: [
            { id: "tracks", name: qsTr("Tracks"), page: "AudioPlayback.qml" },
        ] },
        { id: "controllers", name: qsTr("Controllers"), key: "Ctrl+7", tabs: [
            { id: "controllers", name: qsTr("Controllers"), page: "IPControllers.qml" },
        ] },
        { id: "tools", name: qsTr("Tools"), key: "Ctrl+8", tabs: [
            { id: "analyser", name: qsTr("Analyser"), page: "RTAForm.qml" },
            { id: "generators", name: qsTr("Signal generators"), page: "SignalGenerator.qml" },
        ] },
        { id: "configure", name: qsTr("Configure"), key: "Ctrl+9", tabs: [
            { id: "configuration", name: qsTr("Configuration"), page: "UnitConfigManagement.qml" },
            { id: "channels", name: qsTr("Channels"), page: "MixerConfig.qml" },
            { id: "users", name: qsTr("Users"), page: "UserManagement.qml" },
            { id: "time", name: qsTr("Time"), page: "UnitTimeManagement.qml" },
            { id: "external", name: qsTr("External control"), page: "MIDIManagement.qml" },
            { id: "port", name: qsTr("I/O port"), page: "IOPortManagement.qml" },
            { id: "tether", name: qsTr("Tether"), page: "TetherStatus.qml", needs: "connectedUnitSupportsTether" },
            { id: "metering", name: qsTr("Metering"), page: "MeteringForm.qml" },
            { id: "libraries", name: qsTr("Libraries"), page: "ManageLibraries.qml", needsUnit: false },
        ] },
        { id: "unit", name: qsTr("Unit"), key: "Ctrl+0", tabs: [
            { id: "unit", name: qsTr("Unit"), page: "UnitForm.qml", needsUnit: false },
            { id: "log", name: qsTr("Event log"), page: "EventLog.qml", needsUnit: false },
        ] },
    ]
}
