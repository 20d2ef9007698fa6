import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One input among many.
ChannelColumn {
    id: strip

    details: Column {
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
        InputZones {
            width: parent.width
            channel: strip.channel
            onClicked: strip.opened("zones")
        }
    }
}
