import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The control groups, and beside them what the chosen one is called and what belongs to it.
ChannelsForm {
    id: page

    signal nameWanted()

    component Members: ColumnLayout {
        id: members

        required property var names
        required property string editText
        required property string emptyText

        signal edit()

        spacing: Style.unit

        Button {
            Layout.fillWidth: true
            text: members.editText
            onClicked: members.edit()
        }
        Flickable {
            Layout.fillWidth: true
            Layout.fillHeight: true
            contentHeight: list.height
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            ScrollBar.vertical: ScrollBar { }

            Label {
                id: list
                width: parent.width
                // Beside the scroll bar.
                rightPadding: Style.panelGap
                // A name stays in one line.
                text: members.names.map(name => name.replace(/ /g, "\u00a0")).join(", ") || members.emptyText
                color: members.names.length > 0 ? Style.text : Style.secondaryText
                wrapMode: Text.Wrap
            }
        }
    }

    name: qsTr("Control groups")
    channels: systemManager.groupBackends.toVarArray()
    number: systemManager.selectedGroup
    onNumberChanged: systemManager.groupSelected(number)
    strip: ChannelColumn { onOpened: isCurrent ? page.nameWanted() : page.show(channel.channelNumber) }
    sidePanel: Panel {
        title: qsTr("Selected Control Group: ") + (systemManager.selectedGroup + 1)

        ColumnLayout {
            anchors.fill: parent
            spacing: Style.smallSpacing

            NameColourFields {
                id: naming
                channel: page.channel

                Connections {
                    target: page
                    function onNameWanted() { naming.editName() }
                }
            }
            Members {
                names: page.channel.assignedInputs
                editText: qsTr("Edit Assigned Inputs")
                emptyText: qsTr("No input follows this group.")
                onEdit: Shell.pick(page.channel.createInputAssignGrid())
            }
            Members {
                names: page.channel.assignedZones
                editText: qsTr("Edit Assigned Zones")
                emptyText: qsTr("No zone follows this group.")
                onEdit: Shell.pick(page.channel.createZoneAssignGrid())
            }
            Button {
                Layout.fillWidth: true
                text: qsTr("(For Crosspoint assignment use Assign Tab)")
                flat: true
                horizontalPadding: Style.unit
                font.underline: true
                onClicked: Shell.go("routing", "assign", { crosspointGroup: systemManager.selectedGroup })
            }
        }
    }

    Connections {
        target: systemManager
        function onSelectedGroupChanged() { page.number = systemManager.selectedGroup }
    }
}
