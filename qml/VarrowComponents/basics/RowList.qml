import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Window 2.15

/// A list whose rows the keyboard walks through. No row moves under the pointer.
ListView {
    id: list

    /// By a click or an arrow, since the list has got the keyboard. Until then Enter does nothing with a row: it may be one
    /// too many from a question, or be meant for the dialog.
    property bool hasChosen: false

    clip: true
    // A row that is still being made in the background would miss its unit when that goes.
    cacheBuffer: 0
    // Without a row nobody would see that it has the keyboard.
    enabled: count > 0
    activeFocusOnTab: true
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false
    onActiveFocusChanged: {
        // Another window only borrows the keyboard.
        if (!activeFocus && Window.active)
            hasChosen = false
    }
    Keys.onPressed: {
        if (event.text === "")
            hasChosen = true
        Scrolling.turn(list, event)
    }
    ScrollBar.vertical: ScrollBar { }
    Accessible.role: Accessible.List
}
