import QtQuick 2.15

/// Listens, measures, copies and keeps libraries, on a unit in another process that dies in the end.
PageTest {
    unit: "rack"

    function holds(object, parameter, raw) {
        const driver = neighbour.driver("127.0.0.1/" + object, parameter)
        until(() => driver.networkValue === raw, object)
    }
    function pick(name) {
        mouseClick(wanted(name, item => item.isCursor !== undefined))
    }

    function test_1_listening() {
        systemManager.setInputsStereoConfig([false, false, true])
        until(() => systemManager.inputChannelBackend(4).isStereoLHS)
        openBlock("inputs", 4, "gate")
        click("Listen to side chain")
        root.page.forceActiveFocus()
        keyClick(Qt.Key_L)
        systemManager.inputChannelBackend(4).name = "Lectern"
        sees("Listen: I/P5/6(Lectern) Post Gate")
        verify(find("Listen", item => item.highlighted))
        enter("Listen level", "-12")
        holds("Monitor Manager", 0x1001, 32768 - 12 * 256)
        click("Mute listening")
        draw("listening")

        click("Listen: I/P5/6(Lectern) Post Gate")
        verify(wanted("MUTE", item => item.on !== undefined).on)
        draw("analyser")
        systemManager.setZonesConfig(4, [true], [0, 0, 2])
        sees("Listen: Off")
        until(() => !systemManager.isBusy)
    }
    function test_2_everyBlockHasItsTools() {
        const all = "Listen Reset... Copy To... Copy From... Library...", copying = all.slice("Listen ".length)
        const expected = {
            inputs: { source: "Listen", gate: all, insertA: "Listen", peq: all, comp: all, insertB: "Listen", delay: all },
            zones: { sources: copying, insert: "Listen", peq: all, geq: all, comp: all, ambient: copying, delay: all,
                     crossover: "Library...", limiter: all }
        }
        for (const area in expected) {
            for (const block in expected[area]) {
                openBlock(area, 2, block)
                const shown = ["Listen", "Reset...", "Copy To...", "Copy From...", "Library..."].filter(name => find(name))
                compare(shown.join(" "), expected[area][block], area + " " + block)
            }
        }
        openBlock("zones", 2, "geq")
        click("Monitor RTA")
        openBlock("zones", 2, "crossover")
        click("More of High")
        draw("way-menu")
        click("Listen after the filter")
        until(() => systemManager.monitorPointInfo.endsWith("X2 Post Filter"))
        click("More of High")
        click("Delay...")
        click("Listen")
        until(() => systemManager.monitorPointInfo.endsWith("X2 Post Delay"))
        click("Close")
        click("Stop listening")
    }
    function test_3_copyingAndResetting() {
        openBlock("inputs", 0, "delay")
        enter("Delay", "10")
        holds("Delay, Input Channel 01 - Intermediate", 0x1000, 960)
        click("Copy To...")
        click("Zones")
        pick("1/2: Zone 1")
        draw("copy-to")
        click("OK")
        openBlock("zones", 0, "delay")
        reads("Delay", "10.00 ms")
        click("Reset...")
        click("Reset")
        reads("Delay", "0.00 ms")
        click("Copy From...")
        click("Inputs")
        pick("1: Input 1")
        reads("Delay", "10.00 ms")
    }
    function test_4_generatorsAndMetering() {
        go("tools", "generators")
        click("3")
        enter("Frequency", "1k")
        draw("generators")
        click("Pink Noise")
        until(() => find("Frequency") === null)
        click("1")
        reads("Frequency", "440 Hz")

        go("configure", "metering")
        enter("Release", "1s")
        holds("Metering Repeater", 0x15D4, 32768 - 205)
        value("Peak Hold").forceActiveFocus()
        keyClick(Qt.Key_End)
        reads("Peak Hold", "Infinite")
        draw("metering")
    }
    function test_5_libraries() {
        const preset = systemManager.sceneManager.sceneBackends.get(1)
        preset.store()
        until(() => preset.hasData)
        openBlock("zones", 0, "delay")
        click("1/2: Zone 1")
        draw("channel-menu")
        click("Library...")
        until(() => window.activeFocusItem.text === "Store New...")
        keyClick(Qt.Key_Return)
        type("Name", "Wa:rm")
        sees("Invalid file name")
        type("Name", "Worm")
        // Others recall a preset meanwhile: a new entry replaces nothing.
        const presets = systemManager.sceneManager, recalls = presets.recalls()
        neighbour.driver("127.0.0.1/Unit Scene Manager", 0x1000).networkValue = 1
        until(() => presets.recalls() > recalls)
        neighbour.leave()
        click("Store")
        sees("\"Worm\" is stored.")
        draw("library")
        click("Rename...")
        type("Name", "Warm")
        click("Rename")
        until(() => find("\"Worm\" is stored.") === null)
        click("Close")

        openBlock("zones", 3, "delay")
        click("4: Zone 4")
        click("Library...")
        until(() => wanted("Entries").activeFocus)
        keyClick(Qt.Key_Return)
        sees("\"Warm\" is recalled.")
        reads("Delay", "10.00 ms")
    }
    function test_6_theUnitDiesDuringAnOverwrite() {
        rack.freeze(true)
        click("Overwrite...")
        click("Overwrite")
        expectError("")
        sees("\"Warm\" was not stored: the unit has not told its settings. The library is as it was.")
        verify(!systemManager.libraryManager.busy)
        click("OK")
        click("Close")
        rack.freeze(false)
        neighbour.leave()
        systemManager.disconnectFromUnit()
        sees("Disconnected")
        click("OK")
    }
    function test_7_anArchiveWithoutAUnit() {
        go("configure", "libraries")
        draw("libraries")
        click("Warm")
        click("Rename...")
        type("Name", "Warmer")
        click("Rename")
        click("Export Libraries...")
        click("Select All")
        draw("export")
        click("Export...")
        chooseFile("Mine.lba")
        sees("Export complete")
        click("OK")
        click("Delete all...")
        click("Delete all")
        until(() => find("Warmer") === null)

        click("Import Libraries...")
        chooseFile("Mine.lba")
        click("Warmer")
        click("Import")
        sees("Library import complete")
        click("OK")
        sees("Warmer")
    }
}
