import QtQuick 2.15
import QtQuick.Controls 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// The blocks of a channel in the order in which the signal passes them, each with the level behind it: where the signal
/// stops is where the meters go dark.
TabBar {
    id: bar

    /// Each with its `name`, and the drivers `meter`, `rhsMeter` and `bypass` as far as it has them.
    property var blocks: []

    Repeater {
        // A count, so that the tabs stay while the channel changes.
        model: bar.blocks.length

        TabButton {
            id: tab

            readonly property var block: bar.blocks[index]
            readonly property bool isBypassed: Boolean(block.bypass) && block.bypass.value

            width: Math.max(24 * Style.unit, implicitWidth)
            bottomPadding: 2 * Style.unit
            text: block.name
            font.strikeout: isBypassed
            Accessible.description: isBypassed ? qsTr("bypassed") : ""

            LevelMeter {
                x: 2 * Style.unit
                y: parent.height - 2 * Style.unit
                width: parent.width - 2 * x
                height: Style.unit
                orientation: Qt.Horizontal
                driver: tab.block.meter || null
            }
        }
    }
}
