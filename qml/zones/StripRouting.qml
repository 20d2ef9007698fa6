import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The priority inputs of a zone with what they do to it, and its outputs, on its strip. Each keeps its place.
Column {
    id: routing

    property QtObject channel

    signal opened(string block)

    Row {
        id: priorities

        readonly property var inputs: [routing.channel.priorityInput1, routing.channel.priorityInput2]

        width: parent.width
        height: 6 * Style.unit

        Repeater {
            model: 2

            StripLink {
                readonly property QtObject input: priorities.inputs[index]

                width: priorities.width / (priorities.inputs[1 - index] ? 2 : 1)
                height: priorities.height
                bottomPadding: Style.unit
                visible: input !== null
                text: input ? (priorities.inputs[1 - index] ? "" : qsTr("P%1: ").arg(index + 1)) + input.name : ""
                Accessible.name: qsTr("Priority input %1 of %2").arg(index + 1).arg(routing.channel.numberedName)
                onClicked: routing.opened("priority")

                LevelMeter {
                    anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 1 }
                    height: Style.unit + 1
                    orientation: Qt.Horizontal
                    reduction: true
                    driver: parent.input ? routing.channel["priorityInput" + (index + 1) + "MeterGRDriver"] : null
                }
            }
        }
    }
    StripLink {
        readonly property var outputs: routing.channel.stripOutputs

        width: parent.width
        height: 8 * Style.unit
        isEmpty: outputs.length === 0
        text: isEmpty ? qsTr("No output")
            : outputs.length <= 2 ? outputs.join("\n") : outputs[0] + "\n" + qsTr("+ %1 more").arg(outputs.length - 1)
        Accessible.name: qsTr("Outputs of %1").arg(routing.channel.numberedName)
        ToolTip.visible: hovered && !isEmpty
        ToolTip.text: hovered ? [routing.channel, routing.channel.stereoRHSBackend].filter(Boolean)
                                .map(zone => zone.zoneOutputTargets().join("\n")).join("\n") : ""
        onClicked: routing.opened("outputs")
    }
}
