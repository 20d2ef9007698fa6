import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0
import VarrowComponents 1.0

/// One control in the drawing of a controller: its name, which is `text`, and what it does.
T.AbstractButton {
    id: control

    property string doing: ""
    /// "key", "rotary" or "fader".
    property string shape: "key"
    property bool isSelected: false
    /// An icon beside the texts, which is left out where they need the room.
    property string sign: ""
    readonly property bool showsSign: sign !== "" && width >= 60 * Style.unit

    horizontalPadding: Style.unit
    leftPadding: showsSign ? 20 * Style.unit : horizontalPadding
    topPadding: showsSign ? Style.unit : 0
    focusPolicy: Qt.StrongFocus
    Spoken.role: Accessible.RadioButton
    Accessible.name: text
    Accessible.description: doing
    Spoken.checked: isSelected
    ToolTip.visible: hovered && words.truncated
    ToolTip.text: doing

    background: Rectangle {
        radius: control.shape === "rotary" ? height / 2 : Style.radius
        color: control.hovered ? Style.controlHovered : control.doing === "" ? Style.panel : Style.control
        border.width: control.isSelected ? 2 : 1
        border.color: control.isSelected ? Style.good : Style.border

        Rectangle {
            // A fader's slot.
            visible: control.shape === "fader"
            x: Style.unit
            y: 2 * Style.unit
            width: 2
            height: parent.height - 2 * y
            color: Style.strongBorder
        }
        Loader {
            active: control.showsSign
            height: parent.height
            sourceComponent: Item {
                width: control.leftPadding

                Icon {
                    anchors.centerIn: parent
                    width: 12 * Style.unit
                    name: control.sign
                    color: control.isSelected ? Style.good : control.doing === "" ? Style.secondaryText : Style.text
                }
                Rectangle {
                    x: parent.width - 1
                    y: 2 * Style.unit
                    width: 1
                    height: parent.height - 2 * y
                    color: Style.border
                }
            }
        }
        FocusRing { target: control }
    }
    contentItem: Item {
        Label {
            id: name
            y: 2
            width: parent.width
            text: control.text
            font.pixelSize: Style.smallText
            color: Style.secondaryText
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
        }
        Label {
            id: words
            y: name.y + name.height
            width: parent.width
            height: parent.height - y - 2
            text: control.doing || "\u2013"
            color: control.doing === "" ? Style.secondaryText : Style.text
            fontSizeMode: Text.Fit
            minimumPixelSize: Style.smallText - 1
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
}
