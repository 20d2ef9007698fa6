import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// How the unit is, on every page.
Item {
    id: bar

    Row {
        anchors.right: parent.right
        anchors.rightMargin: Style.panelGap
        anchors.verticalCenter: parent.verticalCenter
        spacing: Style.largeSpacing

        StatusItem {
            text: qsTr("Audio sync")
            unknown: systemManager.isRunningOffline
            good: systemManager.audioSyncLockDriver !== null && systemManager.audioSyncLockDriver.value
        }
    }
}
