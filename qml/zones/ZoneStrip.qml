import QtQuick 2.15
import VarrowComponents 1.0

/// One zone among many.
ChannelColumn {
    id: strip

    details: Column {
        readonly property real spare: strip.room - marks.height - routing.height
        readonly property bool hasAll: spare >= 3 * Style.touchSize + balance.height

        BlockMarks {
            id: marks
            onOpened: strip.opened(block)

            BlockMark {
                key: "insert"; text: "IN"; name: qsTr("Insert")
                bypass: strip.channel.insertAReturnAssigned ? strip.channel.insertABypassDriver : null
            }
            BlockMark { key: "geq"; text: "GQ"; name: qsTr("Graphic equaliser"); bypass: strip.channel.geqFormBackend.bypassDriver }
            BlockMark { key: "comp"; text: "CP"; name: qsTr("Compressor"); bypass: strip.channel.compressorBackend.bypassDriver }
            BlockMark {
                key: "ambient"; text: "AN"; name: qsTr("Ambient noise compensator")
                bypass: strip.channel.ambientCompensatorBackend.bypassDriver
            }
            BlockMark { key: "delay"; text: "DL"; name: qsTr("Delay"); bypass: strip.channel.delayBypassDriver }
            BlockMark {
                key: "crossover"; text: "X" + (strip.channel.numberOfXOvers || ""); name: qsTr("Crossover")
                bypass: strip.channel.numberOfXOvers > 0 ? strip.channel.bypassXOversDriver : null
            }
            BlockMark { key: "limiter"; text: "LM"; name: qsTr("Limiter"); bypass: strip.channel.limiterBackend.bypassDriver }
        }
        StripSources {
            width: parent.width
            height: (parent.spare >= 3 * Style.touchSize ? 3 : 2) * Style.touchSize
            channel: strip.channel
            onOpened: strip.opened("sources")
        }
        StripRouting { id: routing; width: parent.width; channel: strip.channel; onOpened: strip.opened(block) }
        // A mono zone keeps the place, so that all faders stand in line.
        Item {
            width: parent.width
            height: balance.height
            visible: parent.hasAll

            Balance {
                id: balance
                width: parent.width
                channel: strip.channel
            }
        }
    }
}
