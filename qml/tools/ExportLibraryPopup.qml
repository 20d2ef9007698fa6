import QtQuick 2.15
import VarrowComponents 1.0

/// Writes the entries that the user ticks into an archive.
ArchivePopup {
    readonly property QtObject manager: systemManager.libraryManager

    title: qsTr("Select libraries to include in export")
    acceptText: qsTr("Export...")
    entries: visible ? manager.userLibraryEntries : []
    onAboutToShow: manager.deselectAllUserLibraries()
    onSelectAll: manager.selectAllUserLibraries()
    onDeselectAll: manager.deselectAllUserLibraries()
    onAccepted: Shell.chooseFile({ save: true, title: qsTr("Select library archive file"), name: qsTr("Libraries"),
                                   filter: qsTr("Library archive files (*.lba)"), suffix: "lba",
                                   accepted: url => manager.exportUserLibraries(url) })
}
