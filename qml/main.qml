import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Window 2.15
import VarrowComponents 1.0

ApplicationWindow {
    id: window

    readonly property Item root: loader.item
    /// What pages are laid out for at least: a full HD screen at 150 %, without its taskbar. On a smaller one they scroll.
    readonly property size leastSize: Qt.size(1016, 632)
    /// What fits on the screen where it is: a smaller one may be left when another is unplugged. The window manager adds
    /// a frame.
    readonly property size room: Qt.size(Math.min(Screen.width, Screen.desktopAvailableWidth) - 2 * Style.unit,
                                         Math.min(Screen.height, Screen.desktopAvailableHeight) - 10 * Style.unit)
    /// Why the item that has the keyboard got it. The program's rules for keys tell that.
    property int focusReason: Qt.OtherFocusReason

    title: systemManager.connectedUnitCaption === "" ? "Zem" : "Zem \u2013 " + systemManager.connectedUnitCaption

    /// A larger screen later on changes nothing: the window would grow by itself when it comes there.
    function keepWithinRoom(least) {
        minimumWidth = Math.min(least.width, room.width)
        minimumHeight = Math.min(least.height, room.height)
    }

    function revealFocus() {
        // What the pointer has chosen is in view, and must not slide away under it. Nor does a window move its pages
        // just for coming to the front.
        const reason = activeFocusItem ? focusReason : Qt.MouseFocusReason
        // A list has made another row the current one, and knows itself whether that is to be seen.
        const list = reason === Qt.OtherFocusReason && activeFocusItem.parent ? activeFocusItem.parent.parent : null
        const isNextRow = list !== null && list.currentItem === activeFocusItem
        if (loader.status === Loader.Ready && reason !== Qt.MouseFocusReason && reason !== Qt.ActiveWindowFocusReason
            && !isNextRow && Scrolling.controlOf(activeFocusItem))
            Scrolling.reveal(activeFocusItem)
    }

    onRoomChanged: keepWithinRoom(Qt.size(minimumWidth, minimumHeight))
    Component.onCompleted: {
        keepWithinRoom(leastSize)
        width = Math.min(1440, room.width)
        height = Math.min(900, room.height)
        visible = true
    }
    // Not at once: the keyboard may have moved because a view hides or moves its items, and is still at it.
    onActiveFocusItemChanged: Qt.callLater(revealFocus)
    onClosing: {
        // What has been typed counts, as it does for whoever leaves the field.
        Shell.leaving()
        const control = activeFocusItem
        if (control) {
            control.focus = false
            control.focus = true
        }
        const doubt = systemManager.disconnectFromUnitConfirm()
        close.accepted = doubt === ""
        if (doubt === "")
            systemManager.closingMainWindow()
        else
            Shell.ask({ title: qsTr("Quit now?"),
                        text: doubt, accept: qsTr("Quit"), reject: qsTr("Cancel"), destructive: true, ofUnit: true,
                        accepted: window.quit })
    }

    /// A restore that is cut off leaves the unit half changed. Nobody can say later how far it came.
    function quit() {
        const state = systemManager.stopRestoring()
        if (state === "")
            Qt.quit()
        else
            Shell.ask({ title: qsTr("Restore failed"), text: state, sign: "warning", accept: qsTr("Quit"),
                        accepted: Qt.quit, rejected: Qt.quit, stays: true })
    }

    // On a small screen the password, which has the keyboard, may have moved the areas out of view.
    Connections {
        target: window.root
        function onConnectedChanged() {
            if (window.root.connected)
                view.contentX = view.contentY = 0
        }
    }
    // The unit may not have answered since the window was closed: the last changes are in doubt.
    Connections {
        target: systemManager
        function onShowMainDialogSignal(text, jump, title, isFault) {
            if (isFault)
                window.visible = true
        }
    }
    // A dialog that is still open must not outlive the overlay in which it is centred.
    Connections {
        target: Qt.application
        function onAboutToQuit() { Shell.closePopups(false) }
    }
    Flickable {
        id: view
        anchors.fill: parent
        contentWidth: Math.max(width, window.leastSize.width)
        contentHeight: Math.max(height, window.leastSize.height)
        interactive: contentWidth > width || contentHeight > height
        boundsBehavior: Flickable.StopAtBounds
        ScrollBar.horizontal: ScrollBar { }
        ScrollBar.vertical: ScrollBar { }

        Loader {
            id: loader
            anchors.fill: parent
            focus: true
            asynchronous: true
            // Half made, it would take clicks and keys already.
            enabled: status === Loader.Ready
            source: "Root.qml"
        }
    }
    Column {
        anchors.centerIn: parent
        visible: systemManager.showSplashScreen && loader.status === Loader.Loading
        spacing: Style.smallSpacing

        Label {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "Zem"
            font.pixelSize: 2 * Style.titleText
        }
        Label {
            text: systemManager.version
            color: Style.secondaryText
        }
    }
}
