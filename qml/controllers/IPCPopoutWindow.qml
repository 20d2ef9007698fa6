import QtQuick 2.15
import VarrowComponents 1.0

/// A simulator in a window of its own. Closing the window is the end of both.
SimulationWindow {
    id: window

    required property QtObject simulator
    required property string modelName

    signal ended()

    onVisibleChanged: {
        if (visible)
            return
        sim.active = false
        systemManager.ipcPopoutManager.removeIpSimulator(simulator)
        ended()
        destroy()
    }

    Loader {
        id: sim
        focus: true
        sourceComponent: IPCSim {
            simulator: window.simulator
            modelName: window.modelName
        }
    }
}
