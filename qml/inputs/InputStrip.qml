import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One input among many.
ChannelColumn {
    id: strip

    details: Column {
        BlockMarks {
            onOpened: strip.opened(block)

            BlockMark { key: "gate"; text: "GT"; name: qsTr("Gate"); bypass: strip.channel.gateBackend.bypassDriver }
            BlockMark { key: "comp"; text: "CP"; name: qsTr("Compressor"); bypass: strip.channel.compressorBackend.bypassDriver }
            BlockMark { key: "delay"; text: "DL"; name: qsTr("Delay"); bypass: strip.channel.delayBypassDriver }
            BlockMark {
                key: "insertA"; text: "IA"; name: qsTr("Insert A")
                bypass: strip.channel.insertAAssignedStatus.value ? strip.channel.insertABypassDriver : null
            }
            BlockMark {
                key: "insertB"; text: "IB"; name: qsTr("Insert B")
                bypass: strip.channel.insertBAssignedStatus.value ? strip.channel.insertBBypassDriver : null
            }
        }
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
            // In a low window the fader needs the room.
            visible: strip.height >= 135 * Style.unit
            label: qsTr("Trim")
            format: "dB"
            driver: strip.channel.trimDriver
        }
        InputZones {
            width: parent.width
            channel: strip.channel
            // In a low window the fader needs the room.
            lines: strip.height < 160 * Style.unit ? 1 : 3
            onClicked: strip.opened("zones")
        }
    }
}
