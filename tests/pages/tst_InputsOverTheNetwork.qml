import QtQuick 2.15

/// Works on the inputs of a unit in another process, beside a neighbour on the same unit.
PageTest {
    area: "inputs"
    unit: "rack"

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
        tryCompare(gain, "networkValue", 32768)
        const band = wanted("Band 3 handle", item => item.hand !== undefined), graph = band.parent
        rest()
        const flat = band.y, from = band.mapToItem(graph, 20, 20)
        mouseDrag(graph, from.x, from.y, 60, -50)
        until(() => band.y < flat)
        // The last of the hand's values has reached the neighbour, too.
        const own = systemManager.inputChannelBackend(0).bandDriverInterface.bands[2].gainDriver
        until(() => own.networkValue > 32768 && gain.networkValue === own.networkValue)
        gain.networkValue = 32768
        tryCompare(band, "y", flat)
    }
}
