import QtQuick 2.15
import QtQuick.Window 2.15
import VarrowComponents 1.0

/// A simulator in a window of its own. Closing the window is the end of both.
Window {
    id: window

    required property QtObject simulator
    required property string modelName

    signal ended()

    function open() {
        show()
        raise()
        requestActivate()
    }

    // Only as a dialog does it stay above the main window.
    flags: Qt.Dialog
    color: Style.background
    minimumWidth: sim.width + 2 * Style.panelGap
    maximumWidth: minimumWidth
    minimumHeight: sim.height + note.height + 3 * Style.panelGap
    maximumHeight: minimumHeight
    width: minimumWidth
    height: minimumHeight
    onVisibleChanged: {
        if (visible)
            return
        sim.active = false
        systemManager.ipcPopoutManager.removeIpSimulator(simulator)
        ended()
        destroy()
    }

    Connections {
        target: Shell
        function onClosePopups() { window.close() }
    }
    Loader {
        id: sim
        x: Style.panelGap
        y: Style.panelGap
        focus: true
        Keys.onEscapePressed: window.close()
        sourceComponent: IPCSim {
            simulator: window.simulator
            modelName: window.modelName
        }
    }
    SimulationNote { id: note }
}
