import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// How the two inputs of a pair are combined.
Panel {
    id: panel

    required property QtObject channel

    title: qsTr("Stereo image")
    contentHeight: column.height
    bottomPadding: Style.smallSpacing

    Column {
        id: column
        width: parent.width

        Choice {
            width: parent.width
            label: panel.title
            labels: [qsTr("L / R"), qsTr("R / L"), qsTr("L -Pol / R"), qsTr("R -Pol / L"), qsTr("Mono"), qsTr("L / L"),
                     qsTr("R / R"), qsTr("M / S")]
            driver: panel.channel.stereoImageModeDriver
        }
        ValueField {
            width: parent.width
            label: qsTr("Width")
            format: "%"
            driver: panel.channel.stereoImageWidthDriver
        }
    }
}
