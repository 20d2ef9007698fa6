import QtQuick 2.15
import QtQuick.Controls 2.15

/// A sign to click on. Its text is for those who can't see it, and for those who wonder.
Button {
    id: button

    flat: true
    ToolTip.visible: hovered
    ToolTip.text: text

    contentItem: Item {
        implicitWidth: sign.width

        Icon {
            id: sign
            anchors.centerIn: parent
            name: button.icon.name
            color: !button.enabled ? Style.disabledText : button.hovered ? Style.text : Style.secondaryText
        }
    }
}
