import QtQuick 2.15
import QtTest 1.15
import VarrowComponents 1.0

/// Works on the inputs of a unit in another process, beside a neighbour on the same unit.
Rectangle {
    id: window

    width: 1280
    height: 800
    color: Style.background

    Loader {
        id: root
        anchors.fill: parent
        focus: true
    }

    Hand {
        name: "InputsOverTheNetwork"
        when: windowShown
        window: window

        function initTestCase() {
            root.source = "qrc:/Root.qml"
            verify(rack.switchOn("16"))
            systemManager.connectToUnit("127.0.0.1", "Admin", "")
            tryVerify(() => systemManager.connectedToUnit, 20000)
            verify(!systemManager.isRunningOffline)
            click("Inputs")
        }
        function cleanupTestCase() {
            neighbour.leave()
            systemManager.disconnectFromUnit()
            tryVerify(() => !systemManager.connectedToUnit, 20000)
            rack.switchOff()
        }

        function test_1_aFader() {
            const fader = find("Level of 1: Input 1"), other = neighbour.driver("127.0.0.1/Mixer", 0x7000)
            fader.setRaw(32768)
            tryCompare(other, "networkValue", 32768)
            other.networkValue = 30000
            tryCompare(fader, "raw", 30000)
        }
        function test_2_theEqualiser() {
            const gain = neighbour.driver("127.0.0.1/Parametric EQ, Input Channel 01 - Intermediate", 0x1008)
            click("1: Input 1")
            const band = find("3", item => item.hand !== undefined)
            tryCompare(gain, "networkValue", 32768)
            mouseDrag(band, 20, 20, 60, -50)
            // The last of the hand's values has reached the neighbour, too.
            const own = systemManager.inputChannelBackend(0).bandDriverInterface.bands[2].gainDriver
            tryVerify(() => own.networkValue > 32768 && gain.networkValue === own.networkValue)
            const y = band.y
            gain.networkValue = 32768
            tryVerify(() => band.y > y)
        }
    }
}
