import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The direct output of one input, in a StripsView.
Item {
    id: strip

    readonly property QtObject channel: parent.channel

    Rectangle {
        anchors { fill: parent; rightMargin: Style.unit }
        radius: Style.radius
        color: Style.panel

        ChannelTitle {
            id: title
            width: parent.width
            channel: strip.channel
            onClicked: Shell.go("inputs", "channels", { channel: channel.channelNumber, block: "source" })
        }
        Fader {
            id: fader
            anchors { left: parent.left; right: parent.right; top: title.bottom; bottom: level.top; margins: Style.smallSpacing }
            label: qsTr("Direct output of %1").arg(strip.channel.numberedName)
            driver: strip.channel.directOutLevelDriver
        }
        ValueField {
            id: level
            anchors { left: fader.left; right: fader.right; bottom: parent.bottom; bottomMargin: Style.unit }
            Accessible.name: qsTr("%1 in dB").arg(fader.label)
            format: "dB"
            driver: fader.driver
        }
    }
}
