import QtQuick 2.15
import QtTest 1.15

PageTest {
    unit: "Zem-32"
    area: "controllers"
    tab: "controllers"
    // The unit looks for its controllers every five seconds.
    patience: 40000

    readonly property QtObject hub: systemManager.ipcHub
    readonly property QtObject manager: hub ? hub.selectedUnitManager : null

    function open(model, slot) {
        mouseClick(wanted(model, item => item.tab !== undefined))
        click("Slot " + slot)
        until(() => manager.settingsKnown)
    }
    function simulations() {
        return Array.from(root.page.simulations)
    }
    function simulate() {
        click("Open simulation")
        const simulation = simulations().pop()
        until(() => simulation.visible)
        waitForRendering(simulation.contentItem)
        activate()
        return simulation
    }
    function partOf(simulation, name) {
        const search = item => !item.visible ? null : item.Accessible.name === name ? item
                             : Array.from(item.children).map(search).find(Boolean)
        return search(simulation.contentItem)
    }
    function pictureOf(simulation, name) {
        let isSaved
        rest()
        simulation.contentItem.grabToImage(result => isSaved = result.saveToFile(name + ".png"))
        until(() => isSaved)
    }
    function giveZoneLevel(control, zone) {
        click(control)
        choose("Function:", "Zone Level")
        click("Zone")
        click(zone + ": " + systemManager.zoneChannelBackend(zone - 1).name)
        sees("Zn " + zone + " Level")
    }

    function test_1_aControllerIsAssignedMovedAndRenamed() {
        const slots = hub.ipcStatusManagerLists.get(0).managers
        open("Remo6", 2)
        click("Device")
        sees("No Remo6 devices found")
        rack.hangUpController("Bar left", 3)
        click("Bar left")
        sees("Not Connected")
        sees("Clear \"Connections Inhibited\" to let the unit connect.")

        open("Remo6", 1)
        click("Device")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Return)
        sees("Reassign the controller?")
        keyClick(Qt.Key_Return)
        click("Cancel")
        verify(slots.get(1).unitAssigned, "One Enter too many takes no slot's controller")
        click("Device")
        mouseClick(wanted("Bar left", item => item.clicked !== undefined && item.note === undefined))
        click("OK")
        until(() => slots.get(0).unitName === "Bar left" && !slots.get(1).unitAssigned)

        open("Remo6", 2)
        click("Connect by IP Address")
        type("IP address", " 127.0.0.9 ")
        click("Connect")
        until(() => slots.get(1).unitAssigned)
        click("Connections Inhibited (Offline mode)")
        until(() => manager.assignedUnitDHCPEnabled)
        sees("Connected")
        click("Network")
        verify(!find("Type an address such as 192.168.1.70.") && !find("Type a mask such as 255.255.255.0."))
        click("Addresses from the network (DHCP)")
        sees("Type a mask such as 255.255.255.0.")
        type("Fixed IP address", "127.0.0.0")
        type("Subnet mask", "255.255.225.0")
        sees("Type a mask such as 255.255.255.0.")
        type("Subnet mask", " 255.0.0.0")
        sees("No device can have this address.")
        type("Fixed IP address", "127.0.0.9")
        type("Gateway", "127.0.0.1")
        draw("wall-network")
        click("Change")
        until(() => !slots.get(1).unitConnected)
        until(() => manager.assignedUnitGateway === "127.0.0.1")
        click("Network")
        // As another program does.
        manager.updateUnitConfig(false, "127.0.0.9", "255.0.0.0", "127.0.0.7", true)
        until(() => !slots.get(1).unitConnected)
        until(() => slots.get(1).unitConnected)
        click("Change")
        sees("What this is about has just changed. Look at it again first.")
        click("OK")

        click("Rename")
        sees("Name already in use.")
        type("Name", "Terrace")
        verify(!find("Name already in use."))
        rack.announceController("Lawn")
        type("Name", "Lawn")
        sees("Name already in use.")
        type("Name", "127.0.0.010")
        sees("Type a name, not an IP address.")
        type("Name", "Terrace")
        keyClick(Qt.Key_Return)
        until(() => !slots.get(1).unitConnected)
        until(() => manager.assignedUnitName === "Terrace" && manager.assignedUnitGateway === "127.0.0.7")
        draw("wall-slots")

        rack.hangUpController("", 0)
        until(() => !slots.get(1).unitConnected)
        verify(systemManager.connectedToUnit)
        click("Connections Inhibited (Offline mode)")
        open("Remo6", 1)
    }

    function test_2_theSimulatorWorksTheUnitAndFollowsIt() {
        const zone = systemManager.zoneChannelBackend(2), input = systemManager.inputChannelBackend(0)
        giveZoneLevel("Level rotary 1", 3)
        click("Select rotary 1")
        choose("Function:", "Preset Select")
        click("Upper key 1")
        choose("Function:", "I/P Mute")
        click("Lower key 2")
        choose("Function:", "Paging")
        click("Paging zones")
        click("3: " + zone.name)
        click("OK")
        click("Layer key 2")
        draw("wall-remo6")

        const simulation = simulate(), screen = simulation.simulator.strips[0].screenDriver
        until(() => screen.midAreaText2 === zone.name)
        zone.faderDriver.networkValue = 0x7000
        const knob = partOf(simulation, "Rotary 1")
        until(() => knob.driver.max === 255 && knob.driver.networkValue > 0 && knob.driver.networkValue < 196)
        mouseDrag(knob, knob.width / 2, knob.height / 2, 0, -40)
        until(() => zone.faderDriver.networkValue > 0x7000)
        zone.name = "Café"
        until(() => screen.midAreaText2 === "Café")
        mouseClick(partOf(simulation, "Upper key 1"))
        until(() => input.muteSwitchDriver.value && screen.northButtonWidgetState && partOf(simulation, "Upper key 1").light === 1)
        pictureOf(simulation, "wall-sim6")
        mouseClick(partOf(simulation, "Push rotary 1"))
        until(() => screen.northText === "Preset Sel")

        compare(simulate(), simulation)
        compare(simulations().length, 1)
        mousePress(partOf(simulation, "Lower key 2"))
        until(() => partOf(simulation, "Lower key 2").isLit)
        simulation.close()
        until(() => simulations().length === 0)
        const again = simulate()
        until(() => again.simulator.strips[5].mainContinuousControllerDriver.max === 65535)
        verify(!partOf(again, "Lower key 2").isDown)
        again.close()
    }

    function test_3_copiesHaveEveryLayerAndAnEditStaysWithItsSlot() {
        open("Remo8", 1)
        manager.setLayerToConfigure(5)
        giveZoneLevel("Fader 8", 4)
        manager.setLayerToConfigure(0)
        giveZoneLevel("Fader 1", 2)
        draw("wall-remo8")
        click("Copy To...")
        for (const slot of ["3", "8"])
            mouseClick(wanted(slot, item => item.clicked !== undefined))
        click("OK")
        sees("Replace all settings of slots 3, 8 by those of slot 1?")
        click("OK")
        for (const slot of [8, 3]) {
            open("Remo8", slot)
            manager.setLayerToConfigure(5)
            sees("Zn 4 Level")
        }

        hub.ipcManagerSelectionChanged(1, 0)
        hub.ipcManagerSelectionChanged(2, 0)
        hub.ipcManagerSelectionChanged(1, 1)
        manager.setContinuousControlBeingConfigured(0, 2)
        until(() => manager.continuousControlSettingBeingConfigured !== null)
        manager.continuousControlSettingBeingConfigured.functionIndex = 1
        sees("Ip 1 Level")
        click("Copy From...")
        mouseClick(wanted("1", item => item.clicked !== undefined && item.checkable !== true))
        click("OK")
        sees("Zn 2 Level")
        open("Remo8", 1)
        sees("Zn 2 Level")
    }

    function test_4_disconnectingClosesTheSimulatorsOfAllModels() {
        const windows = [simulate()]
        open("Remo1", 1)
        giveZoneLevel("Level rotary", 3)
        draw("wall-remo1")
        windows.push(simulate())
        open("GPIO", 1)
        windows.push(simulate())
        mouseClick(wanted("Unit", item => item.tab !== undefined))
        windows.push(simulate())
        windows.forEach((simulation, place) => pictureOf(simulation, "wall-sim-" + place))
        mousePress(partOf(windows[3], "In 1"))
        systemManager.disconnectFromUnit()
        until(() => windows.every(simulation => !simulation.visible))
    }
}
