import QtQuick 2.15

/// Expanders and option cards, on a unit in another process whose hardware is scripted.
PageTest {
    function leave() {
        if (systemManager.connectedToUnit)
            systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        rack.switchOff()
    }
    function connectWithCard(id) {
        leave()
        verify(rack.switchOnWithCard(id))
        systemManager.connectToUnit("127.0.0.1", "Admin", "")
        tryVerify(() => systemManager.connectedToUnit && !systemManager.isBusy, patience, "connected")
        go("configure", "port")
    }
    function arrives(word, bytes) {
        until(() => rack.ask(word) === bytes, word + " " + bytes)
    }
    function isCell(item) {
        return item.item !== undefined && item.clicked !== undefined
    }

    unit: "none"

    function test_1_offlineNothingIsFitted() {
        connect("Zem-16")
        go("configure", "port")
        sees("No I/O Port Card Fitted")
        verify(!wanted("Tether", item => item.tab !== undefined).enabled)
        leave()
        connect("Zem-64")
        go("configure", "tether")
        sees("No devices present")
        verify(!find("Tether status"))
    }

    function test_2_expandersShowTheirCardsAndSupplies() {
        connectWithCard(0x20)
        sees("I/O Port Card Fitted: Dante 64x64 (Not supported)")
        click("Tether status")
        click("StrandBeta · Strand 2 Primary")
        sees("Mode: Cascade")
        verify(!wanted("Audio Sync", item => item.good !== undefined).good)
        verify(!systemManager.coilStatusBackendUnit.connectionsStatusGood)
        click("StrandAlpha · Strand 1 Primary")
        for (const text of ["Strand Hub · Primary Hub", "Card 1: Tile-AI", "Card 2: Crest Mic Pre", "Card 4: Not Fitted",
                            "PSU1 Status: Good", "PSU2 Status: Fail/Not Present"])
            sees(text)
        draw("tether")
    }

    function test_3_anInputGainsTheControlsOfItsSocket() {
        go("inputs", "channels", { channel: 0, block: "source" })
        click(systemManager.inputChannelBackend(0).sourceString)
        click("Tether Inputs")
        mouseClick(wanted("17", isCell))
        click("SRC Bypass")
        arrives("converters", "02 01 00 00 00")
        draw("tether-digital-input")

        click("Tether Input 17")
        mouseClick(wanted("1", isCell))
        mouseClick(wanted("48V", item => item.on !== undefined))
        arrives("preamps", "00 48 48 00 48 48 48 48 01 48 48")
    }

    function test_4_aPulledCableDimsThePickerAndLeavesThePatch() {
        click("Tether Input 1")
        const cell = wanted("2", isCell)
        verify(!cell.item.dimmedText && wanted("25", isCell).item.dimmedText)
        rack.ask("pull")
        until(() => cell.item.dimmedText)
        keyClick(Qt.Key_Escape)
        sees("The expander or card with this source is not connected.")
        sees("Tether Input 1")
        click("Tether status")
        sees("No devices present")
        sees("Missing: Tether Input 1")
        go("inputs", "channels", { channel: 0, block: "source" })

        rack.ask("plug")
        until(() => find("48V", item => item.on) !== null)
    }

    function test_5_dante() {
        connectWithCard(0x26)
        sees("Dante 64x64 V3 Option Card")
        sees("UF V3.7")
        click("On")
        arrives("bridging", "on")
        draw("port-dante")
    }

    function test_6_madi() {
        connectWithCard(0x2A)
        sees("64 channels")
        for (const name of ["96k SMUX", "Word Clock", "Word clock in", "Ignore Parity on link 2"])
            click(name)
        arrives("card", "01 00 00 20 21 f0 02")
        draw("port-madi")

        const mode = systemManager.portBBackend.madiBackend.rxMode
        mode.value = 3
        until(() => mode.value === 2)
    }

    function test_7_tetherCard() {
        connectWithCard(0x28)
        sees("Tether Option Card")
        sees("StrandBeta · Strand 1 Primary")
    }
}
