import QtQuick 2.15
import QtQuick.Controls 2.15

/// Names a channel and gives it one of the eight colours. Both show at once wherever the channel does.
Popup {
    id: editor

    property QtObject channel

    padding: 4 * Style.unit
    focus: true
    onOpened: {
        entry.forceActiveFocus()
        entry.field.selectAll()
    }

    contentItem: Column {
        spacing: Style.unit

        TextEntry {
            id: entry
            width: colours.width
            label: qsTr("Name")
            text: editor.channel.name
            field.maximumLength: 8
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
