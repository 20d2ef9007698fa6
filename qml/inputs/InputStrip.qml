import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One input among many. A narrow one keeps what is needed while an event runs.
Item {
    id: strip

    required property QtObject channel
    property bool isCurrent: false
    readonly property bool isWide: width >= 16 * Style.unit

    /// The whole channel is wanted.
    signal opened()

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
                onClicked: strip.opened()
            }
            PEQThumbnail {
                width: parent.width
                height: (strip.isWide ? 12 : 6) * Style.unit
                driver: strip.channel.bandDriverInterface
                onClicked: strip.opened()
            }
            Loader {
                x: 2 * Style.unit
                width: parent.width - 2 * x
                active: strip.isWide
                visible: active
                sourceComponent: Column {
                    Button {
                        width: parent.width
                        horizontalPadding: Style.unit
                        text: strip.channel.sourceString
                        font { family: Style.narrowFamily; pixelSize: Style.smallText }
                        Accessible.description: qsTr("Choose the source")
                        onClicked: Shell.pick(strip.channel.createSourceSelectGrid())
                    }
                    ValueField {
                        width: parent.width
                        label: qsTr("Trim")
                        format: "dB"
                        driver: strip.channel.trimDriver
                    }
                }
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
