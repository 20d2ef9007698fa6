import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Whether the expanders on the Tether port are in sync and complete, while there are any or should be.
Button {
    id: status

    readonly property QtObject link: systemManager.coilStatusBackendUnit

    visible: link !== null && (link.hasConnections || (link.lacksPatchedSocket && !systemManager.isRunningOffline))
    flat: true
    font.weight: Font.Normal
    text: qsTr("Tether")
    Accessible.name: qsTr("Tether status")
    onClicked: Shell.go("configure", "tether")

    contentItem: StatusItem {
        text: status.text
        good: status.link !== null && status.link.connectionsStatusGood
    }
}
