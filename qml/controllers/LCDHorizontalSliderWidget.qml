import QtQuick 2.15
import VarrowComponents 1.0

/// A gain or a pan at the bottom of a controller's screen.
Rectangle {
    property alias text: caption.text
    /// Both from 0 to 1: the bar lies between them.
    property real origin: 0
    property real value: 0

    height: caption.height
    color: Style.well

    Rectangle {
        x: Math.min(parent.origin, parent.value) * parent.width
        width: Math.max(1, Math.abs(parent.value - parent.origin) * parent.width)
        height: parent.height
        color: Style.faded(Style.accent, 0.6)
    }
    LCDTextWidget {
        id: caption
        width: parent.width
        color: "white"
    }
}
