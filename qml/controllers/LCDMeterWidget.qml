import QtQuick 2.15
import VarrowComponents 1.0

/// A level on a controller's screen.
Rectangle {
    /// 0 to 1.
    property real value: 0

    width: Style.unit
    color: Style.well

    Rectangle {
        anchors.bottom: parent.bottom
        width: parent.width
        height: Math.round(parent.value * parent.height)
        color: parent.value >= 1 ? Style.bad : Style.good
    }
}
