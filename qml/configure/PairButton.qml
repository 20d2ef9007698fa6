import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0

/// Two channels side by side, or one stereo channel while it is checked. The page checks it.
T.AbstractButton {
    id: button

    /// Of all pairs, from 0.
    property int pair
    readonly property int first: 2 * pair + 1

    implicitHeight: Style.touchSize
    text: checked ? first + "/" + (first + 1) : first + "  " + (first + 1)
    Accessible.role: Accessible.CheckBox
    Accessible.name: qsTr("%1 and %2 as a stereo pair").arg(first).arg(first + 1)
    Accessible.checked: checked

    contentItem: Item { }
    background: Item {
        Repeater {
            model: button.checked ? 1 : 2

            Rectangle {
                x: index * (button.width + 2) / 2
                y: Style.unit
                width: button.checked ? button.width : (button.width - 2) / 2
                height: button.height - 2 * y
                radius: Style.radius
                color: button.down ? Style.well : button.hovered && button.enabled ? Style.controlHovered : Style.control

                Rectangle {
                    anchors.bottom: parent.bottom
                    anchors.bottomMargin: 2
                    x: Style.radius
                    width: parent.width - 2 * x
                    height: 2
                    radius: 1
                    visible: button.checked
                    color: Style.accent
                }
                Text {
                    anchors.centerIn: parent
                    text: button.checked ? button.text : button.first + index
                    font.pixelSize: Style.bodyText
                    color: button.enabled ? Style.text : Style.disabledText
                }
            }
        }
        FocusRing { target: button; anchors.topMargin: 1; anchors.bottomMargin: 1 }
    }
}
