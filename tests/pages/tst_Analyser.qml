import QtQuick 2.15

/// With a unit whose meters move.
PageTest {
    unit: "none"

    function connectToRack() {
        systemManager.connectToUnit("127.0.0.1", "Admin", "")
        tryVerify(() => systemManager.connectedToUnit && !systemManager.isBusy, patience)
    }
    /// In whole dB: the bar that stands over this label.
    function level(side, label) {
        const spectrum = wanted(side, item => item.meters !== undefined)
        const meter = find(label, item => item.parent.parent.parent === spectrum).parent
        return Math.round(48 * (meter.driver.value - 1))
    }

    function test_1_aToneStandsOverItsBand() {
        verify(rack.switchOnWithCard(0))
        connectToRack()
        go("tools", "analyser")
        compare(level("Left", "1k"), -48)
        systemManager.monitorZonePoint(0, 10)
        rack.ask("tone")
        until(() => [level("Left", "1k"), level("Left", "2k"), level("Right", "1k"), level("Right", "20")].join() === "-6,-15,-12,-48")
        draw("analyser-tone")
    }
    function test_2_theGraphicEqualiserShowsItToo() {
        go("zones", "zones", { channel: 0, block: "geq" })
        click("Monitor RTA")
        tryCompare(systemManager.rtaBackend.peakBandDriver, "integerValue", 17)
        draw("geq-tone")
    }
    function test_3_disconnectingEndsTheListening() {
        systemManager.disconnectFromUnit()
        sees("Disconnected")
        click("OK")
        connectToRack()
        // The listen point is told before this.
        until(() => systemManager.audioPlaybackBackend.kBytesFree > 1)
        sees("Listen: Off")
    }
}
