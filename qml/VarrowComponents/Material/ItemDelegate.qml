import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.ItemDelegate {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize
    horizontalPadding: 3 * Style.unit
    font.pixelSize: Style.bodyText
    font.weight: Font.Normal

    contentItem: PlainText {
        text: control.text
        font: control.font
        color: control.enabled ? Style.text : Style.disabledText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    background: Rectangle {
        radius: Style.radius
        color: control.down ? Style.well : control.highlighted ? Style.controlHovered
             : control.hovered ? Style.control : "transparent"
    }
}
