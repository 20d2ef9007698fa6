import QtQuick 2.15
import Qt.labs.platform 1.1

/// Asks for a file as the user's desktop does.
FileDialog {
    id: dialog

    property var choice: ({})

    function choose(choice) {
        dialog.choice = choice
        open()
    }

    folder: StandardPaths.writableLocation(StandardPaths.DocumentsLocation)
    fileMode: choice.save ? FileDialog.SaveFile : choice.several ? FileDialog.OpenFiles : FileDialog.OpenFile
    nameFilters: [choice.filter || ""]
    defaultSuffix: choice.suffix || ""
    onAccepted: choice.accepted(choice.several ? files : file)
}
