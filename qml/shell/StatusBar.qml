import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// How the unit is, on every page. A click shows more.
Row {
    layoutDirection: Qt.RightToLeft

    ClockStatus { }
    Repeater {
        model: [
            [qsTr("Audio sync"), systemManager.audioSyncLockDriver !== null && systemManager.audioSyncLockDriver.value],
            [qsTr("Power supply 2"), systemManager.psu2Good],
            [qsTr("Power supply 1"), systemManager.psu1Good]
        ]
        Button {
            flat: true
            font.weight: Font.Normal
            text: modelData[0]
            onClicked: Shell.go("unit", "unit")

            contentItem: StatusItem {
                text: modelData[0]
                good: modelData[1]
                unknown: systemManager.isRunningOffline
            }
        }
    }
    ExpanderStatus { }
    UploadStatus { }
}
