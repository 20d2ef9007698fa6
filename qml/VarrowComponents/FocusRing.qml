import QtQuick 2.15

/// Shows which control the keyboard and the wheel act on. Lies around its parent.
Rectangle {
    property Item target: parent

    anchors.fill: parent
    anchors.margins: -2
    color: "transparent"
    radius: Style.radius + 2
    border.width: 2
    border.color: Style.accent
    visible: target.activeFocus
}
