import QtQuick 2.15

/// Lies on a control whose value the unit does not have before it is applied: a frame, with a dot at its corner.
Rectangle {
    anchors.fill: parent
    anchors.topMargin: Style.unit
    anchors.bottomMargin: Style.unit
    z: 1
    radius: Style.radius
    color: "transparent"
    border.color: Style.warning
    Accessible.role: Accessible.StaticText
    Accessible.name: qsTr("Not applied")

    Rectangle {
        x: parent.width - width + 2
        y: -2
        width: 2 * Style.unit
        height: width
        radius: width / 2
        color: Style.warning
    }
}
