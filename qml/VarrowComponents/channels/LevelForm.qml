import QtQuick 2.15

/// The chosen channel as a whole: what it is called, how loud it is.
Rectangle {
    id: form

    required property QtObject channel

    implicitWidth: 44 * Style.unit
    color: Style.panel
    radius: Style.radius + 2

    ChannelTitle {
        id: title
        width: parent.width
        height: 12 * Style.unit
        channel: form.channel
        onClicked: editor.open()

        Icon {
            anchors { right: parent.right; rightMargin: 2 * Style.unit; verticalCenter: parent.verticalCenter }
            name: "down"
            color: systemManager.contrastColourForIndex(form.channel.colourIndex)
        }
        NameColourEditor {
            id: editor
            y: title.height
            channel: form.channel
        }
    }
    ChannelStrip {
        anchors { fill: parent; topMargin: title.height + 2 * Style.unit; bottomMargin: Style.unit }
        channel: form.channel
    }
}
