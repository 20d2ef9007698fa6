import QtQuick 2.15

/// Decides where the sound of an offline unit comes from and goes to.
PageTest {
    unit: "Zem-16"

    readonly property QtObject zone: systemManager.connectedToUnit ? systemManager.zoneChannelBackend(2) : null

    /// In the open picker.
    function pick(text) {
        mouseClick(wanted(text, item => item.width >= 30 && item.height >= 20))
    }

    function test_1_outputs() {
        systemManager.setZonesConfig(6, [true], [2, 2])
        until(() => systemManager.numberOfZones === 6 && !systemManager.isBusy)
        openBlock("zones", 3, "outputs")
        click("Patch Output")
        pick("1")
        click("OK")
        sees("Local Output 1")
        openBlock("zones", 2, "outputs")
        click("Patch Output")
        pick("1*")
        draw("patch-output-picker")
        click("OK")
        verify(zone.stripOutputs.length === 0)
        draw("patch-output-warning")
        click("OK")
        sees("Local Output 1")
        click("Invert Output")
        openBlock("zones", 0, "outputs")
        sees("Patch High Right")
        draw("patch-outputs")
    }
    function test_2_sources() {
        openBlock("zones", 2, "sources")
        sees("No sources: the zone plays its mix")
        draw("patch-no-sources")
        click("Add Sources")
        click("All off")
        pick("1: Input 1")
        pick("2: Input 2")
        click("OK")
        click("2: Input 1")
        // It stays chosen with another channel, also when somebody adds the former one again.
        const selector = zone.sourceSelector
        selector.sourcesList.get(1).gridItemChosen(0, 5, 0)
        selector.gridItemsChosen(0, [0, 0])
        sees("4: Input 1")
        sees("Selected Source: 2")
        selector.removeSource(3)
        selector.sourcesList.get(1).gridItemChosen(0, 0, 0)
        type("Name", "Bar")
        // A row that is clicked has the keyboard: its arrows went to whatever had it, such as the zone's level.
        click("1: Off")
        keyClick(Qt.Key_Down)
        sees("Selected Source: 2")
        keyClick(Qt.Key_Up)
        // The keyboard chooses one, too, without switching the zone to it.
        wanted("Activate 1: Off").forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Return)
        sees("Selected Source: 2")
        // So do arrows: "Remove" would be for another one than where the keyboard was.
        keyClick(Qt.Key_Up)
        sees("Selected Source: 1")
        compare(selector.currentSource, 0)
        // Whoever switches to a source sees its settings, too: it may not be routed.
        click("Activate 2: Bar")
        click("Move Down")
        sees("Selected Source: 3")
        tryCompare(zone.sourceSelector, "currentSource", 2)
        draw("patch-sources")
        click("Route")
        until(() => zone.activeCrosspoints.length === 1)
        zone.activeCrosspoints[0].muteSwitchDriver.value = true
        sees("Silent: this input is muted here.")
        click("Mute")
        until(() => !zone.activeCrosspoints[0].muteSwitchDriver.value)
        click("Remove")
        sees("Selected Source: 2")
        compare(wanted("Name", item => item.selectAll !== undefined).text, "Input 2")
        // Somebody else removes it: "Remove" is not for the next one.
        click("Input:")
        selector.removeSource(1)
        sees("Nothing was changed")
        click("OK")
        sees("Selected Source: None")
        verify(!wanted("Remove").enabled)
        selector.gridItemsChosen(0, [0, 1])
        sees("Selected Source: 2")
        // Nor does another one that switches all off take its place.
        selector.gridItemsChosen(0, [0xFFFF, 0])
        click("3: Off")
        selector.gridItemsChosen(0, [0, 2])
        sees("4: Input 3")
        sees("Selected Source: 3")
        // It stays chosen where the first one goes.
        selector.removeSource(0)
        sees("Selected Source: 2")
        selector.removeSource(2)
        selector.moveSourceUp(1)
    }
    function test_3_priorityAndAmbient() {
        openBlock("zones", 2, "priority")
        click("Choose Priority Input 1")
        pick("7: Input 7")
        until(() => zone.priorityInput1 !== null)
        draw("patch-priority")
        click("Settings of Priority Input 1")
        sees("Depth")
        draw("patch-priority-settings")
        click("Close")
        openBlock("zones", 2, "ambient")
        click("Channel that hears the room")
        pick("8: Input 8")
        tryCompare(zone.ambientCompensatorBackend, "pointChannelName", "8: Input 8")
        draw("patch-ambient")
    }
    function test_4_theStrip() {
        click("Wide")
        sees("Local Output 1")
        click("Input 2 in 3: Zone 3")
        tryCompare(neighbour.driver("Mixer", 0x2000 + 64 + 2), "networkValue", 32768)
        draw("patch-strips")
        click("Off in 3: Zone 3")
        tryCompare(neighbour.driver("Mixer", 0x2000 + 64 + 2), "networkValue", 0)
        // All that are heard are marked.
        zone.sourceSelector.gridItemsChosen(0, [0, 0, 1, 4])
        const marked = ["Input 1", "Input 2", "Group 5"].map(name => wanted(name + " in 3: Zone 3"))
        for (const input of [0, 1])
            neighbour.driver("Mixer", 0x2000 + 64 * input + 2).networkValue = 32768
        until(() => marked.every(button => button.highlighted))
        const mute = systemManager.zoneInputCrossBackend(2, 0).muteSwitchDriver
        mute.value = true
        until(() => !marked[0].highlighted)
        mute.value = false
        until(() => marked[0].highlighted)
        click("Input 1 in 3: Zone 3")
        until(() => marked[0].highlighted && !marked[1].highlighted && !marked[2].highlighted)
        // What plays is shown first: it may not be routed.
        openBlock("zones", 2, "sources")
        sees("Selected Source: 3")
        // The list leaves the mix alone.
        click("Activate 2: Input 2")
        const level = neighbour.driver("Mixer", 0x2000 + 2)
        tryCompare(level, "networkValue", 0)
        level.networkValue = 32768
        click("3: Input 1")
        until(() => wanted("Activate 3: Input 1").highlighted)
        click("Remove")
        sees("It is still heard: turn it down in the block Mix.")
        click("Wide")
    }
    function test_4_theStripsSourcesStayUnderThePointer() {
        const selector = zone.sourceSelector
        selector.gridItemsChosen(0, [].concat(...[4, 5, 6, 7, 8, 9].map(input => [0, input])))
        until(() => selector.sourcesList.count > 6)
        const list = wanted("Input 2 in 3: Zone 3").ListView.view
        selector.setCurrentSource(0)
        until(() => list.contentY === 0)
        mouseMove(list, 20, 10)
        settle()
        selector.setCurrentSource(6)
        settle()
        compare(list.contentY, 0)
        mouseMove(everything(), 5, 5)
        until(() => list.contentY > 0)
        selector.setCurrentSource(0)

        until(() => list.contentY === 0)
        mouseMove(list, 20, 60)
        const strips = find("Zones", item => item.scrollTo !== undefined), place = strips.contentX
        mouseWheel(list, 20, 60, 0, -120)
        verify(list.contentY > 0)
        verify(list.contentY <= list.height + 1, "No source is passed over")
        for (let i = 0; i < 8; ++i)
            mouseWheel(list, 20, 60, 0, -120)
        compare(strips.contentX, place, "Another zone would be beneath the pointer")
        mouseMove(everything(), 5, 5)
        until(() => list.contentY === 0)
        const finger = touchEvent(list)
        finger.press(1, list, 20, 60).commit()
        for (const y of [50, 40, 30, 20, 10])
            finger.move(1, list, 20, y).commit()
        finger.release(1, list, 20, 10).commit()
        until(() => !list.moving)
        verify(list.contentY > 0, "The finger has scrolled to another source")
        list.contentY = 0

        const other = wanted("Input 2 in 3: Zone 3")
        selector.removeSource(selector.sourcesList.count - 1)
        mouseClick(other)
        compare(selector.currentSource, 0, "Another source may have come beneath the pointer")
    }
    function test_4_whoComesBackFindsTheSourcesInTheirPlaces() {
        const sources = zone.sourceSelector.sourcesList
        zone.sourceSelector.gridItemsChosen(0, [0, 10, 0, 11, 0, 12])
        openBlock("zones", 2, "sources")
        const list = wanted("Activate 1: " + sources.get(0).name).parent.ListView.view
        until(() => list.count > 9)
        list.positionViewAtEnd()
        const before = list.contentY
        verify(before > 0)
        go("presets")
        go("zones")
        compare(list.contentY, before)
    }
    function test_5_anInsert() {
        openBlock("inputs", 1, "insertA")
        click("Return from")
        pick("6")
        systemManager.setInputsStereoConfig([true])
        until(() => systemManager.inputChannelBackend(0).isStereoLHS)
        openBlock("inputs", 0, "insertA")
        sees("Unassigned, Local Input 6")
        sees("In")
        click("Send Right to")
        pick("8")
        click("Return from")
        click("I/O Port Inputs")
        draw("patch-return-picker")
        pick("5/6")
        sees("I/O Port Input 5/6")
        sees("In")
        draw("patch-insert")
        click("Unassign...")
        click("Unassign")
        until(() => find("Local Output 8") === null && find("I/O Port Input 5/6") === null)
    }
    function test_6_theMatrix() {
        go("routing", "patch")
        draw("patch-matrix")
        wanted("3", item => item.header !== undefined).activated()
        sees("Local Input 3")
        draw("patch-socket")
        click("Close")
        wanted("View").choose(1)
        sees("2: Zone 1 RX2")
        verify(systemManager.ioGrid.valueAt(6, 0))
        draw("patch-matrix-zones")
    }
    function test_7_aBackupOfALargerUnit() {
        function change(unit) {
            systemManager.disconnectFromUnit()
            until(() => !systemManager.connectedToUnit)
            connect(unit)
            go("routing", "patch")
            wanted("View").choose(1)
        }
        const file = desktop.makeFile("large.cfg", 0)
        change("Zem-64")
        // Zones 9 to 20 on the twelve outputs, then zones 2 and 3 on the last two, which a Zem-16 lacks.
        const places = Array.from({ length: 12 }, (none, place) => place)
        systemManager.ioGrid.shiftLineClick(places.map(place => place + 8), places)
        systemManager.ioGrid.shiftLineClick([1, 2], [10, 11])
        wanted("To", item => item.choose !== undefined).choose(1)
        systemManager.ioGrid.clicked(3, 102)
        draw("patch-matrix-tether")
        systemManager.writeConfig(file, 0)
        until(() => systemManager.writingConfig)
        until(() => !systemManager.writingConfig && !systemManager.isBusy)

        change("Zem-16")
        systemManager.showRestoreConfigOptions.connect(() => systemManager.continueRestoreConfig(0))
        systemManager.restoreConfig(file)
        until(() => systemManager.restoringConfig)
        until(() => !systemManager.restoringConfig && !systemManager.isBusy)
        until(() => systemManager.ioGrid.valueAt(15, 7))
        compare([systemManager.ioGrid.rows, systemManager.ioGrid.columns], [16, 8])
        draw("patch-matrix-restored")
    }
}
