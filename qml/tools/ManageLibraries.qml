import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// All that the user has stored in libraries on this computer. It needs no unit.
Form {
    id: page

    readonly property QtObject manager: systemManager.libraryManager
    readonly property bool hasEntries: list.entries.length > 0

    function refresh() {
        if (visible)
            manager.updateAll()
    }

    onVisibleChanged: refresh()
    Component.onCompleted: refresh()

    Box {
        width: parent.width
        title: qsTr("Libraries on this computer")
        tools: [
            Button { text: qsTr("Import Libraries..."); onClicked: importing.begin() },
            Button { text: qsTr("Export Libraries..."); enabled: page.hasEntries; onClicked: exporting.open() }
        ]

        LibraryList {
            id: list
            width: parent.width
            height: page.height - 36 * Style.unit
            entries: page.manager.userLibraryEntries
            emptyText: qsTr("Nothing is stored yet. Press Library on any block, or import an archive.")
            onActivated: rename()
        }
        Item {
            width: parent.width
            height: Style.touchSize

            Row {
                spacing: Style.smallSpacing

                Button { text: qsTr("Rename..."); enabled: list.mayChange; onClicked: list.rename() }
                Button { text: qsTr("Delete..."); enabled: list.mayChange; onClicked: list.remove() }
            }
            Button {
                anchors.right: parent.right
                text: qsTr("Delete all...")
                enabled: page.hasEntries
                onClicked: Shell.ask({ title: qsTr("Delete all entries of all libraries?"),
                                       accept: qsTr("Delete all"), reject: qsTr("Cancel"), destructive: true,
                                       accepted: page.manager.clearUserLibraries })
            }
        }
    }
    ExportLibraryPopup { id: exporting }
    ImportLibraryPopup { id: importing }
}
