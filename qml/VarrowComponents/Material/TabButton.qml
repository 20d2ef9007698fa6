import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

/// Tab comes to one of a row, and arrow keys go on from there.
T.TabButton {
    id: control

    function step(places) {
        const row = Array.from(parent.children).filter(item => item instanceof T.TabButton && item.enabled)
        const next = row[row.indexOf(control) + places]
        if (!next)
            return
        next.forceActiveFocus(Qt.TabFocusReason)
        if (next.checkable)
            next.toggle()
        next.clicked()
    }

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize
    horizontalPadding: 4 * Style.unit
    font.pixelSize: Style.bodyText
    font.weight: Font.Medium
    font.capitalization: Font.MixedCase
    focusPolicy: checked || activeFocus ? Qt.StrongFocus : Qt.ClickFocus
    Keys.onPressed: {
        event.accepted = event.key === Qt.Key_Left || event.key === Qt.Key_Right
        if (event.accepted)
            step(event.key === Qt.Key_Left ? -1 : 1)
    }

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
