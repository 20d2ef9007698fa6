import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// All channels side by side, however many there are, each with its level. Clicking and dragging choose one.
Item {
    id: bar

    property var channels: []
    property int current: 0

    /// The current one, too: its strip may be out of view.
    signal chosen(int index)

    function choose(index) {
        if (index >= 0 && index < channels.length)
            chosen(index)
    }

    implicitHeight: Style.touchSize
    activeFocusOnTab: true
    Accessible.role: Accessible.PageTabList
    Accessible.name: qsTr("Channels")
    Accessible.description: channels[current] ? channels[current].numberedName : ""
    // With Ctrl they are the page's.
    Keys.onLeftPressed: event.modifiers & Qt.ControlModifier ? event.accepted = false : choose(current - 1)
    Keys.onRightPressed: event.modifiers & Qt.ControlModifier ? event.accepted = false : choose(current + 1)

    Row {
        id: cells

        // A pair takes the place of its two channels.
        readonly property int places: bar.channels.reduce((sum, channel) => sum + (channel.isStereoLHS ? 2 : 1), 0)
        readonly property real placeWidth: Math.min(16 * Style.unit, Math.floor(bar.width / Math.max(1, places)))
        // Where numbers would touch, only every second or fourth channel has one.
        readonly property real numberWidth: 4.5 * Style.unit
        readonly property int numberStep: placeWidth >= numberWidth ? 1 : 2 * placeWidth >= numberWidth ? 2 : 4

        height: parent.height

        Repeater {
            model: bar.channels

            Item {
                id: cell

                readonly property bool isCurrent: index === bar.current
                // A pair is wide enough to keep its number beside the current one.
                readonly property bool isBesideCurrent: cells.numberStep > 1 && Math.abs(index - bar.current) === 1 && !modelData.isStereoLHS
                readonly property bool hasNumber: isCurrent || modelData.channelNumber % cells.numberStep === 0 && !isBesideCurrent

                width: cells.placeWidth * (modelData.isStereoLHS ? 2 : 1)
                height: cells.height
                z: isCurrent ? 2 : hasNumber ? 1 : 0

                Item {
                    x: Math.round((cell.width - 1 - width) / 2)
                    width: Math.max(cell.width - 1, cell.isCurrent ? cells.numberWidth + 2 : 0)
                    height: parent.height

                    Rectangle {
                        width: parent.width
                        // Groups have no level.
                        height: level.driver ? level.y : parent.height
                        color: modelData.colour

                        ChannelNumber {
                            anchors.centerIn: parent
                            visible: cell.hasNumber
                            channel: modelData
                            isShort: cells.numberStep > 1
                        }
                    }
                    LevelMeter {
                        id: level
                        y: 5 * Style.unit
                        width: parent.width
                        height: parent.height - y
                        driver: modelData.meterDriver || null
                        rhsDriver: modelData.rhsMeterDriver || null
                    }
                    Rectangle {
                        anchors.fill: parent
                        visible: cell.isCurrent
                        color: "transparent"
                        border.width: 2
                        border.color: Style.text
                    }
                }
            }
        }
    }
    MouseArea {
        anchors.fill: cells
        preventStealing: true
        onPressed: bar.forceActiveFocus(Qt.MouseFocusReason)
        onPositionChanged: choose(mouse.x)
        onClicked: choose(mouse.x)

        function choose(x) {
            const cell = cells.childAt(Math.max(0, Math.min(cells.width - 1, x)), 0)
            bar.choose(Array.from(cells.children).indexOf(cell))
        }

        FocusRing { target: bar }
    }
}
