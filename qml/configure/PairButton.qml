import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0
import VarrowComponents 1.0

/// Two channels side by side, or one stereo channel.
T.AbstractButton {
    id: button

    /// What they are, for those who don't see where the pair stands.
    property string kind
    /// Of all pairs, from 0.
    property int number
    /// Its `names`, whether it `isStereo`, and whether that `isChanged`.
    property var pair
    readonly property int first: 2 * number + 1
    readonly property bool isStereo: Boolean(pair.isStereo)
    /// There is no second one.
    readonly property bool isAlone: pair.names.length < 2
    /// One that is alone can't be changed, but is as good as the others.
    readonly property bool isUsable: enabled || isAlone && parent !== null && parent.enabled

    implicitHeight: 12 * Style.unit
    enabled: !isAlone
    text: isStereo ? first + "/" + (first + 1) : first + "  " + (first + 1)
    Spoken.role: Accessible.CheckBox
    Accessible.name: isAlone ? kind + " " + first
                             : qsTr("%1 %2 and %3 as a stereo pair").arg(kind).arg(first).arg(first + 1)
    Spoken.checked: isStereo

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
                    width: parent.width - Style.unit

                    PlainText {
                        width: parent.width
                        text: button.isStereo ? button.text : button.first + index
                        font.pixelSize: Style.smallText
                        color: button.isUsable ? Style.secondaryText : Style.disabledText
                        horizontalAlignment: Text.AlignHCenter
                    }
                    PlainText {
                        width: parent.width
                        text: button.pair.names[index] || ""
                        fontSizeMode: Text.HorizontalFit
                        minimumPixelSize: Style.smallText - 1
                        font.family: Style.narrowFamily
                        font.pixelSize: Style.bodyText
                        color: button.isUsable ? Style.text : Style.disabledText
                        elide: Text.ElideRight
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
        }
        ChangeMark { visible: Boolean(button.pair.isChanged) }
        FocusRing { target: button; anchors.topMargin: 1; anchors.bottomMargin: 1 }
    }
}
