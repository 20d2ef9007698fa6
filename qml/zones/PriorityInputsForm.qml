import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The two inputs that duck what else a zone plays.
BlockForm {
    id: form

    required property QtObject channel

    Repeater {
        model: 2

        Box {
            id: priority

            readonly property QtObject input: index === 0 ? form.channel.priorityInput1 : form.channel.priorityInput2
            readonly property QtObject reduction: index === 0 ? form.channel.priorityInput1MeterGRDriver
                                                              : form.channel.priorityInput2MeterGRDriver

            width: parent.width
            title: qsTr("Priority Input %1").arg(index + 1)

            RowLayout {
                width: parent.width
                spacing: Style.panelGap

                PatchButton {
                    Layout.fillWidth: true
                    name: qsTr("Choose %1").arg(priority.title)
                    text: priority.input ? priority.input.numberedName : qsTr("Unassigned")
                    onClicked: Shell.pick(form.channel.createPriorityInputGridSelection(index))
                }
                Ducking {
                    Layout.preferredWidth: 60 * Style.unit
                    driver: priority.input ? priority.reduction : null
                }
                Button {
                    enabled: priority.input !== null
                    text: qsTr("Settings...")
                    Accessible.name: qsTr("Settings of %1").arg(priority.title)
                    onClicked: {
                        settings.input = priority.input
                        settings.reduction = priority.reduction
                        settings.open()
                    }
                }
            }
        }
    }
    Remark { text: qsTr("A priority input lowers all else here. Add it to the Mix, too, to hear it.") }

    PageDialog {
        id: settings

        property QtObject input: null
        property QtObject reduction: null

        title: input ? qsTr("%1 as Priority Input").arg(input.numberedName) : ""
        acceptText: qsTr("Close")
        rejectText: ""

        Loader {
            width: parent.width
            active: settings.input !== null
            sourceComponent: ConfigurePriorityInputForm { channel: settings.input }
        }
        Ducking {
            width: parent.width
            driver: settings.reduction
        }
    }
}
