import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One input among many.
ChannelColumn {
    id: strip

    readonly property int amm: channel.ammInputBackend.ammPresence

    details: Column {
        readonly property real spare: strip.room - marks.height - source.height
        readonly property bool hasAll: spare >= 28 * Style.unit

        BlockMarks {
            id: marks
            onOpened: block === "mixer" && strip.amm >= 0 ? Shell.go("inputs", "mixers", strip.amm) : strip.opened(block)

            BlockMark { key: "gate"; text: "GT"; name: qsTr("Gate"); bypass: strip.channel.gateBackend.bypassDriver }
            BlockMark { key: "comp"; text: "CP"; name: qsTr("Compressor"); bypass: strip.channel.compressorBackend.bypassDriver }
            BlockMark { key: "delay"; text: "DL"; name: qsTr("Delay"); bypass: strip.channel.delayBypassDriver }
            InsertMark { channel: strip.channel; letter: "A" }
            InsertMark { channel: strip.channel; letter: "B" }
            BlockMark {
                key: "mixer"
                text: strip.amm < 0 ? qsTr("AMM") : qsTr("AMM%1").arg(strip.amm + 1)
                name: strip.amm < 0 ? qsTr("Mic mixer") : qsTr("AMM %1").arg(strip.amm + 1)
                bypass: QtObject { readonly property bool value: strip.channel.ammInputBackend.bypassed }

                AMMGain {
                    anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 2 }
                    height: 2
                    visible: parent.isLit
                    color: "transparent"
                    barColour: Style.litText
                    backend: strip.channel.ammInputBackend
                }
            }
        }
        Button {
            id: source
            width: parent.width
            horizontalPadding: Style.unit
            text: strip.channel.sourceString
            // Which sockets they are stands at the end.
            lines: 2
            font { family: Style.narrowFamily; pixelSize: Style.smallText }
            Accessible.description: qsTr("Choose the source")
            onClicked: Shell.pick(strip.channel.createSourceSelectGrid())
        }
        Row {
            width: parent.width
            visible: parent.hasAll

            // Each half of a pair has its own.
            Repeater {
                id: halves
                model: strip.channel.isStereoLHS ? 2 : 1

                ValueField {
                    readonly property QtObject half: index === 1 && strip.channel.stereoRHSBackend || strip.channel

                    width: parent.width / halves.count
                    label: halves.count === 1 ? qsTr("Trim") : index === 0 ? qsTr("Trim L") : qsTr("Trim R")
                    format: "dB"
                    driver: half.trimDriver
                }
            }
        }
        InputZones {
            width: parent.width
            channel: strip.channel
            lines: parent.spare >= 14 * Style.unit ? 3 : 1
            onClicked: strip.opened("zones")
        }
    }
}
