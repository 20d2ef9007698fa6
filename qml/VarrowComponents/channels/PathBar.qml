import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// The blocks of a channel in the order in which the signal passes them, each with the level behind it: where the signal
/// stops is where the meters go dark.
Tabs {
    id: bar

    required property QtObject channel
    /// Each a Block.
    required property var blocks

    tabs: blocks.map(block => {
        const isBypassed = Boolean(block.bypass) && block.bypass.value
        return { id: block.key, name: block.name, meter: block.meter, struck: isBypassed,
                 description: isBypassed ? qsTr("bypassed") : "" }
    })
    leastTabWidth: Math.min(24 * Style.unit, Math.floor(width / blocks.length) - 3 * Style.unit)

    decoration: Item {
        LevelMeter {
            readonly property string level: parent.parent.tab.meter || ""

            x: 2 * Style.unit
            y: parent.height - height - Style.unit
            width: parent.width - 2 * x
            height: rhsDriver ? 7 : Style.unit
            orientation: Qt.Horizontal
            driver: bar.channel[level] || null
            rhsDriver: bar.channel.stereoRHSBackend && bar.channel.stereoRHSBackend[level] || null
        }
    }
}
