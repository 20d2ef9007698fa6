import QtQuick 2.15
import VarrowComponents 1.0

/// What a screen says of the key next to it.
Rectangle {
    id: button

    property alias text: caption.text
    property bool isOn: false
    property color offColour
    property color litColour

    height: caption.height
    radius: Style.radius - 1
    color: isOn ? litColour : Qt.darker(offColour, 1.6)

    LCDTextWidget {
        id: caption
        x: 2
        width: parent.width - 4
        font.weight: Font.Medium
        color: button.isOn && button.litColour.g > 0.5 ? Style.litText : "white"
    }
}
