import QtQuick 2.15
import QtQuick.Controls 2.15

/// A list whose rows the keyboard walks through. No row moves under the pointer.
ListView {
    id: list

    clip: true
    // A row that is still being made in the background would miss its unit when that goes.
    cacheBuffer: 0
    // Without a row nobody would see that it has the keyboard.
    enabled: count > 0
    activeFocusOnTab: true
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false
    Keys.onPressed: Scrolling.turn(list, event)
    ScrollBar.vertical: ScrollBar { }
    Accessible.role: Accessible.List

    // While there is no current row to show that the keyboard is here.
    FocusRing {
        parent: list
        anchors.margins: 1
        visible: list.activeFocus && list.currentIndex < 0
    }
}
