import QtQuick 2.15
import QtQuick.Controls 2.15

/// Names a channel and gives it one of the eight colours. Both show at once wherever the channel does; Esc takes
/// the name back.
Popup {
    id: editor

    required property QtObject channel
    property string nameBefore: ""

    padding: 4 * Style.unit
    focus: true
    closePolicy: Popup.CloseOnPressOutside
    onChannelChanged: close()
    onOpened: {
        nameBefore = channel.name
        entry.forceActiveFocus()
        entry.field.selectAll()
    }

    contentItem: Column {
        spacing: Style.unit
        Keys.onEscapePressed: {
            if (editor.channel.name !== editor.nameBefore)
                editor.channel.name = editor.nameBefore
            editor.close()
        }

        TextEntry {
            id: entry
            width: colours.width
            label: qsTr("Name")
            text: editor.channel.name
            field.maximumLength: 8
            hint: qsTr("Up to %1 characters").arg(field.maximumLength)
            onEdited: editor.channel.name = text
            onAccepted: editor.close()
        }
        Row {
            id: colours
            spacing: Style.unit

            Repeater {
                model: 8

                AbstractButton {
                    id: colour

                    readonly property bool isCurrent: index === editor.channel.colourIndex

                    width: Style.touchSize - Style.unit
                    height: width
                    Accessible.name: qsTr("Colour %1").arg(index + 1)
                    onClicked: editor.channel.colourIndex = index

                    background: Rectangle {
                        radius: Style.radius
                        color: systemManager.colourForIndex(index)
                        border.width: colour.isCurrent ? 2 : 0
                        border.color: Style.text

                        FocusRing { target: colour }
                    }
                }
            }
        }
    }
}
