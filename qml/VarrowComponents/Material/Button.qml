import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Button {
    id: control

    /// What the button says while it is on.
    property color litColour: Style.accent
    /// The most lines of the text. Where it may have several, it is cut at its end, not in its middle.
    property int lines: 1
    readonly property bool isLit: checked || highlighted

    implicitWidth: Math.max(implicitBackgroundWidth + leftInset + rightInset,
                            implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Style.touchSize
    topInset: Style.unit
    bottomInset: Style.unit
    horizontalPadding: 3 * Style.unit
    font.pixelSize: Style.bodyText
    font.weight: Font.Medium
    font.capitalization: Font.MixedCase

    contentItem: PlainText {
        text: control.text
        font: control.font
        // What is called alike differs at the end: "HANDHELD MIC 01".
        elide: control.lines > 1 ? Text.ElideRight : Text.ElideMiddle
        wrapMode: control.lines > 1 ? Text.Wrap : Text.NoWrap
        maximumLineCount: control.lines
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        color: !control.enabled ? Style.disabledText : control.isLit ? Style.litText : Style.text
    }
    background: Rectangle {
        implicitWidth: Style.touchSize
        radius: Style.radius
        color: control.flat && !control.isLit && !control.hovered && !control.down ? "transparent"
             : control.isLit ? Qt.darker(control.litColour, control.enabled ? control.down ? 1.25 : 1 : 2.5)
             : control.down ? Style.well
             : control.hovered && control.enabled ? Style.controlHovered : Style.control
        border.width: control.flat || control.isLit ? 0 : 1
        border.color: Style.border

        FocusRing { target: control }
    }
}
