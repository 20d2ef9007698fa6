import QtQuick 2.15
import VarrowComponents 1.0

/// What a preset sends when it is recalled.
ExternalMessagePopup {
    id: dialog

    property QtObject presets
    property QtObject preset

    helpPlace: "presets.htm#messages"
    title: qsTr("External control for %1: ").arg(preset.sceneNumber + 1) + preset.name
    longestMIDI: 49
    longestMessage: 1000
    isReadOnly: preset.locked
    onAboutToShow: presets.requestCustomMIDIAndIPForScene(preset.sceneNumber)
    onEntered: presets.setCustomMIDIAndIPForScene(preset.sceneNumber, midi, address, isTCP, port, message)
    leftOfButtons: LockNote { preset: dialog.preset }

    Connections {
        target: dialog.presets
        function onCustomMIDIAndIPReady() {
            dialog.fill(presets.customMIDIForScene, presets.customIPAddressForScene, presets.customIPIsTCPForScene,
                        presets.customIPPortForScene, presets.customIPMessageForScene)
        }
        function onFetchFailed() { dialog.close() }
    }
}
