import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0

/// Names a channel and gives it one of the eight colours. Both show at once wherever the channel does.
Column {
    id: fields

    /// Or anything else that has a name and a colour; null while there is nothing to name.
    required property QtObject channel
    property var limits: Texts.channelName

    /// Enter in the name.
    signal accepted()

    function editName() {
        entry.forceActiveFocus()
        entry.field.selectAll()
    }

    spacing: Style.unit
    // What was being typed was for the other.
    onChannelChanged: entry.showKept()

    TextEntry {
        id: entry
        width: colours.width
        label: qsTr("Name")
        kept: fields.channel ? fields.channel.name : ""
        limits: fields.limits
        hint: qsTr("Up to %1 characters").arg(longest)
        onEdited: {
            if (fields.channel)
                fields.channel.name = text
        }
        onAccepted: fields.accepted()
    }
    Row {
        id: colours
        enabled: fields.channel !== null
        spacing: Style.unit

        Repeater {
            model: 8

            AbstractButton {
                id: colour

                readonly property bool isCurrent: fields.channel !== null && index === fields.channel.colourIndex

                width: Style.touchSize - Style.unit
                height: width
                Spoken.role: Accessible.RadioButton
                Spoken.checked: isCurrent
                Accessible.name: qsTr("Colour %1").arg(index + 1)
                onClicked: fields.channel.colourIndex = index

                background: Rectangle {
                    radius: Style.radius
                    color: systemManager.colourForIndex(index)

                    Icon {
                        anchors.centerIn: parent
                        visible: colour.isCurrent
                        name: "check"
                        color: systemManager.contrastColourForIndex(index)
                    }
                    FocusRing { target: colour }
                }
            }
        }
    }
}
