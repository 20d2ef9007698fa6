import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// All channels side by side, however many there are, each with its level. Clicking and dragging choose one.
Item {
    id: bar

    property var channels: []
    property int current: 0

    signal chosen(int index)

    function choose(index) {
        if (index !== current && index >= 0 && index < channels.length)
            chosen(index)
    }

    implicitHeight: Style.touchSize
    activeFocusOnTab: true
    Accessible.role: Accessible.PageTabList
    Accessible.name: qsTr("Channels")
    // With Ctrl they are the page's.
    Keys.onLeftPressed: event.modifiers & Qt.ControlModifier ? event.accepted = false : choose(current - 1)
    Keys.onRightPressed: event.modifiers & Qt.ControlModifier ? event.accepted = false : choose(current + 1)

    Row {
        id: cells

        // A pair takes the place of its two channels.
        readonly property int places: bar.channels.reduce((sum, channel) => sum + (channel.isStereoLHS ? 2 : 1), 0)
        readonly property real placeWidth: Math.min(16 * Style.unit, Math.floor(bar.width / Math.max(1, places)))
        readonly property bool isTight: placeWidth < 4 * Style.unit

        height: parent.height

        Repeater {
            model: bar.channels

            Item {
                width: cells.placeWidth * (modelData.isStereoLHS ? 2 : 1)
                height: cells.height

                Rectangle {
                    width: parent.width - 1
                    height: modelData.meterDriver ? 5 * Style.unit : parent.height
                    color: modelData.colour

                    ChannelNumber {
                        anchors.centerIn: parent
                        channel: modelData
                        // Where two figures would touch their neighbours they stand upright, and a pair has only its first.
                        isShort: cells.isTight
                        rotation: cells.isTight && !modelData.isStereoLHS ? -90 : 0
                    }
                }
                LevelMeter {
                    y: 5 * Style.unit
                    width: parent.width - 1
                    height: parent.height - y
                    driver: modelData.meterDriver || null
                    rhsDriver: modelData.rhsMeterDriver || null
                }
                Rectangle {
                    width: parent.width - 1
                    height: parent.height
                    visible: index === bar.current
                    color: "transparent"
                    border.width: 2
                    border.color: Style.text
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
    }
    FocusRing { target: bar }
}
