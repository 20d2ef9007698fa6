import QtQuick 2.15
import QtQuick.Controls 2.15

/// Restarts the connected unit, after asking.
Button {
    /// The page around the button has some. They may be what the user wants to restart the unit for.
    property bool hasUnappliedChanges: false

    function startupText() {
        const presets = systemManager.sceneManager, number = presets.powerUpSceneNumber
        const preset = presets.sceneBackends.get(number)
        return !preset || !preset.hasData ? ""
             : "\n" + qsTr("Then it recalls preset %1.")
                         .arg(presets.sceneNameBackend.sceneLabelForIndex(number))
    }

    text: qsTr("Restart Unit")
    onClicked: Shell.ask({
        title: qsTr("Restart %1?").arg(systemManager.connectedUnitCaption),
        text: qsTr("Its zones are silent until it has started again.") + startupText()
              + (hasUnappliedChanges || systemManager.mixerConfigDraft.isChanged
                 ? "\n\n" + qsTr("Changes that are not applied are lost.") : ""),
        accept: qsTr("Restart"), reject: qsTr("Cancel"), destructive: true,
        accepted: systemManager.requestUnitRestart
    })
}
