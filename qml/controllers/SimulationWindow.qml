import QtQuick 2.15
import QtQuick.Window 2.15
import VarrowComponents 1.0

/// What it holds works the unit, as the real thing does: who tries a key there may not mean to silence the house.
Window {
    id: window

    default property alias content: simulation.data

    function open() {
        show()
        raise()
        requestActivate()
    }

    // Only as a dialog does it stay above the main window.
    flags: Qt.Dialog
    color: Style.background
    minimumWidth: simulation.width + 2 * Style.panelGap
    maximumWidth: minimumWidth
    minimumHeight: simulation.height + note.height + 3 * Style.panelGap
    maximumHeight: minimumHeight
    width: minimumWidth
    height: minimumHeight

    Connections {
        target: Shell
        function onClosePopups() { window.close() }
    }
    FocusScope {
        id: simulation
        x: Style.panelGap
        y: Style.panelGap
        width: childrenRect.width
        height: childrenRect.height
        focus: true
        Keys.onEscapePressed: window.close()
    }
    Remark {
        id: note
        width: parent.width
        y: parent.height - height - Style.panelGap
        // Another window may show the same controller of another unit.
        text: qsTr("Operates %1, as the real one does.").arg(systemManager.connectedUnitCaption)
        horizontalAlignment: Text.AlignHCenter
    }
}
