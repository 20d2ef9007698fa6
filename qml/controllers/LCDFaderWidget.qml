import QtQuick 2.15
import VarrowComponents 1.0

/// Where a fader stands, on a controller's screen.
Item {
    /// 0 to 1.
    property real value: 0

    width: 2 * Style.unit

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 2
        height: parent.height
        color: Style.strongBorder
    }
    Rectangle {
        y: Math.round((1 - parent.value) * (parent.height - height))
        width: parent.width
        height: Style.unit
        radius: 1
        color: "white"
    }
}
