import QtQuick 2.15

/// Sets up mic mixers and echo cancellers on an offline unit.
PageTest {
    unit: "Zem-64"

    /// In the open picker.
    function pick(text) {
        mouseClick(wanted(text, item => item.width >= 30 && item.height >= 20))
    }
    function pickInput(number) {
        pick(number + ": Input " + number)
    }
    function input(number) {
        return systemManager.inputChannelBackend(number - 1)
    }
    function chooseNumber(number) {
        click("Settings")
        mouseClick(wanted(String(number), item => item.isCurrent !== undefined))
    }

    function test_1_micMixers() {
        const mixers = systemManager.ammManagerBackend
        go("inputs", "mixers")
        sees("No inputs assigned")
        chooseNumber(4)
        draw("amm-settings")
        click("AMM 3")
        click("Inputs...")
        for (let number = 1; number <= 17; ++number)
            pickInput(number)
        click("OK")
        sees("Invalid selection: 17 Inputs selected, maximum for current AMM configuration is 16")
        draw("amm-too-many")
        click("Close")
        pickInput(17)
        click("OK")
        until(() => !input(16).ammInputBackend.bypassed)
        draw("amm-inputs")
        click("1: Input 1")
        sees("In AMM 3")
        click("Chair")
        verify(input(1).ammInputBackend.chairDriver.value)
        draw("amm-block")
        click("Go to AMM")
        click("AMM 4")
        click("Inputs...")
        pickInput(1)
        sees("In AMM 3")
        click("Cancel")

        chooseNumber(2)
        click("Cancel")
        compare(mixers.numberOfAMMsDriver.value, 4)
        chooseNumber(2)
        click("Change")
        tryCompare(input(1).ammInputBackend, "ammPresence", -1)
        click("AMM 2")
        click("Inputs...")
        pickInput(2)
        click("OK")
        chooseNumber(4)
        tryCompare(input(2).ammInputBackend, "ammPresence", 1)
        chooseNumber(2)
        compare(mixers.numberOfAMMsDriver.value, 2)
        tryCompare(input(2).ammInputBackend, "ammPresence", 1)

        // Somebody else recalls a preset with fewer: no other mixer stands in.
        click("AMM 2")
        click("Inputs...")
        pickInput(3)
        mixers.numberOfAMMsDriver.value = 1
        click("OK")
        sees("Nothing was changed")
        click("OK")
        sees("Number of AMMs")
    }
    function test_2_aCancellerThatSomebodyElseHasJustTaken() {
        const canceller = systemManager.aecBackend.aecChannelBackend(2)
        go("inputs", "channels", { channel: 4, block: "insertA" })
        click("Assign AEC (Near End)")
        sees("AEC 3")
        canceller.gridItemChosen(0, 6, -1)
        until(() => canceller.nearEndInputChannel !== null)
        pick("AEC 3")
        sees("Nothing was changed")
        click("OK")
        compare(canceller.nearEndInputChannel, input(7))

        go("inputs", "channels", { channel: 6, block: "insertA" })
        click("Unassign...")
        canceller.gridItemChosen(0, 7, -1)
        until(() => canceller.nearEndInputChannel === input(8))
        click("Unassign")
        sees("Nothing was changed")
        click("OK")
        compare(canceller.nearEndInputChannel, input(8))
        canceller.unassignNearFar()
        until(() => canceller.nearEndInputChannel === null)
    }
    function test_2_echoCanceller() {
        go("inputs", "channels", { channel: 4, block: "insertA" })
        click("Assign AEC (Near End)")
        pick("AEC 3")
        sees("Adaptive Filter")
        input(5).gateBackend.bypassDriver.value = false
        sees("Input channel 5 Gate should be disabled")
        click("Add microphone...")
        sees("Far End must be assigned before multi-mic is available")
        click("OK")
        click("Far End Input")
        pickInput(3)
        until(() => input(3).aecChannelInsertB !== null)
        click("Add microphone...")
        pick("AEC 4")
        wanted("4", item => item.isCurrent === true && reader.hear(item).role === Accessible.RadioButton)
        compare(root.helpPlace, "blocks.htm#aec")
        click("Near End Input")
        pickInput(5)
        sees("In AEC 3")
        pickInput(6)
        until(() => input(6).aecChannelInsertA !== null)
        click("In")
        verify(input(6).insertABypassDriver.value)
        click("3")
        click("In")
        verify(input(5).insertABypassDriver.value)
        wanted("Far-end trim", item => item.openEntry !== undefined).openEntry("6")
        keyClick(Qt.Key_Return)
        tryCompare(input(5).aecChannelInsertA.farEndTrimDriver, "networkValue", 32768 + 6 * 256)
        draw("aec-form")
        click("Wide")
        sees("AEC 3 Far End, multi-mic")
        draw("aec-marks")
        click("AEC 4 Near End, multi-mic")
        click("Go to Far End Input")
        click("Unassign all members...")
        click("Unassign")
        sees("Assign AEC (Far End)")
    }
    function test_3_returnsInTheGrids() {
        go("routing", "assign")
        click("AEC SR Returns/Zone")
        draw("aec-assign")
        go("presets", "crossfades")
        click("AEC SR/Zone XPoint")
        draw("aec-crossfades")
        systemManager.zoneExpanderCrossBackend(0, 1).assignSwitchDriver.value = true
        go("zones", "zones", { channel: 0, block: "mix" })
        sees("AEC SR Returns")
        draw("aec-crosspoints")
        const next = systemManager.zoneExpanderCrossBackend(1, 1)
        next.assignSwitchDriver.value = true
        until(() => systemManager.zoneChannelBackend(1).activeCrosspoints.length === 1)
        wanted("Level of AEC 2 in 1: Zone 1").forceActiveFocus()
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_M)
        verify(next.muteSwitchDriver.value, "The same return of the next zone has the keyboard")
    }
    function test_4_theSmallestUnitHasNoEchoCanceller() {
        go("inputs", "channels", { channel: 4, block: "insertA" })
        click("Assign AEC (Near End)")
        pick("AEC 1")
        sees("Adaptive Filter")
        systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        connect("rack")
        go("inputs", "channels", { channel: 4, block: "insertA" })
        sees("Operating Level")
        verify(!find("Assign AEC (Near End)") && !systemManager.aecBackend && !systemManager.hasAEC)
    }
    function test_5_aPairedInputLeavesItsMixerOverTheNetwork() {
        go("inputs", "mixers")
        click("Inputs...")
        pickInput(1)
        click("OK")
        until(() => !input(1).ammInputBackend.bypassed)
        systemManager.setInputsStereoConfig([true])
        sees("No inputs assigned")
        click("Settings")
        sees("Follow Fader")
        verify(!find("Number of AMMs"))

        // The backup of a larger model has brought more, with less room in each.
        const number = systemManager.ammManagerBackend.numberOfAMMsDriver
        number.value = 4
        chooseNumber(1)
        compare(number.value, 1)
        verify(!find("Number of AMMs"))
    }
}
