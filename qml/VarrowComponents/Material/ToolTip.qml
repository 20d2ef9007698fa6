import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.ToolTip {
    id: control

    // What a click has hidden counts as hovered until the pointer moves.
    readonly property Connections closing: Connections {
        target: control.parent
        function onVisibleChanged() { control.close() }
    }

    x: parent ? (parent.width - implicitWidth) / 2 : 0
    y: -implicitHeight - Style.unit
    implicitWidth: Math.min(implicitContentWidth, 80 * Style.unit) + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    margins: Style.unit
    horizontalPadding: 2 * Style.unit
    verticalPadding: Style.unit
    delay: 500
    // Esc is meant for the typed value or the dialog that has the keyboard.
    closePolicy: T.Popup.CloseOnPressOutsideParent | T.Popup.CloseOnReleaseOutsideParent
    font.pixelSize: Style.bodyText
    font.weight: Font.Normal

    contentItem: PlainText {
        text: control.text
        font: control.font
        color: Style.text
        wrapMode: Text.Wrap
    }
    background: Sheet { }
}
