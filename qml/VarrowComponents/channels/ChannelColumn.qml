import QtQuick 2.15

/// One input, zone or group among many, in a StripsView. A narrow one keeps what is needed while an event runs.
Item {
    id: strip

    readonly property QtObject channel: parent.channel
    readonly property bool isCurrent: parent.isCurrent
    /// What a wide one has between its head and its fader.
    property alias details: details.sourceComponent
    readonly property bool isWide: width >= 16 * Style.unit
    /// In a low window the fader needs the room.
    readonly property bool isLow: height < 170 * Style.unit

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
                width: parent.width
                channel: strip.channel
                onClicked: strip.opened("")
                Keys.onBacktabPressed: strip.isCurrent ? strip.parent.goBack() : event.accepted = false
            }
            Loader {
                width: parent.width
                height: (strip.isWide && !strip.isLow ? 12 : 6) * Style.unit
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
