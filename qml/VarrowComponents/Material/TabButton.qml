import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.TabButton {
    id: control

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize
    horizontalPadding: 4 * Style.unit
    font.pixelSize: Style.bodyText
    font.weight: Font.Medium
    font.capitalization: Font.MixedCase

    contentItem: PlainText {
        text: control.text
        font: control.font
        color: !control.enabled ? Style.disabledText : control.checked || control.hovered ? Style.text
                                                                                         : Style.secondaryText
        elide: Text.ElideRight
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    background: Item {
        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: 2
            color: Style.accent
            visible: control.checked
        }
        FocusRing {
            target: control
            anchors.margins: 2
        }
    }
}
