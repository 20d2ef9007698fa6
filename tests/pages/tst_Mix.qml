import QtQuick 2.15

/// Mixes inputs into zones on a unit in another process: in the channels, in Assign and in Crossfades.
PageTest {
    unit: "rack"

    function setZones(zones, firstIsPair) {
        systemManager.setZonesConfig(zones, [firstIsPair], [])
        until(() => systemManager.numberOfZones === zones && !systemManager.isBusy
              && systemManager.zonesStereoConfig()[0] === firstIsPair)
    }
    function matrix() {
        return wanted("Line").parent.parent
    }
    function at(row, column) {
        const grid = matrix()
        return [grid, grid.leftWidth + (column + 0.5) * grid.cellWidth, grid.topHeight + (row + 0.5) * grid.cellHeight]
    }
    function enter(name, text) {
        mouseDoubleClickSequence(wanted(name, item => item.raw !== undefined))
        keys(text)
        keyClick(Qt.Key_Return)
    }

    function test_1_oneSendInThreePlaces() {
        setZones(4, true)
        go("inputs", "channels", { channel: 0, block: "zones" })
        sees("This input is sent into no zone. Use Channels...")
        click("Channels...")
        click("3: Zone 3")
        click("OK")
        enter("Level of 1: Input 1 in 3: Zone 3 in dB", "-3")
        const level = neighbour.driver("127.0.0.1/Mixer", 0x2002)
        tryCompare(level, "networkValue", 32768 - 3 * 256)

        const input = systemManager.inputChannelBackend(0), send = input.activeCrosspoints[0].muteSwitchDriver
        wanted("Level of 1: Input 1 in 3: Zone 3").forceActiveFocus()
        keyClick(Qt.Key_M)
        compare([send.value, input.muteSwitchDriver.value], [true, false])
        keyClick(Qt.Key_M)
        compare(send.value, false)

        click("3: Zone 3")
        compare(root.area, "zones")
        level.networkValue = 32768 - 6 * 256
        tryCompare(wanted("Level of 1: Input 1 in 3: Zone 3"), "raw", 32768 - 6 * 256)
        click("Channels...")
        click("4: Input 4")
        click("Zones")
        click("1/2: Zone 1")
        click("OK")
        sees("Level of 1/2: Zone 1 in 3: Zone 3")
        draw("zone-mix")

        go("routing", "assign")
        verify(systemManager.assignGrid.valueAt(0, 1))
        click("Show fader/mute")
        // On a cell's fader and mute one points at that cell, too.
        const cells = wanted("Inputs", item => item.contentX !== undefined)
        until(() => {
            mouseMove(...at(3, 2))
            mouseMove(...at(0, 1))
            return cells.Accessible.description.startsWith("1: Input 1")
        })
        sees("-6.0")
        mouseDoubleClickSequence(wanted("Level", item => item.raw !== undefined))
        keys("-20")
        mouseMove(...at(9, 0))
        mouseMove(...at(9, 1))
        keyClick(Qt.Key_Return)
        tryCompare(level, "networkValue", 32768 - 20 * 256)
        mouseClick(...at(0, 1), Qt.RightButton)
        sees("Set to 0dB")
        mouseClick(...at(9, 1))
        until(() => !find("Set to 0dB"))
        mouseClick(...at(0, 1), Qt.RightButton)
        click("Set to 0dB")
        tryCompare(level, "networkValue", 32768)
        verify(!systemManager.assignGrid.valueAt(9, 1), "The click that closes the menu assigns nothing")
        mousePress(...at(0, 1))
        click("Set to -Inf")
        mouseRelease(...at(0, 1))
        tryCompare(level, "networkValue", 0)
        keyClick(Qt.Key_F10, Qt.ShiftModifier)
        click("Toggle Mute")
        until(() => systemManager.inputChannelBackend(0).activeCrosspoints[0].muteSwitchDriver.value)
        const [grid, x, y] = at(9, 2), sends = () => systemManager.inputChannelBackend(9).activeCrosspoints
        desktop.doubleClick(grid.mapToItem(everything(), x + 0.4 * grid.cellWidth, y))
        until(() => sends().length === 1)
        settle()
        verify(!sends()[0].muteSwitchDriver.value, "The second click is not for the mute that the first brings")
        draw("assign-levels")
        click("Show fader/mute")
        mouseClick(...at(0, 1))
        until(() => systemManager.inputChannelBackend(0).activeCrosspoints.length === 0)
        until(() => cells.Accessible.description.endsWith(": off"), "A reader hears it")
    }
    function test_2_groupsOfCrosspoints() {
        go("groups")
        click("(For Crosspoint assignment use Assign Tab)")
        click("Control Group 1")
        click("Combined")
        mousePress(...at(2, 0), Qt.LeftButton, Qt.ShiftModifier | Qt.ControlModifier)
        mouseMove(...at(3, 1))
        mouseRelease(...at(3, 1))
        click(systemManager.groupBackend(7).numberedName)
        click("OK")
        until(() => systemManager.assignGrid.textAt(3, 1) === "8")
        draw("assign-groups")

        systemManager.groupBackend(7).faderDriver.networkValue = 32768 + 384
        go("inputs", "channels", { channel: 3, block: "zones" })
        enter("Level of 4: Input 4 in 3: Zone 3 in dB", "-10")
        const fader = wanted("Level of 4: Input 4 in 3: Zone 3")
        tryCompare(fader.markerDriver, "networkValue", 32768 - 8.5 * 256)
        mouseMove(fader, 5, 5)
        mouseMove(fader, 9, 9)
        sees("Control Groups Assigned to XPoint:  Group 8: +1.5 dB")
        draw("input-zones")
        go("routing", "assign")
    }
    function test_3_zonesGoWhileALineIsDrawn() {
        click("Input/Zone")
        mousePress(...at(5, 0), Qt.LeftButton, Qt.ShiftModifier)
        mouseMove(...at(5, 2))
        setZones(2, false)
        mouseRelease(...at(5, 1))
        compare(systemManager.assignGrid.columns, 2)
        verify(!systemManager.assignGrid.cells.some(cell => cell.displayed))
        click("XPoints:")
        compare(systemManager.assignGrid.textAt(3, 1), "8")
    }
    function test_4_crossfades() {
        go("presets", "crossfades")
        click("2: Input 2 ")
        enter("Crossfade time:", "1.5")
        click("Apply to selected Inputs")
        sees("2: Input 2 1.5s")
        tryCompare(neighbour.driver("127.0.0.1/Mixer", 0x7041), "networkValue", 75)
        draw("crossfades")

        click("Input/Zone XPoint")
        mouseClick(...at(1, 1))
        click("Apply to selected Input/Zone XPoints")
        tryCompare(neighbour.driver("127.0.0.1/Mixer", 0x3041), "networkValue", 75)
        click("Deselect all")
        mouseClick(...at(2, 1))
        until(() => root.page.matrix.cells.some(cell => cell.text === "1.5s"))
        draw("crossfades-matrix")
        setZones(0, false)
        sees("Apply to selected Inputs")
    }
}
