import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// Entries of libraries: one of them to choose, or several to tick. F2 renames the chosen one, Delete deletes it.
Rectangle {
    id: list

    property var entries: []
    property bool hasTicks: false
    property bool showsTypes: true
    property string emptyText: ""
    readonly property QtObject chosen: entries[view.currentIndex] || null
    readonly property bool mayChange: !hasTicks && chosen !== null && chosen.isUserEntry
    readonly property QtObject manager: systemManager.libraryManager

    /// A double click, or Enter.
    signal activated()

    function choose(type, name) {
        const place = Array.from(entries).findIndex(entry => entry.libraryTypeInt === type && entry.name === name)
        if (place >= 0)
            view.show(place)
    }
    function takeKeyboard() {
        view.forceActiveFocus()
    }
    /// The present name is empty for a new entry.
    function askForName(title, accept, type, present, accepted) {
        function error(name) {
            const onlyCapitalsDiffer = name !== present && name.toLowerCase() === present.toLowerCase()
            return onlyCapitalsDiffer ? "" : manager.newNameValid(type, name)
        }
        Shell.ask({ title: title, accept: accept, reject: qsTr("Cancel"), accepted: accepted,
                    fields: [{ label: qsTr("Name"), text: present, maximumLength: Math.max(32, present.length),
                               error: name => name === present ? " " : error(name) }] })
    }
    function rename() {
        const type = chosen.libraryTypeInt, present = chosen.name
        askForName(qsTr("Rename %1").arg(present), qsTr("Rename"), type, present, name => {
            view.stay(() => manager.renameLibraryEntry(type, present, name))
            choose(type, name)
        })
    }
    function remove() {
        const type = chosen.libraryTypeInt, name = chosen.name, place = view.currentIndex
        Shell.ask({ title: qsTr("Delete \"%1\"?").arg(name), accept: qsTr("Delete"), reject: qsTr("Cancel"),
                    destructive: true, accepted: () => {
                        view.stay(() => manager.deleteLibraryEntry(type, name))
                        view.show(Math.min(place, view.count - 1))
                    } })
    }

    color: Style.well
    radius: Style.radius

    RowList {
        id: view

        /// Other entries would bring the view back to its beginning.
        function stay(change) {
            const top = contentY
            change()
            forceLayout()
            contentY = top
            returnToBounds()
        }
        function show(place) {
            currentIndex = place
            positionViewAtIndex(place, ListView.Contain)
        }

        anchors.fill: parent
        anchors.margins: Style.unit
        model: list.entries
        onModelChanged: currentIndex = 0
        Accessible.name: qsTr("Entries")
        Keys.onPressed: {
            if (event.key === Qt.Key_F2 && list.mayChange)
                list.rename()
            else if (event.key === Qt.Key_Delete && list.mayChange)
                list.remove()
            else if ((event.key === Qt.Key_Return || event.key === Qt.Key_Enter) && !list.hasTicks && list.chosen)
                list.activated()
            else
                return
            event.accepted = true
        }

        delegate: ItemDelegate {
            id: row

            readonly property QtObject entry: modelData

            width: view.width
            leftPadding: list.hasTicks ? Style.unit : horizontalPadding
            // On a wide page an entry's type would stand too far from its name.
            rightPadding: Math.max(horizontalPadding, width - 150 * Style.unit)
            focusPolicy: Qt.NoFocus
            highlighted: ListView.isCurrentItem && (!list.hasTicks || view.activeFocus)
            Accessible.name: entry.name
            onClicked: {
                view.currentIndex = index
                view.forceActiveFocus(Qt.MouseFocusReason)
                if (list.hasTicks)
                    entry.selected = !entry.selected
            }
            onDoubleClicked: list.hasTicks ? clicked() : list.activated()

            contentItem: RowLayout {
                spacing: Style.smallSpacing

                CheckBox {
                    visible: list.hasTicks
                    focusPolicy: Qt.NoFocus
                    checked: row.entry.selected
                    Accessible.name: row.entry.name
                    onToggled: row.entry.selected = checked
                }
                Label {
                    Layout.fillWidth: true
                    text: row.entry.name
                    font.pixelSize: Style.valueText
                    elide: Text.ElideRight
                }
                Label {
                    text: !row.entry.isUserEntry ? qsTr("Factory") : list.showsTypes ? row.entry.libraryType : ""
                    color: Style.secondaryText
                }
            }
            FocusRing {
                target: view
                anchors.margins: 1
                visible: row.highlighted && view.activeFocus
            }
        }
    }
    Remark {
        anchors.centerIn: parent
        width: parent.width - 2 * Style.largeSpacing
        visible: view.count === 0
        text: list.emptyText
        horizontalAlignment: Text.AlignHCenter
    }
}
