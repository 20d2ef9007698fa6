import QtQuick 2.15
import QtQuick.Controls 2.15

/// A list whose rows the keyboard walks through. No row moves under the pointer.
ListView {
    id: list

    clip: true
    // Without a row nobody would see that it has the keyboard.
    enabled: count > 0
    activeFocusOnTab: true
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false
    Keys.onPressed: Scrolling.turn(list, event)
    ScrollBar.vertical: ScrollBar { }
    Accessible.role: Accessible.List
}
