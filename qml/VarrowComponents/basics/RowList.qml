import QtQuick 2.15
import QtQuick.Controls 2.15

/// A list whose rows the keyboard walks through. No row moves under the pointer.
ListView {
    id: list

    clip: true
    activeFocusOnTab: count > 0 || activeFocus
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false
    Keys.onPressed: Scrolling.turn(list, event)
    ScrollBar.vertical: ScrollBar { }
    Accessible.role: Accessible.List
}
