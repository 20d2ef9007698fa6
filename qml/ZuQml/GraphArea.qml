import QtQuick 2.15
import QtQuick.Shapes 1.15
import QtQuick.Window 2.15
import Varrow 1.0
import VarrowComponents 1.0
import ZuQml 2.0

/// Curves of a backend over a grid, with handles for the hand. Positions are pixels of the area.
Rectangle {
    id: area

    // QPainterPathWrappers
    property var gridMinor: null
    property var gridMajor: null
    /// Instead of those, straight lines: each with its `x` or its `y`, and whether it `isMajor`.
    property var lines: []
    /// Objects with `scaleText` and the `position` of its centre.
    property var labels: []
    /// Each with a `path` or its `points`, and for its line `colour` and `width`, for its area `fill`.
    property var curves: []
    /// Each with `x`, `y`, `colour`, what stands on it as `text` and, if that is not enough, its `name`.
    property var handles: []
    property int currentHandle: -1
    /// The control of each handle's value, where it has one.
    property var fields: []
    /// Where the current handle stands, in words.
    property string currentPlace: fields[currentHandle] ? fields[currentHandle].texts.join(" ") : ""
    /// Whose handles they are: a hand that holds one moves nothing of the next one's.
    property var subject: null

    /// The hand wants a handle there.
    signal dragged(int index, real x, real y)
    /// Two fingers went apart by so many millimetres.
    signal pinched(int index, real millimetres)
    /// The keyboard moves a handle: to the right and upwards by so many steps of its values.
    signal stepped(int index, int x, int y, bool fine)
    /// Somebody types a value for a handle; without a text the present one is to be offered.
    signal typed(int index, string text)

    color: Style.well
    radius: Style.radius
    clip: true
    onSubjectChanged: grip.holds = false

    QtObject {
        id: grip
        property bool holds: false
    }
    // The graph may show another channel from now on, for which the hand's move was not meant.
    Connections {
        target: Shell
        function onClosePopups() { grip.holds = false }
    }
    Repeater {
        model: area.lines.length

        Rectangle {
            readonly property var line: area.lines[index] || {}

            x: Math.floor(line.x || 0)
            y: Math.floor(line.y || 0)
            width: line.x === undefined ? area.width : 1
            height: line.x === undefined ? 1 : area.height
            color: line.isMajor ? Style.majorLine : Style.minorLine
        }
    }
    Item {
        // Drawn once, smooth, and kept until a path changes. Without a graphics card curves are smooth by themselves.
        anchors.fill: parent
        layer.enabled: GraphicsInfo.api !== GraphicsInfo.Software
        layer.samples: 4

        Repeater {
            model: [{ path: area.gridMinor, colour: Style.minorLine }, { path: area.gridMajor, colour: Style.majorLine }]

            Shape {
                visible: modelData.path !== null
                ShapePath {
                    strokeColor: modelData.colour
                    strokeWidth: 1
                    fillColor: "transparent"
                    PathPainterPath { path: modelData.path }
                }
            }
        }
        Repeater {
            // A count, so that a new colour or place of one makes no new items.
            model: area.curves.length

            Shape {
                readonly property var curve: area.curves[index] || {}

                ShapePath {
                    strokeColor: curve.colour || "transparent"
                    strokeWidth: curve.width || Style.curveWidth
                    fillColor: curve.fill || "transparent"
                    joinStyle: ShapePath.RoundJoin
                    PathPainterPath { path: curve.path || null }
                    PathPolyline { path: curve.points || [] }
                }
            }
        }
    }
    Repeater {
        model: area.labels

        PlainText {
            readonly property point place: modelData.position
            /// A handle that stands on it; then it goes beside that.
            readonly property var cover: area.handles.find(
                handle => Math.abs(handle.x - place.x) < width / 2 + 2 * Style.unit && Math.abs(handle.y - place.y) < 4 * Style.unit)

            x: Math.round(cover ? Math.max(2.5 * Style.unit, cover.x) + 3.5 * Style.unit : place.x - width / 2)
            y: Math.round(place.y - height / 2)
            text: modelData.scaleText
            font.pixelSize: Style.smallText
            color: Style.secondaryText

            Rectangle {
                // No line strikes it through.
                anchors.fill: parent
                anchors.leftMargin: parent.x < 3 * Style.unit ? -parent.x : -2
                anchors.rightMargin: -2
                z: -1
                color: area.color
            }
        }
    }
    PinchSurface {
        anchors.fill: parent
        enabled: area.handles.length > 0
        onPinched: area.pinched(area.currentHandle, distance / Screen.pixelDensity)

        Repeater {
            model: area.handles.length

            Item {
                id: handle

                readonly property var place: area.handles[index] || { x: 0, y: 0, colour: "transparent" }
                property point hand
                /// The current one when the keyboard came. Tab, which only passes, leaves it that: the values beside the graph
                /// are those of the handle that was worked with.
                property int before

                function moveBy(x, y) {
                    hand = Qt.point(Math.max(0, Math.min(area.width, hand.x + x)),
                                    Math.max(0, Math.min(area.height, hand.y + y)))
                    area.dragged(index, hand.x, hand.y)
                }

                x: place.x - width / 2
                y: place.y - height / 2
                z: index === area.currentHandle ? 1 : 0
                width: Style.touchSize
                height: Style.touchSize
                activeFocusOnTab: true
                Accessible.role: Accessible.Grip
                Accessible.name: place.name || place.text || ""
                Accessible.description: index === area.currentHandle ? area.currentPlace : ""
                onActiveFocusChanged: {
                    if (!activeFocus)
                        return
                    before = area.currentHandle
                    area.currentHandle = index
                }
                Keys.onPressed: {
                    if (event.key === Qt.Key_Tab || event.key === Qt.Key_Backtab)
                        area.currentHandle = before
                    // With those a key is meant for the page.
                    if (event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
                        return
                    const x = event.key === Qt.Key_Right ? 1 : event.key === Qt.Key_Left ? -1 : 0
                    const y = event.key === Qt.Key_Up ? 1 : event.key === Qt.Key_Down ? -1 : 0
                    if (x || y)
                        area.stepped(index, x, y, event.modifiers & Qt.ShiftModifier)
                    else if (event.key === Qt.Key_PageUp || event.key === Qt.Key_PageDown)
                        area.pinched(index, event.key === Qt.Key_PageUp ? 1 : -1)
                    else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                        area.typed(index, "")
                    else if (/^[-+0-9]$/.test(event.text))
                        area.typed(index, event.text)
                    else
                        return
                    before = index
                    event.accepted = true
                }

                Rectangle {
                    // At the edge of the graph it stays whole.
                    x: Math.max(0, Math.min(area.width - width, handle.place.x - width / 2)) - handle.x
                    y: Math.max(0, Math.min(area.height - height, handle.place.y - height / 2)) - handle.y
                    width: 5 * Style.unit
                    height: width
                    radius: width / 2
                    color: index === area.currentHandle ? handle.place.colour : Style.well
                    border.width: 2
                    border.color: handle.place.colour

                    PlainText {
                        anchors.centerIn: parent
                        text: handle.place.text || ""
                        font.pixelSize: Style.smallText
                        font.weight: Font.Medium
                        color: index === area.currentHandle ? Style.litText : Style.text
                    }
                    FocusRing {
                        target: handle
                        radius: width / 2
                    }
                }
                DragArea {
                    anchors.fill: parent
                    axes: Qt.Horizontal | Qt.Vertical
                    chosen: handle.activeFocus
                    onWheelTurned: {
                        handle.before = index
                        area.pinched(index, steps)
                    }
                    onDoubleClicked: area.typed(index, "")
                    onPressedChanged: {
                        if (!pressed)
                            return
                        handle.forceActiveFocus(Qt.MouseFocusReason)
                        handle.before = index
                        handle.hand = Qt.point(handle.place.x, handle.place.y)
                        grip.holds = true
                    }
                    onMoved: {
                        if (grip.holds)
                            handle.moveBy(x * (fine ? 0.25 : 1), y * (fine ? 0.25 : 1))
                    }
                }
            }
        }
    }
}
