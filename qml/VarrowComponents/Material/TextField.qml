import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.TextField {
    id: control

    /// The text cannot be taken as it is.
    property bool refused: false

    implicitWidth: 50 * Style.unit
    implicitHeight: Style.touchSize
    topInset: Style.unit
    bottomInset: Style.unit
    leftPadding: 2 * Style.unit
    rightPadding: 2 * Style.unit
    verticalAlignment: TextInput.AlignVCenter
    selectByMouse: true
    font.pixelSize: Style.bodyText
    color: enabled ? Style.text : Style.disabledText
    selectionColor: Style.accent
    selectedTextColor: Style.litText
    placeholderTextColor: Style.secondaryText
    // At the ends of the text the page would take them, and show another channel than the one that is being named.
    Keys.onLeftPressed: event.accepted = cursorPosition === 0 && selectionStart === selectionEnd
    Keys.onRightPressed: event.accepted = cursorPosition === length && selectionStart === selectionEnd
    onActiveFocusChanged: {
        // Who comes by the keyboard replaces the text by typing.
        if (activeFocus && (focusReason === Qt.TabFocusReason || focusReason === Qt.BacktabFocusReason))
            selectAll()
    }

    PlainText {
        anchors.fill: parent
        anchors.leftMargin: control.leftPadding
        anchors.rightMargin: control.rightPadding
        visible: control.length === 0 && control.preeditText === ""
        text: control.placeholderText
        font: control.font
        color: control.placeholderTextColor
        elide: Text.ElideRight
        horizontalAlignment: control.horizontalAlignment
        verticalAlignment: Text.AlignVCenter
    }

    background: Rectangle {
        color: Style.well
        radius: Style.radius
        border.width: control.refused || control.activeFocus ? 2 : 1
        border.color: control.refused ? Style.bad : control.activeFocus ? Style.accent : Style.border
    }
}
