import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.MenuItem {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize
    leftPadding: (checkable ? 8 : 3) * Style.unit
    rightPadding: 3 * Style.unit
    font.pixelSize: Style.bodyText

    contentItem: PlainText {
        text: control.text
        font: control.font
        color: control.enabled ? Style.text : Style.disabledText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    indicator: Icon {
        x: 2 * Style.unit
        y: (control.height - height) / 2
        visible: control.checked
        color: Style.accent
    }
    background: Rectangle {
        color: control.down ? Style.well : control.highlighted ? Style.controlHovered : "transparent"
    }
}
