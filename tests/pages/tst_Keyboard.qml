import QtQuick 2.15
import VarrowComponents 1.0

/// Sets up a site without a pointer.
PageTest {
    function nameOf(item) {
        return item.Accessible.name || item.text || ""
    }
    /// The control that has the keyboard: a list hands it on to its row.
    function control() {
        let item = window.activeFocusItem
        while (item && !item.activeFocusOnTab)
            item = item.parent
        return item
    }
    function tabTo(name) {
        for (let key = 0; key < 100 && !(control() && nameOf(control()) === name); ++key)
            keyClick(Qt.Key_Tab)
        compare(nameOf(control()), name)
        return control()
    }
    function press(name) {
        tabTo(name)
        keyClick(Qt.Key_Space)
        settle()
    }
    function openArea(number) {
        keyClick(Qt.Key_0 + number, Qt.ControlModifier)
        settle()
    }

    unit: "Zem-16"

    function test_1_aSite() {
        const lectern = systemManager.inputChannelBackend(0), other = systemManager.inputChannelBackend(1)
        const before = other.faderDriver.networkValue
        openArea(2)
        press("1: Input 1")
        press("1: Input 1")
        until(() => window.activeFocusItem.selectAll !== undefined)
        keys("Lectern")
        keyClick(Qt.Key_Return)
        tryCompare(lectern, "name", "Lectern")
        tabTo("Level of 1: Lectern")
        keys("-6")
        keyClick(Qt.Key_Return)
        compare(lectern.faderDriver.networkValue, 32768 - 6 * 256)

        openArea(5)
        tabTo("Patch")
        keyClick(Qt.Key_Right)
        tabTo("Inputs")
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_Space)
        until(() => lectern.activeCrosspoints.length === 1)
        tabTo("Show fader/mute")
        keyClick(Qt.Key_Space)
        tabTo("Inputs")
        keys("-10")
        keyClick(Qt.Key_Return)
        compare(lectern.activeCrosspoints[0].faderDriver.networkValue, 32768 - 10 * 256)

        openArea(4)
        press(systemManager.groupBackend(0).numberedName)
        keys("Choir")
        keyClick(Qt.Key_Return)
        tryCompare(systemManager.groupBackend(0), "name", "Choir")

        openArea(7)
        press("Upper key 2")
        press("Upper key 2")
        compare(nameOf(control()), "Press")

        openArea(1)
        tabTo("All presets")
        keyClick(Qt.Key_Down)
        press("Store Preset")
        const preset = systemManager.sceneManager.sceneBackends.get(1)
        until(() => preset.hasData)
        compare(other.faderDriver.networkValue, before)
    }
    function test_2_aKeptQuestionIsNoLoss() {
        Shell.ask({ text: "Set the clock?", reject: "Leave it", ofUnit: true })
        systemManager.setInputsStereoConfig([false, false, true])
        until(() => systemManager.inputsStereoConfig()[2] && !systemManager.isBusy)
        sees("Set the clock?")
        compare(find("What was not finished is lost: somebody else has changed the channels."), null)
        keyClick(Qt.Key_Escape)
        systemManager.setInputsStereoConfig([])
        until(() => !systemManager.inputsStereoConfig()[2] && !systemManager.isBusy)
    }
    function test_2_aPopupThatOthersCloseTakesItsLettersAlong() {
        const channel = systemManager.inputChannelBackend(0), level = channel.faderDriver.networkValue
        const wasMuted = channel.muteSwitchDriver.value
        go("inputs", "channels", { channel: 0, block: "peq" })
        tabTo("Level of 1: Lectern")
        keys("-1")
        systemManager.setInputsStereoConfig([false, true])
        until(() => systemManager.inputsStereoConfig()[1] && !systemManager.isBusy)
        sees("What was not finished is lost: somebody else has changed the channels.")
        // However late the next letter comes, no control gets it.
        compare(control(), null)
        desktop.write("2m")
        compare([channel.faderDriver.networkValue, channel.muteSwitchDriver.value], [level, wasMuted])
        openArea(1)
    }
    function test_2_aPairInTheMiddle() {
        go("configure", "channels")
        tabTo("Inputs 1 and 2 as a stereo pair")
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_Space)
        compare(systemManager.mixerConfigDraft.inputPairs.map(pair => Boolean(pair.isChanged)).indexOf(true), 1)
        compare(nameOf(control()), "Inputs 3 and 4 as a stereo pair")
        press("Revert")
        openArea(1)
    }
    function test_2_noControlHasTheKeyboardThatNobodyChose() {
        go("tools", "generators")
        openArea(1)
        openArea(8)
        compare(control(), null)
        const level = value("Gain"), before = level.raw
        keyClick(Qt.Key_End)
        compare(level.raw, before)
        openArea(1)
    }
    function test_2_strayLettersStopNoShortcut() {
        const mute = systemManager.inputChannelBackend(0).muteSwitchDriver, before = mute.value
        go("inputs", "channels", { channel: 0, block: "peq" })
        keys("xym")
        compare(mute.value, !before)
        keys("m")
        compare(mute.value, before)
        openArea(1)
    }
    function test_2_channelsAreNamedInARow() {
        go("inputs", "channels", { channel: 12, block: "peq" })
        click("13: Input 13")
        for (const [channel, name] of [[12, "Ann"], [13, "Ben"]]) {
            until(() => window.activeFocusItem.selectAll !== undefined)
            keys(name)
            keyClick(Qt.Key_Return)
            tryCompare(systemManager.inputChannelBackend(channel), "name", name)
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Space)
        }
        keyClick(Qt.Key_Escape)
        openArea(1)
    }
    function test_2_aReaderHearsWhatTheKeysOfAChannelHaveDone() {
        go("inputs", "channels", { channel: 0, block: "peq" })
        tabTo("Copy To...")
        keyClick(Qt.Key_Right)
        until(() => find(systemManager.inputChannelBackend(1).numberedName,
                         item => item.Accessible.role === Accessible.Notification) !== null)
        keyClick(Qt.Key_B)
        sees("PEQ: switched out")
        keyClick(Qt.Key_B)
        sees("PEQ: switched in")
        openArea(1)
    }
    function test_2_theKeyOfAnotherAreaSetsWhatIsBeingTyped() {
        const channel = systemManager.inputChannelBackend(0)
        go("inputs", "channels", { channel: 0, block: "peq" })
        for (const [text, level] of [["-9", 32768 - 9 * 256], ["-3x", 32768 - 9 * 256], ["-6", 32768 - 6 * 256]]) {
            tabTo("Level of " + channel.numberedName)
            keys(text)
            openArea(3)
            compare(channel.faderDriver.networkValue, level)
            openArea(2)
        }
        openArea(1)
    }
    function test_2_withCtrlKeysChangeNoValue() {
        const channel = systemManager.inputChannelBackend(0)
        const values = () => [channel.faderDriver.networkValue, channel.muteSwitchDriver.value,
                              channel.bandDriverInterface.bands[0].frequencyDriver.networkValue]
        const before = values()
        go("inputs", "channels", { channel: 0, block: "peq" })
        for (const control of ["Level of " + channel.numberedName, "Band 1 handle"]) {
            tabTo(control)
            for (const key of [Qt.Key_Home, Qt.Key_End, Qt.Key_PageDown, Qt.Key_M, Qt.Key_Right, Qt.Key_Left])
                keyClick(key, Qt.ControlModifier)
        }
        compare(values(), before)
        go("zones", "zones", { channel: 0, block: "geq" })
        tabTo("Type of equaliser")
        keyClick(Qt.Key_Right, Qt.ControlModifier)
        verify(systemManager.zoneChannelBackend(0).geqFormBackend.unitTypeIsGEQ)
        openArea(1)
    }
    function test_2_anArrowTakesBackWhatTheOneBeforeHasChosen() {
        const backend = systemManager.zoneChannelBackend(1).geqFormBackend
        go("zones", "zones", { channel: 1, block: "geq" })
        tabTo("Type of equaliser")
        for (const [key, isGEQ] of [[Qt.Key_Right, false], [Qt.Key_Left, true]]) {
            keyClick(key)
            compare([backend.unitTypeIsGEQ, root.page.number], [isGEQ, 1])
        }
        openArea(1)
    }
    function test_2_aButtonThatIsDisabledWhenPressedKeepsItsPlace() {
        go("configure", "channels")
        press("Inputs 1 and 2 as a stereo pair")
        press("Revert")
        keyClick(Qt.Key_Tab)
        compare(nameOf(control()), "Listen: Off")
        openArea(1)
    }
    function test_2_afterAnUndoTheListHasTheKeyboard() {
        const presets = systemManager.sceneManager
        for (const use of [press, click]) {
            click("Recall")
            until(() => presets.canUndoRecall)
            use("Undo Recall")
            until(() => !presets.canUndoRecall)
            compare(nameOf(control()), "All presets")
        }
        presets.sceneBackends.get(1).recall()
        until(() => presets.canUndoRecall)
        tabTo("Undo Recall")
        // As if by somebody else: Enter was meant for the button.
        presets.undoRecall()
        until(() => !presets.canUndoRecall)
        compare(control(), null)
        presets.sceneBackends.get(1).recall()
        until(() => presets.canUndoRecall)
        compare(control(), null)
        openArea(3)
        openArea(1)
        compare(nameOf(control()), "All presets")
    }
    function test_2_whoeverComesBackFindsItWhereItWas() {
        click("Track")
        click("Cancel")
        until(() => find("Cancel") === null)
        openArea(3)
        openArea(1)
        compare(nameOf(control()), "Track")
    }
    function test_2_aClickInTheHeadLeavesItOnThePage() {
        tabTo("All presets")
        for (const name of ["More", "Change user"]) {
            click(name)
            keyClick(Qt.Key_Escape)
            until(() => control() !== null)
            compare(nameOf(control()), "All presets")
        }
    }
    function test_2_oneEnterTooManyInAPopupPressesNothingBehindIt_data() {
        return [{ tag: "A click has muted", byKey: false }, { tag: "A key has", byKey: true }]
    }
    function test_2_oneEnterTooManyInAPopupPressesNothingBehindIt(row) {
        const mute = systemManager.zoneChannelBackend(0).muteSwitchDriver
        go("zones", "zones", 0)
        click("Wide")
        mute.value = false
        if (row.byKey)
            press("Mute 1: Zone 1")
        else
            click("Mute 1: Zone 1")
        click("Change user")
        keys("Admin")
        keyClick(Qt.Key_Return)
        keyClick(Qt.Key_Return)
        compare(mute.value, true)
        // Tab goes on from there, and who works by keys keeps the keyboard there.
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Backtab)
        compare(nameOf(control()), "Mute 1: Zone 1")
        Shell.ask({ text: "It is late." })
        keyClick(Qt.Key_Escape)
        until(() => control() !== null)
        compare(nameOf(control()), "Mute 1: Zone 1")
        openArea(1)
    }
    function test_2_whatHasGoneTakesNoKeys() {
        go("zones", "zones", { channel: 0, block: "limiter" })
        tabTo("Reset...")
        keyClick(Qt.Key_Right, Qt.ControlModifier)
        until(() => control() === null)
        openArea(1)
    }
    function test_2_pickersPassOverTheRightHalfOfAPair() {
        systemManager.setInputsStereoConfig([false, true])
        until(() => systemManager.inputsStereoConfig()[1] && !systemManager.isBusy)
        go("inputs", "channels", { channel: 0, block: "gate" })
        const gate = systemManager.inputChannelBackend(0).gateBackend
        for (const [way, source] of [[[Qt.Key_Right, Qt.Key_Right, Qt.Key_Right], "5: Input 5"],
                                     [[Qt.Key_Down, Qt.Key_Left, Qt.Key_Up], "3/4: Input 3"]]) {
            press("Side Chain Source")
            way.concat(Qt.Key_Space).forEach(key => keyClick(key))
            tryCompare(gate, "sideChainSourceString", source)
        }
        openArea(1)
    }
    function test_2_aSecondEnterCopiesFromNoChannel() {
        go("inputs", "channels", { channel: 5, block: "peq" })
        press("Copy From...")
        keyClick(Qt.Key_Return)
        sees("PEQ Settings: Select location to copy from")
        // The first arrow comes to the first channel.
        keyClick(Qt.Key_Right)
        compare(control().current.text, systemManager.inputChannelBackend(0).numberedName)
        keyClick(Qt.Key_Escape)
        // Where several are ticked before they are taken, it is there at once.
        press("Copy To...")
        compare(control().current.text, systemManager.inputChannelBackend(0).numberedName)
        keyClick(Qt.Key_Escape)
        openArea(1)
    }
    function test_2_controlsStayFromChannelToChannel_data() {
        return [{ tag: "Band 3", area: "inputs", tab: "channels", block: "peq" },
                { tag: "Send to", area: "inputs", tab: "channels", block: "insertB" },
                { tag: "Patch Output", area: "zones", tab: "zones", block: "outputs" }]
    }
    function test_2_controlsStayFromChannelToChannel(row) {
        go(row.area, row.tab, { channel: 5, block: row.block })
        const button = tabTo(row.tag)
        keyClick(Qt.Key_Right)
        compare(root.page.number, 6)
        compare(control(), button)
        openArea(1)
    }
    function test_2_arrowsBringTheNextRowIntoView() {
        go("presets", "schedule")
        const list = wanted("Events", item => item.currentIndex !== undefined)
        list.forceActiveFocus()
        for (let row = 0; row < 25; ++row)
            keyClick(Qt.Key_Down)
        compare(list.currentIndex, 25)
        fuzzyCompare(list.currentItem.y + list.currentItem.height, list.contentY + list.height, 1)
        go("presets", "presets")
    }
    function test_2_arrowsWalkOnFromAChannelThatLacksTheControl() {
        systemManager.inputChannelBackend(6).bandDriverInterface.bands[0].peqTypeValue = 5
        go("inputs", "channels", { channel: 5, block: "peq" })
        tabTo("Gain")
        keyClick(Qt.Key_Right)
        wait(0)
        keyClick(Qt.Key_Right)
        compare(root.page.number, 7)
        openArea(1)
    }
    function test_2_tabLeavesTheBandChosenThatWasMoved() {
        const bands = systemManager.inputChannelBackend(0).bandDriverInterface.bands
        go("inputs", "channels", { channel: 0, block: "peq" })
        for (const [place, move] of [[2, () => keyClick(Qt.Key_Up)], [4, () => mouseWheel(control(), 9, 9, 0, 120)]]) {
            tabTo("Band %1 handle".arg(place + 1))
            move()
            press("Bypass band")
            compare(bands.map(band => band.bypassDriver.value).indexOf(true), place)
            press("Bypass band")
        }
        openArea(1)
    }
    function test_2_theSameSendOfTheNextChannelHasTheKeyboard() {
        go("zones", "zones", { channel: 3, block: "mix" })
        for (const name of ["Channels...", "6: Input 6", "7: Input 7", "OK"])
            click(name)
        go("inputs", "channels", { channel: 5, block: "zones" })
        wanted("Level of 6: Input 6 in 4: Zone 4").forceActiveFocus()
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_M)
        const next = systemManager.inputChannelBackend(6)
        compare([next.muteSwitchDriver.value, next.activeCrosspoints[0].muteSwitchDriver.value], [false, true])
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_M)
        verify(!systemManager.inputChannelBackend(7).muteSwitchDriver.value, "Without that send, M is for none")
        openArea(1)
    }
    function test_2_escLeavesWhatIsLocked_data() {
        return [{ tag: "Recall Scope", button: "Cancel" }, { tag: "External control", button: "Cancel" },
                { tag: "Track", button: "Cancel" }, { tag: "Embedded recalls", button: "Close" }]
    }
    function test_2_escLeavesWhatIsLocked(row) {
        const preset = systemManager.sceneManager.sceneBackends.get(1)
        if (!preset.locked) {
            tabTo("Locked")
            keyClick(Qt.Key_Space)
            tryCompare(preset, "locked", true)
        }
        press(row.tag)
        sees(row.button)
        until(() => control() !== null)
        keyClick(Qt.Key_Escape)
        until(() => find(row.button) === null)
    }
    function test_3_aRowOfTabsIsOneStop() {
        go("configure", "configuration")
        tabTo("Configuration")
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_Tab)
        keyClick(Qt.Key_Right)
        const pair = nameOf(control())
        keyClick(Qt.Key_Tab)
        compare(nameOf(control()), "Zones 1 and 2 as a stereo pair")
        keyClick(Qt.Key_Backtab)
        compare(nameOf(control()), pair)

        // Where arrow keys go to the next channel, they do so until the keyboard has come to the tabs.
        go("inputs", "channels", { channel: 0, block: "peq" })
        tabTo("PEQ")
        keyClick(Qt.Key_Left)
        compare(nameOf(control()), "Insert A")
        compare(root.page.number, 0)
        click("PEQ")
        keyClick(Qt.Key_Right)
        verify(root.page.number > 0)
    }
    function test_3_theEventLogBeginsAtTheNewest() {
        openArea(0)
        keyClick(Qt.Key_Backtab)
        keyClick(Qt.Key_Right)
        settle()
        const list = tabTo("Events")
        verify(list.count > 3)
        compare(list.currentIndex, list.count - 1)
        keyClick(Qt.Key_Home)
        compare(list.currentIndex, 0)
        keyClick(Qt.Key_PageDown)
        verify(list.currentIndex > 0)
        keyClick(Qt.Key_End)
        compare(list.currentIndex, list.count - 1)
    }
}
