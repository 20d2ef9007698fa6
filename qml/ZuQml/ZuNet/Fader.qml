import QtQuick 2.15
import VarrowComponents 1.0
import "../Units.js" as Units

/// A level on a track that is linear in dB.
ValueControl {
    id: control

    property int orientation: Qt.Vertical
    /// A second level that is marked beside the track: what groups make of this one.
    property QtObject markerDriver: null
    /// The figures beside the track. Narrow strips keep only the lines.
    property bool showScale: orientation === Qt.Vertical && width >= 14 * Style.unit
    /// In dB. The last stands for "off" where there is that.
    property var ticks: [10, 0, -10, -20, -40, -Infinity]

    readonly property real capLength: 9 * Style.unit
    /// On a short track the figures would cover each other: only those of 0 and of the lower end stay.
    readonly property bool isShort: travel * Math.abs(placeOf(ticks[0]) - placeOf(ticks[1])) < Style.smallText

    function isInRange(level) {
        const raw = Units.rawOf(format, level, exponent)
        return level === -Infinity ? zeroIsOff : (zeroIsOff ? raw > rawMin : raw >= rawMin) && raw <= rawMax
    }

    function placeOf(level) {
        return positionOf(Units.rawOf(format, level, exponent))
    }

    format: "dB"
    horizontal: orientation === Qt.Horizontal
    Accessible.description: texts.join(" ")
                            + (markerDriver ? ", " + qsTr("Total: %1").arg(textOf(markerDriver.networkValue)) : "")
    travel: body.height - capLength
    entryPlace: cap
    implicitWidth: horizontal ? 50 * Style.unit : 16 * Style.unit
    implicitHeight: horizontal ? Style.touchSize : 50 * Style.unit

    // Drawn upright, and laid down as a whole.
    Item {
        id: body

        readonly property real axis: Math.round((control.showScale ? width + 6 * Style.unit : width) / 2)

        function lineOf(position) {
            return Math.round(height - control.capLength / 2 - position * control.travel)
        }

        anchors.centerIn: parent
        width: control.horizontal ? control.height : control.width
        height: control.horizontal ? control.width : control.height
        rotation: control.horizontal ? 90 : 0
        // The software renderer cuts what is opaque out of all that lies behind it. With the lines of many faders that takes
        // longer than drawing.
        opacity: GraphicsInfo.api === GraphicsInfo.Software ? 0.999 : 1

        Repeater {
            id: lines
            model: control.ticks.filter(control.isInRange)

            Rectangle {
                readonly property bool isZero: modelData === 0

                x: body.axis - width / 2
                y: body.lineOf(control.placeOf(modelData))
                width: cap.width - (isZero ? 0 : 2 * Style.unit)
                height: 1
                color: isZero ? Style.secondaryText : Style.strongBorder

                PlainText {
                    anchors.right: parent.left
                    anchors.rightMargin: (parent.isZero ? 1.5 : 2.5) * Style.unit
                    anchors.verticalCenter: parent.verticalCenter
                    visible: control.showScale && (!control.isShort || parent.isZero || index === lines.count - 1)
                    text: modelData === -Infinity ? qsTr("off") : modelData > 0 ? "+" + modelData : modelData
                    font.pixelSize: Style.smallText
                    color: parent.isZero ? Style.text : Style.secondaryText
                }
            }
        }
        Rectangle {
            x: body.axis - 2
            y: control.capLength / 2 - 2
            width: 4
            height: control.travel + 4
            radius: 2
            color: Style.well
            border.color: Style.border
        }
        Rectangle {
            // Its ends look out from under the cap.
            visible: control.markerDriver !== null
            x: cap.x - 3
            y: control.markerDriver ? body.lineOf(control.positionOf(control.markerDriver.networkValue)) : 0
            width: cap.width + 6
            height: 2
            color: Style.accent
        }
        Rectangle {
            id: cap
            x: body.axis - width / 2
            y: body.lineOf(control.position) - Math.floor(height / 2)
            width: Math.min(7 * Style.unit, 2 * Math.floor(Math.min(body.axis, body.width - body.axis)) - Style.unit)
            height: control.capLength
            radius: Style.radius - 1
            color: Style.strongBorder
            border.color: Style.background

            Rectangle {
                anchors.centerIn: parent
                width: parent.width - 2
                height: 3 * Style.unit
                color: Style.controlHovered
            }
            Rectangle {
                y: Math.floor(parent.height / 2)
                x: 1
                width: parent.width - 2
                height: 2
                color: Style.text
            }
            FocusRing { target: control }
        }
    }
}
