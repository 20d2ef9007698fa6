import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0

/// The library of one block or channel: stores what that holds now, and recalls onto it.
PageDialog {
    id: popup

    readonly property QtObject manager: systemManager.libraryManager
    /// Input, zone, way, whether it is the primary equaliser, and the type of entries.
    property var place: []
    property int type: 0
    property string channelName: ""
    /// What was done last.
    property string outcome: ""

    function openLibraryPopup(whichInput, whichZone, whichXOver, libraryType, isPrimaryPEQ) {
        place = [whichInput, whichZone, whichXOver, isPrimaryPEQ, libraryType]
        type = libraryType
        channelName = whichInput >= 0 ? qsTr("Input %1").arg(systemManager.inputChannelBackend(whichInput).numberedName)
                                      : qsTr("Zone %1").arg(systemManager.zoneChannelBackend(whichZone).numberedName)
        if (whichXOver >= 0)
            channelName += ", " + systemManager.zoneChannelBackend(whichZone).crossover.wayNames[whichXOver]
        outcome = ""
        manager.updateAll()
        manager.selectedType = libraryType
        open()
    }
    /// A crossover's loudspeakers may get other frequencies: that is asked first.
    function askToRecall() {
        const crossovers = [LibraryEntryType.LIBRARY_ENTRY_XOVER_2WAY, LibraryEntryType.LIBRARY_ENTRY_XOVER_3WAY,
                            LibraryEntryType.LIBRARY_ENTRY_XOVER_4WAY]
        if (crossovers.includes(type) && systemManager.zoneChannelBackend(place[1]).crossover.feedsOutputs())
            Shell.ask({ title: qsTr("Recall \"%1\"?").arg(list.chosen.name),
                        text: qsTr("The outputs of its ways get other frequencies. Turn the amplifiers down first."),
                        accept: qsTr("Recall"), reject: qsTr("Cancel"), destructive: true, accepted: recall })
        else
            recall()
    }
    function recall() {
        outcome = ""
        const refusal = manager.recallLibraryEntry(...place, list.chosen.name, list.chosen.isUserEntry)
        if (refusal !== "")
            Shell.ask({ title: qsTr("Not recalled"), sign: "warning", text: refusal })
    }
    function store(name) {
        outcome = ""
        manager.storeLibraryEntry(...place, name)
    }

    width: 140 * Style.unit
    title: manager.titleOf(type)
    acceptText: qsTr("Close")
    rejectText: ""
    acceptable: !manager.busy

    Connections {
        target: popup.manager
        // What was stored may be deleted or have another name now.
        function onLibraryEntriesChanged() { popup.outcome = "" }
        function onStored(name) {
            popup.outcome = qsTr("\"%1\" is stored.").arg(name)
            list.choose(popup.type, name)
        }
        function onRecalled(name) { popup.outcome = qsTr("\"%1\" is recalled.").arg(name) }
    }
    Remark {
        text: popup.channelName
    }
    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        LibraryList {
            id: list
            Layout.fillWidth: true
            Layout.preferredHeight: 72 * Style.unit
            entries: popup.visible ? popup.manager.libraryEntriesForSelectedType : []
            showsTypes: false
            emptyText: qsTr("Nothing is stored yet.")
            onActivated: popup.askToRecall()
        }
        Column {
            id: acts
            Layout.alignment: Qt.AlignTop
            Layout.preferredWidth: 30 * Style.unit

            Button {
                width: acts.width
                enabled: list.chosen !== null
                text: qsTr("Recall")
                onClicked: popup.askToRecall()
            }
            Button {
                width: acts.width
                text: qsTr("Store New...")
                onClicked: list.askForName(qsTr("Store New"), qsTr("Store"), popup.type, "", popup.store)
            }
            Button {
                width: acts.width
                enabled: list.mayChange
                text: qsTr("Overwrite...")
                onClicked: {
                    const name = list.chosen.name
                    Shell.ask({ title: qsTr("Overwrite \"%1\"?").arg(name), accept: qsTr("Overwrite"),
                                reject: qsTr("Cancel"), destructive: true, about: systemManager.sceneManager.recalls,
                                accepted: () => popup.store(name) })
                }
            }
            Button { width: acts.width; enabled: list.mayChange; text: qsTr("Rename..."); onClicked: list.rename() }
            Button { width: acts.width; enabled: list.mayChange; text: qsTr("Delete..."); onClicked: list.remove() }
        }
    }
    Item {
        width: parent.width
        height: 5 * Style.unit

        ProgressBar {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            visible: popup.manager.busy
            indeterminate: true
        }
        StatusItem {
            visible: popup.outcome !== ""
            text: popup.outcome
            good: true
        }
    }
}
