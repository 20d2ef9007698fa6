import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.CheckBox {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize
    padding: Style.unit
    leftPadding: 0
    spacing: 2 * Style.unit
    font.pixelSize: Style.bodyText

    indicator: Rectangle {
        x: control.text === "" ? (control.width - width) / 2 : control.leftPadding
        y: (control.height - height) / 2
        width: 5 * Style.unit
        height: width
        radius: Style.radius - 1
        color: control.checkState === Qt.Unchecked ? control.hovered ? Style.control : Style.well : Style.accent
        border.width: control.checkState === Qt.Unchecked ? 1 : 0
        border.color: Style.strongBorder
        opacity: control.enabled ? 1 : 0.4

        Icon {
            anchors.centerIn: parent
            visible: control.checkState !== Qt.Unchecked
            name: control.checkState === Qt.Checked ? "check" : "dash"
            color: Style.litText
        }
        FocusRing { target: control }
    }
    contentItem: PlainText {
        leftPadding: control.indicator.width + (control.text === "" ? 0 : control.spacing)
        text: control.text
        font: control.font
        color: control.enabled ? Style.text : Style.disabledText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
}
