import QtQuick 2.15
import QtQuick.Shapes 1.15
import VarrowComponents 1.0

/// A value on a dial. Its arc begins at `centre`.
ValueControl {
    id: control

    readonly property real dialSize: 11 * Style.unit

    function angleOf(position) {
        return -135 + 270 * position
    }

    entryPlace: dial
    implicitWidth: 16 * Style.unit
    implicitHeight: dialSize + 8 * Style.unit

    PlainText {
        width: parent.width
        text: control.label
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        elide: Text.ElideRight
        horizontalAlignment: Text.AlignHCenter
    }
    Item {
        id: dial
        anchors.horizontalCenter: parent.horizontalCenter
        y: 4 * Style.unit
        width: control.dialSize
        height: width

        Shape {
            anchors.fill: parent
            layer.enabled: GraphicsInfo.api !== GraphicsInfo.Software
            layer.samples: 4

            ShapePath {
                fillColor: "transparent"
                strokeColor: Style.border
                strokeWidth: 3
                capStyle: ShapePath.FlatCap
                PathAngleArc {
                    centerX: dial.width / 2; centerY: dial.width / 2
                    radiusX: dial.width / 2 - 2; radiusY: radiusX
                    startAngle: control.angleOf(0) - 90; sweepAngle: 270
                }
            }
            ShapePath {
                fillColor: "transparent"
                strokeColor: Style.accent
                strokeWidth: 3
                capStyle: ShapePath.FlatCap
                PathAngleArc {
                    centerX: dial.width / 2; centerY: dial.width / 2
                    radiusX: dial.width / 2 - 2; radiusY: radiusX
                    startAngle: control.angleOf(control.positionOf(control.centre)) - 90
                    sweepAngle: control.angleOf(control.position) - control.angleOf(control.positionOf(control.centre))
                }
            }
        }
        Rectangle {
            anchors.fill: parent
            anchors.margins: 6
            radius: width / 2
            color: Style.control
            border.color: Style.strongBorder
            rotation: control.angleOf(control.position)

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 3
                width: 2
                height: 2 * Style.unit
                radius: 1
                antialiasing: true
                color: Style.text
            }
        }
        FocusRing {
            target: control
            radius: width / 2
        }
    }
    PlainText {
        anchors.bottom: parent.bottom
        width: parent.width
        text: control.texts.join(" ")
        font.pixelSize: Style.bodyText
        color: Style.text
        horizontalAlignment: Text.AlignHCenter
    }
}
