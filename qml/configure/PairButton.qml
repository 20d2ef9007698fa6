import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0

/// Two channels side by side, or one stereo channel.
T.AbstractButton {
    id: button

    /// What they are, for those who don't see where the pair stands.
    property string kind
    /// Of all pairs, from 0.
    property int pair
    readonly property int first: 2 * pair + 1
    property var names: []
    property bool isStereo: false
    /// There is no second one.
    property bool isAlone: false

    implicitHeight: names.length > 0 ? 12 * Style.unit : Style.touchSize
    enabled: !isAlone
    text: isStereo ? first + "/" + (first + 1) : first + "  " + (first + 1)
    Accessible.role: Accessible.CheckBox
    Accessible.name: qsTr("%1 %2 and %3 as a stereo pair").arg(kind).arg(first).arg(first + 1)
    Accessible.checked: isStereo

    contentItem: Item { }
    background: Item {
        Repeater {
            model: button.isStereo || button.isAlone ? 1 : 2

            Rectangle {
                x: index * (button.width + 2) / 2
                y: Style.unit
                width: button.isStereo ? button.width : (button.width - 2) / 2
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
                    visible: button.isStereo
                    color: Style.accent
                }
                Column {
                    anchors.centerIn: parent
                    width: parent.width - 2 * Style.unit

                    Text {
                        width: parent.width
                        text: button.isStereo ? button.text : button.first + index
                        font.pixelSize: button.names.length > 0 ? Style.smallText : Style.bodyText
                        color: !button.enabled ? Style.disabledText
                             : button.names.length > 0 ? Style.secondaryText : Style.text
                        horizontalAlignment: Text.AlignHCenter
                    }
                    Text {
                        width: parent.width
                        visible: button.names.length > 0
                        text: button.names[index] || ""
                        font.family: Style.narrowFamily
                        font.pixelSize: Style.bodyText
                        color: button.enabled ? Style.text : Style.disabledText
                        elide: Text.ElideRight
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
        }
        FocusRing { target: button; anchors.topMargin: 1; anchors.bottomMargin: 1 }
    }
}
