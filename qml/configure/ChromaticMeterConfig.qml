import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Which colour the status panel's meter has at which level, the loudest first.
Box {
    id: box

    readonly property QtObject meter: systemManager.chromaticMeterBackend

    title: qsTr("Chromatic Metering")
    tools: [
        Step { name: qsTr("Status Panel Meter"); colour: box.meter.currentStatus; nameWidth: 32 * Style.unit },
        Button {
            text: qsTr("Reset to defaults")
            Accessible.name: qsTr("Reset colours to defaults")
            onClicked: Shell.ask({ title: qsTr("Reset the levels and colours?"),
                                   accept: qsTr("Reset"), reject: qsTr("Cancel"), destructive: true,
                                   accepted: box.meter.reset })
        }
    ]

    component Step: Row {
        property string name
        property real nameWidth: 40 * Style.unit
        property color colour

        height: Style.touchSize
        spacing: Style.panelGap

        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: 5 * Style.unit
            height: width
            radius: width / 2
            color: parent.colour
            border.color: Style.strongBorder
        }
        Label {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.nameWidth
            text: parent.name
        }
    }

    Column {
        MeterWatch {
            onIsSeenChanged: {
                // A unit that has gone can't be told to stop.
                if (systemManager.connectedToUnit)
                    box.meter.currentStatusUpdatesActive = isSeen
            }
        }
        Step { name: qsTr("Peak"); colour: "red"; height: 7 * Style.unit }
        Repeater {
            model: box.meter.steps

            Step {
                id: row

                readonly property QtObject step: modelData

                name: step.label
                colour: step.rgbColour

                ValueField {
                    format: "preamp"
                    exponent: 256 * box.meter.analogueAlignmentdB
                    driver: row.step.levelDriver
                    Accessible.name: row.name
                }
                Choice {
                    width: 38 * Style.unit
                    label: qsTr("Colour of %1").arg(row.name)
                    labels: box.meter.mappedColourLabels
                    value: row.step.mappedColour
                    onActivated: row.step.mappedColour = value
                }
                Choice {
                    asButtons: true
                    label: qsTr("Intensity of %1").arg(row.name)
                    labels: [qsTr("Fixed"), qsTr("Variable 1"), qsTr("Variable 2")]
                    driver: row.step.intensityDriver
                }
            }
        }
        Step { name: qsTr("Inactive"); colour: "black"; height: 7 * Style.unit }
    }
}
