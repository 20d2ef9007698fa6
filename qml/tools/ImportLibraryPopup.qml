import QtQuick 2.15
import VarrowComponents 1.0

/// Asks for an archive, and takes the entries that the user ticks out of it.
ArchivePopup {
    id: popup

    readonly property QtObject manager: systemManager.libraryManager

    function begin() {
        Shell.chooseFile({ title: qsTr("Select library archive file"), filter: qsTr("Library archive files (*.lba)"),
                           accepted: url => {
                               if (manager.setImportArchive(url))
                                   open()
                           } })
    }

    title: qsTr("Select libraries to import")
    acceptText: qsTr("Import")
    entries: manager.archiveLibraryEntries
    onSelectAll: manager.selectAllArchiveLibraries()
    onDeselectAll: manager.deselectAllArchiveLibraries()
    onRejected: manager.clearImportArchive()
    onAccepted: {
        if (!manager.importArchiveLibrariesCollide())
            return manager.importArchiveLibraries()
        Shell.ask({ title: qsTr("Overwrite entries"),
                    text: qsTr("Warning: imported libraries with the same name and\ntype will overwrite current versions.\n\nContinue?"),
                    accept: qsTr("Overwrite"), reject: qsTr("Cancel"), destructive: true,
                    accepted: manager.importArchiveLibraries, rejected: () => popup.open() })
    }
}
