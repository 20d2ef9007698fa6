import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0

/// One control in the drawing of a controller: its name, which is `text`, and what it does.
T.AbstractButton {
    id: control

    property string doing: ""
    /// "key", "rotary" or "fader".
    property string shape: "key"
    property bool isSelected: false

    horizontalPadding: Style.unit
    focusPolicy: Qt.StrongFocus
    Accessible.role: Accessible.RadioButton
    Accessible.name: text
    Accessible.description: doing
    Accessible.checked: isSelected
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()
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
        FocusRing { visible: control.visualFocus }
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
            color: control.doing === "" ? Style.disabledText : Style.text
            fontSizeMode: Text.Fit
            minimumPixelSize: Style.smallText - 1
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
}
