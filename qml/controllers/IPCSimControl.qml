import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The knob or the fader of a simulated controller. What it means is on the screen above it.
ValueControl {
    id: control

    property bool isFader: false
    /// The control chooses from a list just now.
    property bool isChoosing: false

    readonly property bool isGain: !isChoosing && rawMin > 255
    readonly property color lightColour: isChoosing ? Style.warning : Style.accent

    format: isGain ? "dB" : "n"
    step: isGain || !driver ? 0 : driver.step
    travel: isFader ? height - cap.height : 50 * Style.unit
    implicitWidth: 22 * Style.unit
    implicitHeight: isFader ? 48 * Style.unit : implicitWidth

    Item {
        anchors.fill: parent
        visible: !control.isFader

        Repeater {
            id: lights
            model: 15

            Item {
                anchors.fill: parent
                rotation: -135 + 270 * index / (lights.count - 1)

                Rectangle {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: Style.unit
                    height: width + 1
                    radius: width / 2
                    antialiasing: true
                    color: control.position > 0 && index <= Math.round(control.position * (lights.count - 1))
                           ? control.lightColour : Style.well
                }
            }
        }
        Rectangle {
            anchors.fill: parent
            anchors.margins: 2.5 * Style.unit
            radius: width / 2
            color: Style.well

            Rectangle {
                anchors.fill: parent
                anchors.margins: 3
                radius: width / 2
                border.color: Qt.lighter(Style.strongBorder, 1.3)
                gradient: Gradient {
                    GradientStop { position: 0; color: Qt.lighter(Style.strongBorder, control.hovered ? 1.4 : 1.2) }
                    GradientStop { position: 1; color: Style.control }
                }

                Item {
                    anchors.fill: parent
                    rotation: -135 + 270 * control.position

                    Rectangle {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: Style.unit
                        width: 3
                        height: 4 * Style.unit
                        radius: 1.5
                        antialiasing: true
                        color: Style.text
                    }
                }
            }
            FocusRing {
                target: control
                radius: width / 2
            }
        }
    }
    Item {
        anchors.fill: parent
        visible: control.isFader

        Repeater {
            model: 9

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: Math.round(cap.height / 2 + control.travel * index / 8)
                width: (index % 4 === 0 ? 13 : 10) * Style.unit
                height: 1
                color: Style.strongBorder
            }
        }
        Rectangle {
            anchors.centerIn: parent
            width: 1.5 * Style.unit
            height: control.travel + 3 * Style.unit
            radius: width / 2
            color: "black"
        }
        Rectangle {
            id: cap
            anchors.horizontalCenter: parent.horizontalCenter
            y: Math.round((1 - control.position) * control.travel)
            width: 8 * Style.unit
            height: 11 * Style.unit
            radius: Style.radius
            border.color: Style.well
            gradient: Gradient {
                GradientStop { position: 0; color: Qt.lighter(Style.strongBorder, 1.4) }
                GradientStop { position: 0.3; color: Style.controlHovered }
                GradientStop { position: 0.8; color: Qt.lighter(Style.strongBorder, control.hovered ? 1.4 : 1.2) }
                GradientStop { position: 1; color: Style.control }
            }

            Rectangle {
                anchors.centerIn: parent
                width: parent.width - 2
                height: 2
                color: Style.text
            }
            FocusRing { target: control }
        }
    }
}
