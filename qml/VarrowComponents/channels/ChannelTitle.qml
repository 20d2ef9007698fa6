import QtQuick 2.15
import QtQuick.Templates 2.15 as T

/// The head of a channel, in its colour: its number, and its name where there is room for it to lie or else to stand.
T.AbstractButton {
    id: title

    property QtObject channel
    readonly property bool isNarrow: width < 16 * Style.unit

    implicitHeight: (isNarrow ? 28 : 10) * Style.unit
    Accessible.name: channel.numberedName

    contentItem: Item {
        ChannelNumber {
            y: Style.unit
            width: parent.width
            channel: title.channel
        }
        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 4 * Style.unit + (title.isNarrow ? (parent.height - 5 * Style.unit - height) / 2 : 0)
            width: title.isNarrow ? parent.height - 6 * Style.unit : parent.width - 2 * Style.unit
            rotation: title.isNarrow ? -90 : 0
            text: title.channel.name
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: Style.smallText - 1
            font.pixelSize: Style.bodyText
            font.weight: Font.Medium
            color: systemManager.contrastColourForIndex(title.channel.colourIndex)
            elide: Text.ElideRight
            horizontalAlignment: title.isNarrow ? Text.AlignLeft : Text.AlignHCenter
        }
    }
    background: Rectangle {
        radius: Style.radius
        color: title.hovered ? Qt.lighter(title.channel.colour, 1.2) : title.channel.colour

        FocusRing {
            target: title
            anchors.margins: 1
            radius: Style.radius
        }
    }
}
