import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Asks which entries go into an archive, or come out of one.
PageDialog {
    id: popup

    property alias entries: list.entries

    signal selectAll()
    signal deselectAll()

    width: 130 * Style.unit
    showsChannels: false
    acceptable: Array.from(entries).some(entry => entry.selected)

    LibraryList {
        id: list
        width: parent.width
        height: 82 * Style.unit
        hasTicks: true
    }
    Row {
        spacing: Style.smallSpacing

        Button { text: qsTr("Select All"); onClicked: popup.selectAll() }
        Button { text: qsTr("Deselect All"); onClicked: popup.deselectAll() }
    }
}
