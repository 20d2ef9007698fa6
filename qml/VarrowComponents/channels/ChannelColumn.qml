import QtQuick 2.15

/// One input, zone or group among many, in a StripsView. A narrow one keeps what is needed while an event runs.
Item {
    id: strip

    readonly property QtObject channel: parent.channel
    readonly property bool isCurrent: parent.isCurrent
    /// What a wide column has between its curve and its fader. `hasAll` tells whether all of that has room.
    property alias details: details.sourceComponent
    readonly property bool isWide: width >= 16 * Style.unit
    /// What a fader of 196 px leaves for the details. The curve fills what the next of them can't use yet: so no fader is
    /// shorter in a higher window.
    readonly property real room: height - title.height - level.implicitHeight - 11 * Style.unit

    /// The whole channel is wanted, at the block that has this key; if it is empty, at the one that was open last.
    signal opened(string block)

    Accessible.role: Accessible.ListItem
    Accessible.name: channel.numberedName

    Rectangle {
        anchors.fill: parent
        anchors.rightMargin: strip.isWide ? Style.unit : 1
        radius: Style.radius
        color: Style.panel

        Column {
            id: head
            width: parent.width
            spacing: Style.unit

            ChannelTitle {
                id: title
                width: parent.width
                channel: strip.channel
                onClicked: strip.opened("")
                Keys.onBacktabPressed: strip.isCurrent ? strip.parent.goBack() : event.accepted = false
            }
            Loader {
                width: parent.width
                height: 6 * Style.unit + (details.item ? Math.max(0, Math.min((details.item.hasAll ? 6 : 14) * Style.unit,
                                                                              strip.room - details.height)) : 0)
                active: !strip.channel.isGroup
                visible: active
                sourceComponent: PEQThumbnail {
                    driver: strip.channel.bandDriverInterface
                    onClicked: strip.opened("peq")
                }
            }
            Loader {
                id: details
                x: 2 * Style.unit
                width: parent.width - 2 * x
                active: strip.isWide
                visible: item !== null
            }
        }
        ChannelStrip {
            id: level
            anchors { fill: parent; topMargin: head.height + 2 * Style.unit; bottomMargin: Style.unit }
            channel: strip.channel
        }
        Rectangle {
            anchors.fill: parent
            visible: strip.isCurrent
            radius: parent.radius
            color: "transparent"
            border.color: Style.secondaryText
        }
    }
}
