import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.TextArea {
    id: control

    implicitWidth: Math.max(50 * Style.unit, contentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(Style.touchSize, contentHeight + topPadding + bottomPadding)
    padding: 2 * Style.unit
    wrapMode: TextEdit.Wrap
    selectByMouse: true
    font.pixelSize: Style.bodyText
    color: enabled ? Style.text : Style.disabledText
    selectionColor: Style.accent
    selectedTextColor: Style.litText

    background: Rectangle {
        color: Style.well
        radius: Style.radius
        border.width: control.activeFocus ? 2 : 1
        border.color: control.activeFocus ? Style.accent : Style.border
    }
}
