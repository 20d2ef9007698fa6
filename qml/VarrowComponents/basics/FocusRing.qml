import QtQuick 2.15

/// Shows which control the keyboard and the wheel act on. Lies around its parent.
Rectangle {
    property Item target: parent

    anchors.fill: parent
    anchors.margins: -3
    color: "transparent"
    radius: Style.radius + 3
    border.width: 2
    border.color: Style.accent
    visible: target.activeFocus
}
