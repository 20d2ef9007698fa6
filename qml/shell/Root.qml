import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// All that the window shows: the areas with their pages, what is true on every page around them, and what covers them
/// for a moment.
FocusScope {
    id: root

    focus: true

    // Areas and pages stand here once they work. Those that show the connected unit are there as long as it is.
    readonly property var areas: [
        {
            id: "inputs", name: qsTr("Inputs"), key: "Ctrl+2", needsUnit: true, tabs: [
                { id: "channels", name: qsTr("Channels"), page: "InputsForm.qml" }
            ]
        },
        {
            id: "configure", name: qsTr("Configure"), key: "Ctrl+9", needsUnit: true, tabs: [
                { id: "configuration", name: qsTr("Configuration"), page: "UnitConfigManagement.qml" },
                { id: "channels", name: qsTr("Channels"), page: "MixerConfig.qml" },
                { id: "users", name: qsTr("Users"), page: "UserManagement.qml" }
            ]
        },
        {
            id: "unit", name: qsTr("Unit"), key: "Ctrl+0", tabs: [
                { id: "unit", name: qsTr("Unit"), page: "UnitForm.qml" },
                { id: "log", name: qsTr("Event log"), page: "EventLog.qml" }
            ]
        }
    ]
    property int area: areas.length - 1
    /// The open tab of each area.
    property var tabs: areas.map(() => 0)
    readonly property bool connected: systemManager.connectedToUnit

    // What has happened since somebody looked at the event log.
    readonly property bool isLogOpen: areas[area].tabs[tabs[area]].id === "log"
    property int newErrors: 0
    property bool hasNotifications: false

    /// What the open page is to show.
    signal show(var channel)

    function go(areaId, tabId, channel) {
        const place = areas.findIndex(area => area.id === areaId)
        area = place
        if (tabId)
            showTab(areas[place].tabs.findIndex(tab => tab.id === tabId))
        if (channel !== undefined)
            show(channel)
    }
    function showTab(tab) {
        tabs = tabs.map((open, place) => place === area ? tab : open)
    }

    function forgetEvents() {
        newErrors = 0
        hasNotifications = false
    }

    onIsLogOpenChanged: forgetEvents()
    onConnectedChanged: go(connected ? areas[0].id : "unit")

    Connections {
        target: systemManager
        function onShowMainDialogSignal(dialogMessage, jumpToUnitTab) {
            if (jumpToUnitTab)
                root.go("unit", "unit")
            Shell.ask({ text: dialogMessage })
        }
        function onForceCloseAllPopups() {
            questions.clear()
            picker.close()
        }
        function onJumpToZonesConfigSignal() { root.go("configure", "channels") }
        function onCompletedRestoringConfig() {
            logoBar.notice.show(qsTr("The configuration is restored."), "check", Style.good, null)
        }
        function onErrorOccurred(whichComboEntry, errorText) {
            if (root.isLogOpen)
                return
            ++root.newErrors
            logoBar.notice.show(errorText, "warning", Style.bad, () => root.go("unit", "log", whichComboEntry))
        }
        function onNotificationOccurred() { root.hasNotifications = !root.isLogOpen }
        function onOldEventsSuppressed() { root.forgetEvents() }
    }
    Connections {
        target: Shell
        function onAsk(question) { questions.ask(question) }
        function onPick(model) { picker.open(model) }
        function onChooseFile(choice) {
            files.active = true
            files.item.choose(choice)
        }
        function onGo(area, tab, channel) { root.go(area, tab, channel) }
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
                        enabled: root.connected || !modelData.needsUnit
                        isOpen: root.area === index
                        errors: modelData.id === "unit" ? root.newErrors : 0
                        hasNotifications: modelData.id === "unit" && root.hasNotifications
                        onClicked: root.go(modelData.id)
                    }
                }
            }
            ColumnLayout {
                spacing: 0

                Banner {
                    Layout.fillWidth: true
                    Layout.leftMargin: Style.panelGap
                    Layout.rightMargin: Style.panelGap
                    visible: text !== ""
                    text: systemManager.dIPSwitchWarning
                    sign: "warning"
                    colour: Style.warning
                    canBeClosed: true
                    onClosed: systemManager.dIPSwitchWarning = ""
                }
                TabBar {
                    id: tabBar
                    Layout.fillWidth: true
                    Layout.leftMargin: Style.panelGap
                    Layout.rightMargin: Style.panelGap
                    visible: count > 1
                    currentIndex: root.tabs[root.area]

                    Repeater {
                        model: root.areas[root.area].tabs
                        TabButton {
                            text: modelData.name
                            width: implicitWidth
                            horizontalPadding: Style.panelGap
                            onClicked: root.showTab(index)
                        }
                    }
                }
                Item {
                    Layout.fillWidth: true
                    Layout.fillHeight: true

                    Repeater {
                        model: root.areas
                        Repeater {
                            id: pages

                            readonly property var area: modelData
                            readonly property int place: index

                            model: area.tabs
                            Loader {
                                id: page

                                readonly property bool isOpen: root.area === pages.place && root.tabs[root.area] === index

                                readonly property bool hasSubject: root.connected || !pages.area.needsUnit

                                anchors.fill: parent
                                visible: isOpen
                                focus: isOpen
                                // It stays for the next time, but not without what it shows.
                                active: false
                                onIsOpenChanged: if (isOpen) active = true
                                onHasSubjectChanged: active = isOpen && hasSubject
                                Component.onCompleted: active = isOpen
                                source: modelData.page

                                Connections {
                                    target: page.isOpen ? root : null
                                    function onShow(channel) { page.item.show(channel) }
                                }
                            }
                        }
                    }
                }
            }
        }
        StatusBar {
            Layout.fillWidth: true
            Layout.preferredHeight: Style.touchSize
            visible: root.connected
        }
    }

    BusyOverlay {
        readonly property bool connecting: systemManager.connectingToUnit
        readonly property string unit: systemManager.connectedUnitNameOrAddress || systemManager.connectedUnitName
        readonly property int percent: systemManager.connectionCompletionPercent

        busy: systemManager.isBusy
        text: systemManager.writingConfig ? qsTr("Writing configuration")
            : systemManager.restoringConfig ? qsTr("Restoring configuration")
            : !connecting ? qsTr("Applying...")
            : unit === "" ? qsTr("Starting the offline unit") : qsTr("Connecting to %1").arg(unit)
        note: connecting && unit !== "" && percent === 0 ? qsTr("An answer can take half a minute.") : ""
        progress: systemManager.writingConfig || systemManager.restoringConfig ? systemManager.configProgress / 100
                : connecting && percent > 0 ? percent / 100 : -1
    }
    GridSelectionTabs { id: picker }
    AskPopup { id: questions }
    Loader {
        id: files
        active: false
        source: "FileChooser.qml"
    }
}
