import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// How the unit is, on every page. A click shows more.
Row {
    layoutDirection: Qt.RightToLeft

    UnitHealth { id: health }
    ClockStatus { }
    Repeater {
        model: Array.from(health.all).reverse()

        Button {
            flat: true
            font.weight: Font.Normal
            text: modelData.name
            Accessible.name: modelData.name + ": " + modelData.state
            onClicked: Shell.go("unit", "unit")

            contentItem: StatusItem {
                text: modelData.name
                good: modelData.isGood
                unknown: health.isUnknown
            }
        }
    }
    PortStatus {
        text: qsTr("Tether")
        tab: "tether"
        link: systemManager.coilStatusBackendUnit
        missingSockets: link ? link.missingSockets : ""
    }
    PortStatus {
        readonly property QtObject port: systemManager.portBBackend

        text: qsTr("I/O port")
        tab: "port"
        link: port ? port.coilStatusBackend : null
        missingSockets: port ? port.missingSockets : ""
    }
    UploadStatus { }
}
