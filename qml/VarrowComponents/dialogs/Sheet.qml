import QtQuick 2.15

/// What pop-ups, menus and dialogs are drawn on.
Rectangle {
    color: Style.panel
    radius: Style.radius + 2
    border.color: Style.strongBorder
}
