import QtQuick 2.15

/// Works on the zones of an offline unit while they come and go.
PageTest {
    area: "zones"

    function setZones(zones, firstIsPair) {
        systemManager.setZonesConfig(zones, [firstIsPair], [])
        until(() => systemManager.numberOfZones === zones && !systemManager.isBusy
              && systemManager.zonesStereoConfig()[0] === firstIsPair)
    }

    function test_1_aPairIsOneStrip() {
        // In a lower window a strip has no balance.
        resize(1440, 900)
        draw("zones-64")
        setZones(4, true)
        for (const name of ["1/2: Zone 1", "3: Zone 3", "4: Zone 4"])
            sees("Level of " + name)
        compare(find("Level of 5: Zone 5"), null)
        compare(find("Balance of 3: Zone 3"), null)

        const totals = [0x7200, 0x7201].map(total => neighbour.driver("Mixer", total))
        mouseDoubleClickSequence(wanted("Level of 1/2: Zone 1 in dB"))
        keys("-6")
        keyClick(Qt.Key_Return)
        until(() => totals.every(total => total.networkValue === 32768 - 6 * 256))

        wanted("Balance of 1/2: Zone 1").forceActiveFocus()
        keyClick(Qt.Key_Down)
        sees("L 1")
        tryCompare(neighbour.driver("Mixer", 0x7240), "networkValue", 36)
        draw("zones")
    }
    function test_2_theViewMovesToWhatExists() {
        click("4: Zone 4")
        click("4: Zone 4")
        type("Name", "Lobby")
        setZones(2, false)
        until(() => find("Name") === null)
        sees("4: Lobby is gone")
        sees("This page now shows 2: Zone 2.")
        click("OK")
        sees("Level of 2: Zone 2")
        tryCompare(find("Level of 2: Zone 2"), "raw", 32768 - 6 * 256)

        // Its equaliser is the one that the unit has made anew.
        const gain = neighbour.driver("Parametric EQ, Zone Channel 02 - Intermediate", 0x1006)
        tryCompare(gain, "networkValue", 32768)
        gain.networkValue = 32768 + 512
        tryCompare(wanted("Gain", item => item.raw !== undefined), "raw", 32768 + 512)

        setZones(4, false)
        verify(find("Level of 2: Zone 2"), "Whoever works on it stays there")
        setZones(4, true)
        go("zones", "zones", { channel: 1, block: "peq" })
        sees("Level of 1/2: Zone 1")
        draw("zone")

        go("zones", "zones", { channel: 3 })
        go("presets", "presets")
        setZones(2, false)
        go("zones", "zones")
        sees("Level of 1: Zone 1")
        sees("Level of 2: Zone 2")
    }
    function test_2_noFaderIsShorterInAHigherWindow() {
        for (const [area, tab, name] of [["zones", "zones", "Level of 3: Zone 3"], ["inputs", "channels", "Level of 1: Input 1"]]) {
            go(area, tab)
            click("Wide")
            for (let height = 640, before = 0; height <= 1080; height += 8) {
                resize(1280, height)
                const travel = wanted(name, item => item.travel !== undefined).travel
                verify(travel >= before, `${name}: ${travel} at ${height}`)
                before = travel
            }
        }
        go("zones")
    }
    function test_3_noZones() {
        setZones(0, false)
        sees("No zones yet")
        click("Zones and stereo pairs...")
        compare(root.area, "configure")
    }
}
