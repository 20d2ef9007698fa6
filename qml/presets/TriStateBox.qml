import QtQuick 2.15
import VarrowComponents 1.0

/// The face of a box of the recall scope. Light enough for a thousand of them.
Rectangle {
    /// 0 checked, 1 unchecked, 2 partly checked.
    property int status: 1

    width: 5 * Style.unit
    height: width
    radius: Style.radius - 1
    color: status === 0 ? Style.accent : Style.well
    border.width: status === 0 ? 0 : 1
    border.color: status === 2 ? Style.accent : Style.strongBorder

    Icon {
        anchors.centerIn: parent
        visible: parent.status !== 1
        name: parent.status === 2 ? "dash" : "check"
        color: parent.status === 2 ? Style.accent : Style.litText
    }
}
