import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Where a zone comes out: a row for the whole and one for each way of its crossover, for both halves of a pair.
BlockForm {
    id: form

    required property QtObject channel

    Repeater {
        // A count, so that a button keeps the keyboard when the zone changes.
        model: form.channel.stereoRHSBackend ? 2 : 1

        Box {
            id: half

            readonly property QtObject zone: index === 1 && form.channel.stereoRHSBackend || form.channel
            property var names: []
            property var targets: []
            property var polarities: []
            property var missing: []

            function read() {
                names = zone.zoneOutputs()
                targets = zone.zoneOutputTargets()
                polarities = zone.zoneOutputPolarityDrivers()
                missing = zone.missingZoneOutputs()
            }

            width: parent.width
            title: !form.channel.isStereoLHS ? qsTr("Outputs") : index === 0 ? qsTr("Left") : qsTr("Right")
            onZoneChanged: read()

            Connections {
                target: half.zone
                function onOutputChangedSignal() { half.read() }
            }
            Repeater {
                model: half.targets.length

                Column {
                    id: output

                    readonly property string name: (half.names[index] || "") + (form.channel.isStereoLHS ? " " + half.title : "")

                    width: parent.width

                    RowLayout {
                        width: parent.width
                        spacing: Style.smallSpacing

                        Label {
                            Layout.preferredWidth: 22 * Style.unit
                            text: index === 0 ? half.names[0] || "" : qsTr("X%1  %2").arg(index).arg(half.names[index] || "")
                            color: Style.secondaryText
                        }
                        PatchButton {
                            Layout.fillWidth: true
                            name: qsTr("Patch %1").arg(output.name)
                            text: half.targets[index] || ""
                            onClicked: Shell.pick(half.zone.createZoneOutputRoutingGridSelection(index))
                        }
                        Item {
                            implicitWidth: polarity.width
                            implicitHeight: polarity.height

                            ToggleSwitch {
                                id: polarity
                                text: qsTr("Invert")
                                Accessible.name: qsTr("Invert %1").arg(output.name)
                                driver: half.polarities[index] || null
                            }
                        }
                    }
                    Remark {
                        leftPadding: 22 * Style.unit + Style.smallSpacing
                        visible: Boolean(half.missing[index])
                        text: qsTr("The expander or card with %1 is not connected.").arg(half.missing[index])
                    }
                }
            }
        }
    }
}
