import QtQuick 2.15
import QtQuick.Controls 2.15

/// Restarts the connected unit, after asking.
Button {
    text: qsTr("Restart Unit")
    onClicked: Shell.ask({
        title: qsTr("Restart %1?").arg(systemManager.connectedUnitCaption),
        text: qsTr("Its zones are silent until it has started again."),
        accept: qsTr("Restart"), reject: qsTr("Cancel"), destructive: true,
        accepted: systemManager.requestUnitRestart
    })
}
