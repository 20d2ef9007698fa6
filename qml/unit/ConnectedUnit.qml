import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import VarrowEnums 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The connected unit itself.
Form {
    id: page

    readonly property bool mayConfigure: systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION)

    function restart() {
        Shell.ask({
            title: qsTr("Restart %1?").arg(systemManager.connectedUnitName),
            text: qsTr("Its zones are silent until it has started again."),
            accept: qsTr("Restart"), reject: qsTr("Cancel"), destructive: true,
            accepted: systemManager.requestUnitRestart
        })
    }

    Panel {
        width: parent.width
        title: qsTr("Health")

        Column {
            width: parent.width

            Fact {
                width: parent.width
                label: qsTr("Audio sync")
                StatusItem {
                    good: systemManager.audioSyncLockDriver !== null && systemManager.audioSyncLockDriver.value
                    unknown: systemManager.isRunningOffline
                    text: unknown ? qsTr("offline") : good ? qsTr("locked") : qsTr("not locked")
                }
            }
            Fact {
                width: parent.width
                label: qsTr("Clock source")
                Choice {
                    enabled: page.mayConfigure
                    driver: systemManager.clockSourceSelectorDriver
                    labels: [0, 1, 2, 3].map(source => qsTr("Source %1").arg(source))
                    label: qsTr("Clock source")
                }
            }
        }
    }
    Panel {
        width: parent.width
        title: qsTr("Maintenance")

        Button {
            enabled: page.mayConfigure
            text: qsTr("Restart Unit")
            onClicked: page.restart()
        }
    }
}
