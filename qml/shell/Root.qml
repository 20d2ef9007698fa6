import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import QtQuick.Window 2.15
import Varrow 1.0
import VarrowComponents 1.0
import VarrowEnums 1.0

/// All that the window shows: the areas with their pages, what is true on every page around them, and what covers them
/// for a moment.
FocusScope {
    id: root

    readonly property var areas: table.all.filter(area => area.tabs.length > 0)
    readonly property bool connected: systemManager.connectedToUnit
    /// The unit may ask before its pages are there.
    readonly property bool hasUnit: connected || systemManager.connectingToUnit
    /// The names of what is open.
    property string area: "unit"
    property string tab: "unit"
    readonly property Item page: pageLoader ? pageLoader.item : null

    /// Each area has a help page, and each tab an anchor there. A page or a dialog that knows better has a `helpPlace`.
    readonly property string helpPlace: Shell.dialogWithHelp && Shell.dialogWithHelp.visible ? Shell.dialogWithHelp.helpPlace
                                        : page && page.helpPlace || area + ".htm#" + tab

    /// The row of the table.
    property var openTab: null
    property Loader pageLoader: null
    /// By area, the tab that was open when it was left.
    property var lastTabs: ({})

    /// The last one that had the keyboard. Disabled, as "Apply" when it has been pressed, it has left that to the page.
    property Item lastControl: null
    /// True for a moment when pop-ups have closed by themselves or a unit has come or gone.
    readonly property alias refusesClicks: unseen.running

    // What has happened since somebody looked at the event log.
    readonly property bool isLogOpen: area === "unit" && tab === "log"
    property int newErrors: 0
    /// The new errors that the unit has reported.
    property int newUnitErrors: 0
    /// The last new error in the combined log, whose rows move.
    property QtObject newestError: null
    property bool hasNotifications: false

    function isAvailable(tab) {
        return tab.needsUnit === false || systemManager.connectedToUnit && (!tab.needs || systemManager[tab.needs])
    }
    function tabsOf(areaId) {
        return table.all.find(area => area.id === areaId).tabs
    }
    /// Without a tab the area is as it was left. A page that is given a subject has a function show(subject).
    function go(areaId, tabId, subject) {
        const tabs = tabsOf(areaId).filter(isAvailable)
        const wanted = tabId ? tabs.find(tab => tab.id === tabId) : tabs.find(tab => tab.id === lastTabs[areaId]) || tabs[0]
        if (!wanted)
            return console.warn("There is no page " + areaId + "/" + tabId)
        area = areaId
        tab = lastTabs[areaId] = wanted.id
        openTab = wanted
        warning.hasRoom = connected && systemManager.dIPSwitchWarning !== ""
        if (subject !== undefined)
            page.show(subject)
    }
    /// The keyboard goes to where it was on the page. On a new one no control has it until somebody chooses one.
    function enterPage() {
        // Nothing moves under the finger that has chosen the page.
        stage.forceActiveFocus(Window.window.focusReason)
    }
    /// By Tab, where no control has the keyboard: on from the last one that had it on the page.
    function step(isForward) {
        if (!stage.activeFocus) {
            enterPage()
            if (Scrolling.controlOf(Window.activeFocusItem))
                return
        }
        // Behind another window nothing has the keyboard yet.
        const here = Window.activeFocusItem || stage
        let around = lastControl && lastControl.visible ? lastControl.parent : null
        while (around && around !== here)
            around = around.parent
        const start = around ? lastControl : here
        start.nextItemInFocusChain(isForward)
            .forceActiveFocus(isForward ? Qt.TabFocusReason : Qt.BacktabFocusReason)
    }
    /// A control that has gone would still take the keys, and nobody would see where they go.
    function leaveHidden() {
        const control = Window.activeFocusItem
        if (!control || control.visible)
            return
        control.focus = false
        if (activeFocus)
            enterPage()
    }
    function goHome() {
        if (connected)
            go(areas[0].id)
        else
            go("unit", "unit")
    }

    /// The badge of events leads to them.
    function openFromRail(areaId) {
        if (areaId !== "unit" || newErrors === 0 && !hasNotifications)
            return go(areaId)
        const row = newErrors > 0 ? systemManager.eventLogCombined.indexOf(newestError) : -1
        go("unit", "log", row < 0 ? undefined : row)
        forgetEvents()
    }
    function forgetEvents() {
        newErrors = newUnitErrors = 0
        hasNotifications = false
    }

    focus: true
    // Controls know their neighbours. Where none has the keyboard, as in a view that has just opened, Tab would begin at the
    // window's first control.
    Keys.onTabPressed: step(true)
    Keys.onBacktabPressed: step(false)
    onIsLogOpenChanged: {
        if (isLogOpen)
            forgetEvents()
    }
    onConnectedChanged: {
        goHome()
        // The tab that was clicked last may have gone with its unit.
        const keyboard = connected ? rail : stage
        keyboard.focus = true
        unseen.cover()
        const presets = systemManager.sceneManager
        // Nobody thinks of it who goes on with yesterday's work.
        if (connected && systemManager.isRunningOffline && presets.lastSceneNumberRecalled === presets.powerUpSceneNumber)
            Shell.tell(qsTr("The startup preset is recalled. Undo Recall takes it back."), "warning")
    }
    onHasUnitChanged: {
        if (hasUnit) {
            // What the last unit has reported says nothing of this one.
            newErrors -= newUnitErrors
            newUnitErrors = 0
            hasNotifications = false
            return
        }
        questions.keep(question => !question.ofUnit)
        files.close()
    }
    Component.onCompleted: {
        goHome()
        systemManager.announceEarlierEvents()
    }

    Areas { id: table }
    Shortcut {
        sequence: "F1"
        // Also over a dialog, and from a simulator's window.
        context: Qt.ApplicationShortcut
        onActivated: systemManager.showHelpContext(root.helpPlace)
    }
    Connections {
        target: systemManager
        function onShowMainDialogSignal(dialogMessage, jumpToUnitTab, title, isFault) {
            if (jumpToUnitTab)
                root.go("unit", "unit")
            Shell.ask({ title: title, sign: isFault ? "warning" : "info", text: dialogMessage, stays: isFault })
        }
        function onForceCloseAllPopups(forOtherChannels) {
            const wasElsewhere = !root.activeFocus
            Shell.dropEntry()
            Shell.closePopups(forOtherChannels)
            if (wasElsewhere && root.activeFocus) {
                rail.forceActiveFocus()
                // A question that stays comes back at once, as the one about the clock while a unit tells its channels.
                if (forOtherChannels && questions.waiting.length === 0) {
                    unseen.cover()
                    Shell.tell(qsTr("What was not finished is lost: somebody else has changed the channels."), "warning")
                }
            }
        }
        // What has been asked may be more than the user may do now.
        function onCurrentUserPermissionsChanged() {
            if (!root.connected || systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION))
                return
            questions.refuseOfUnit()
            files.close()
        }
        function onJumpToZonesConfigSignal() { root.go("configure", "channels") }
        function onCompletedRestoringConfig() { Shell.tell(qsTr("The configuration is restored."), "check") }
        function onUnitTimeSyncNeededSignal() {
            const clock = systemManager.dateTimeManager
            if (!systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION))
                return Shell.tell(qsTr("The unit's clock differs from this computer's. Admin can set it."), "warning")
            Shell.ask({
                title: qsTr("Set the unit's clock to this computer's time?"),
                text: qsTr("Unit: %1\nThis computer: %2").arg(clock.unitTimeString).arg(clock.localTimeString)
                      + "\n\n" + Shell.aboutClock,
                // The question comes by itself: whoever presses Enter twice to log in has not read it.
                accept: qsTr("Set"), reject: qsTr("Leave it"), destructive: true, ofUnit: true,
                accepted: systemManager.syncUnitToLocalTime
            })
        }
        function onCompletedWritingConfig(fileName, folder) {
            Shell.tell(qsTr("The backup %1 is written to %2.").arg(fileName).arg(folder), "check")
        }
        function onErrorOccurred(whichComboEntry, errorText) {
            // Also while the log is open: by the time that somebody comes back, other events have pushed it out of view.
            ++root.newErrors
            root.newestError = systemManager.eventLogCombined.get(whichComboEntry)
            if (root.newestError.isUnitEvent)
                ++root.newUnitErrors
            if (!root.isLogOpen)
                logoBar.notice.show(errorText, "warning", () => root.openFromRail("unit"))
        }
        function onNotificationOccurred() { root.hasNotifications = true }
        function onOldEventsSuppressed() { root.forgetEvents() }
    }
    // A dialog that closes gives the keyboard back to whatever had it, too.
    Window.onActiveFocusItemChanged: {
        const control = Window.activeFocusItem
        if (activeFocus && control && control.activeFocusOnTab)
            lastControl = control
        Qt.callLater(leaveHidden)
    }
    Connections {
        target: root.Window.activeFocusItem
        function onVisibleChanged() { Qt.callLater(root.leaveHidden) }
    }
    Connections {
        target: Shell
        function onAsk(question) { questions.ask(question) }
        function onTell(text, sign) { logoBar.notice.show(text, sign, null) }
        function onPick(model) { picker.open(model) }
        function onPickAgain(backend, create) {
            if (picker.opened && picker.model.resultObject() === backend)
                picker.refill(create())
        }
        function onOpenLibrary(input, zone, way, type, isPrimaryPEQ) {
            library.active = true
            library.item.openLibraryPopup(input, zone, way, type, isPrimaryPEQ)
        }
        function onChooseFile(choice) {
            files.choice = choice
            files.open(choice)
        }
        function onPageWanted(area, tab, subject) {
            root.go(area, tab, subject)
            root.enterPage()
        }
    }

    ColumnLayout {
        anchors.fill: parent
        spacing: 0

        LogoBar {
            id: logoBar
            Layout.fillWidth: true
            Layout.preferredHeight: 11 * Style.unit
        }
        RowLayout {
            spacing: 0

            // Takes no keys. It has the keyboard when a unit is connected or a pop-up has closed by itself: whoever was typing
            // there has not seen it yet, and the next letter would mute the channel behind it.
            Column {
                id: rail
                Layout.preferredWidth: 16 * Style.unit
                Layout.fillHeight: true
                topPadding: Style.unit

                Repeater {
                    model: root.areas
                    RailButton {
                        width: rail.width
                        text: modelData.name
                        icon.name: modelData.id
                        key: modelData.key
                        enabled: modelData.tabs.some(root.isAvailable)
                        isOpen: root.area === modelData.id
                        errors: modelData.id === "unit" ? root.newErrors : 0
                        hasNotifications: modelData.id === "unit" && root.hasNotifications
                        onClicked: {
                            root.openFromRail(modelData.id)
                            root.enterPage()
                        }
                    }
                }
            }
            ColumnLayout {
                spacing: 0

                Banner {
                    id: warning

                    /// The banner gets room, or loses it, only with another page: none moves under the pointer.
                    property bool hasRoom: false

                    Layout.fillWidth: true
                    Layout.leftMargin: Style.panelGap
                    Layout.rightMargin: Style.panelGap
                    visible: hasRoom
                    opacity: text === "" ? 0 : 1
                    text: systemManager.dIPSwitchWarning
                    sign: "warning"
                    colour: Style.warning
                    canBeClosed: text !== ""
                    onClosed: systemManager.dIPSwitchWarning = ""
                }
                Item {
                    Layout.fillWidth: true
                    Layout.fillHeight: true

                    Tabs {
                        id: tabBar
                        anchors { left: parent.left; right: parent.right; leftMargin: Style.panelGap; rightMargin: Style.panelGap }
                        visible: tabs.length > 1
                        tabs: root.tabsOf(root.area).map(tab => ({ id: tab.id, name: tab.name, enabled: root.isAvailable(tab) }))
                        current: root.tab
                        view: stage
                        onChosen: root.go(root.area, id)
                    }
                    FocusScope {
                        id: stage
                        anchors.fill: parent
                        focus: true

                        Repeater {
                            id: pages

                            readonly property var all: [].concat(...root.areas.map(area => area.tabs))

                            model: all.length

                            // A page is made when it is first opened. It stays for the next time, but not without its unit.
                            Loader {
                                id: loader

                                readonly property var tab: pages.all[index]
                                readonly property bool isOpen: root.openTab === tab
                                readonly property bool isAvailable: root.isAvailable(tab)

                                function follow() {
                                    active = isAvailable && (active || isOpen)
                                    if (isOpen)
                                        root.pageLoader = loader
                                }

                                // A hidden page keeps its size: to lay out what nobody sees takes long.
                                anchors.fill: isOpen ? parent : undefined
                                anchors.topMargin: root.areas.some(area => area.tabs.length > 1 && area.tabs.includes(tab))
                                                   ? tabBar.height : 0
                                visible: isOpen
                                focus: isOpen
                                active: false
                                source: tab.page
                                // A reader says which page has come while none of its controls has the keyboard.
                                Accessible.role: Accessible.Pane
                                Accessible.name: tab.name
                                onIsOpenChanged: follow()
                                onIsAvailableChanged: follow()
                                Component.onCompleted: follow()

                                // Where it goes, all of the page is painted anew. Without it the software renderer would
                                // find out what has changed item by item, which takes longer than to paint.
                                Rectangle {
                                    anchors.fill: parent
                                    z: -1
                                    color: Style.background
                                }
                            }
                        }
                    }
                }
            }
        }
        Item {
            Layout.fillWidth: true
            Layout.preferredHeight: Style.touchSize
            visible: root.connected
            // Tab would lead behind the banner.
            enabled: !silence.visible

            ListenStatus { anchors { left: parent.left; leftMargin: Style.unit; right: status.left } }
            StatusBar { id: status; anchors { right: parent.right; rightMargin: Style.unit } }
            // Over what is out of date, too. A line above the page would move all of it by a row, under the pointer. In a
            // window that is too small for the pages it stays in view.
            Banner {
                id: silence
                parent: root.Window.contentItem || root
                anchors { left: parent.left; right: parent.right; bottom: parent.bottom
                          leftMargin: Style.panelGap; rightMargin: Style.panelGap; bottomMargin: Style.unit }
                height: Style.touchSize - Style.unit
                visible: root.connected && systemManager.unitIsSilent
                text: qsTr("%1 does not answer. What you see may be out of date, and changes may not arrive.")
                      .arg(systemManager.connectedUnitName)
                sign: "warning"
                colour: Style.bad
            }
            // Tells a screen reader what it would not say when the banner goes.
            Item {
                visible: !silence.visible
                Accessible.role: Accessible.Notification
                Accessible.name: qsTr("%1 answers.").arg(systemManager.connectedUnitName)
            }
        }
    }

    BusyOverlay {
        readonly property bool connecting: systemManager.connectingToUnit
        readonly property string unit: systemManager.connectedUnitNameOrAddress || systemManager.connectedUnitName
        readonly property int percent: systemManager.connectionCompletionPercent

        page: stage
        busy: systemManager.isBusy
        text: systemManager.writingConfig ? qsTr("Writing configuration")
            : systemManager.restoringConfig ? qsTr("Restoring configuration")
            : !connecting ? qsTr("Applying...")
            : unit === "" ? qsTr("Starting the offline unit") : qsTr("Connecting to %1").arg(unit)
        note: connecting && unit !== "" && percent === 0 ? qsTr("An answer can take half a minute.") : ""
        progress: systemManager.writingConfig || systemManager.restoringConfig ? systemManager.configProgress / 100
                : connecting && percent > 0 ? percent / 100 : -1
        // Nobody has to wait with a unit that does not answer, but half a restore is left to the connection's end.
        canCancel: connecting ? unit !== ""
                 : systemManager.unitIsSilent && !systemManager.writingConfig && !systemManager.restoringConfig
        cancelText: connecting ? qsTr("Cancel") : qsTr("Disconnect")
        onCancelled: systemManager.disconnectFromUnit()
    }
    // A click that was meant for a pop-up which has just closed by itself presses nothing behind it, either. Nor does one
    // more on "Connect" press what is there by then. The rail sets nothing, and is wanted at once.
    UnseenCover {
        id: unseen
        anchors.fill: parent
        anchors.leftMargin: rail.width
    }
    Loader { id: library; active: false; source: "LibraryPopup.qml" }
    GridSelectionTabs { id: picker }
    AskPopup { id: questions }
    FileChooser {
        id: files

        property var choice

        onAccepted: choice.accepted(choice.several ? urls : urls[0])
        onRejected: {
            if (choice.rejected)
                choice.rejected()
        }
    }
}
