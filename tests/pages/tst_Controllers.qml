import QtQuick 2.15
import QtTest 1.15

PageTest {
    unit: "Zem-32"
    area: "controllers"
    tab: "controllers"

    readonly property QtObject manager: systemManager.internalGPIOManager

    function open(name) {
        click(name)
        until(() => manager.settingsKnown)
    }
    function keyOf(item, name) {
        return item.isLit !== undefined && item.text === name ? item
             : Array.from(item.children).map(child => keyOf(child, name)).find(Boolean)
    }

    function test_1_aContactAndItsOutput() {
        mouseClick(wanted("Unit", item => item.tab !== undefined))
        sees("Choose a control in the drawing")
        click("Input 1")
        choose("Function:", "I/P Mute")
        click("Input")
        click("2: " + systemManager.inputChannelBackend(1).name)
        sees("Ip 2 Mute Tog")
        click("Release")
        compare(wanted("Function:", item => item.popup !== undefined).currentText, "Unused")
        choose("Function:", "IP Control")
        click("Change Control String")
        type("IP address", "10.0.0.9")
        type("Port", "23")
        type("IP message", "41")
        click("OK")
        until(() => manager.softControlSettingBeingConfiguredRelease.customIPPortNumber === 23)
        sees("Ip 2 Mute Tog\nRls: IP Control")
        draw("controllers-gpio")
        const release = manager.softControlSettingBeingConfiguredRelease
        click("Change Control String")
        release.customIPAddress = "10.0.0.30"
        type("IP message", "42")
        click("OK")
        compare([release.customIPAddress, release.midi[0]], ["10.0.0.30", 0x42], "Somebody else has changed the address")
        click("Change Control String")
        type("IP address", "10.0.0.31")
        click("OK")
        click("Input 2")
        click("Input 1")
        compare(release.customIPAddress, "10.0.0.31", "The address alone was changed")

        click("Input 2")
        choose("Function:", "Paging")
        click("Paging zones")
        click("3: " + systemManager.zoneChannelBackend(2).name)
        click("OK")
        sees("Paging Ip 1\nZn 3")
        compare(find("Release"), null)
        click("Output 2")
        sees("On while the input of the same number pages.")
    }

    function test_2_levelSensing() {
        open("Level sensing")
        click("Sensor 3")
        choose("Function:", "Zone Level Up")
        choose("Position:", "Zone Post Fader")
        const sensing = manager.softControlSettingBeingConfiguredLED
        wanted("Switch on", item => item.driver !== undefined).forceActiveFocus()
        keys("-20")
        keyClick(Qt.Key_Return)
        until(() => sensing.levelSensingOff === 32768 - 20 * 256)
        draw("controllers-sensing")
    }

    function test_3_theFrontPanel() {
        open("Front panel")
        click("Key 2")
        choose("Function:", "I/P Mute")
        click("Key 3")
        click("LED")
        choose("Function:", "Static LED")
        click("Cyan")
        draw("controllers-colour")
        click("Key 1")
        choose("Function:", "I/P Level")
        draw("controllers-panel")

        click("Open simulation")
        const panel = findChild(root.page, "frontPanel")
        const key = name => keyOf(panel.contentItem, name)
        until(() => panel.visible && key("3").light === 6)
        const input = systemManager.inputChannelBackend(0), before = input.faderDriver.networkValue
        mouseClick(key("2"))
        until(() => input.muteSwitchDriver.value && key("2").light === 1)
        mouseClick(key("1"))
        mouseClick(key("Up"))
        until(() => input.faderDriver.networkValue > before)

        const held = key("4")
        mousePress(held)
        verify(held.pressed)
        panel.close()
        until(() => systemManager.frontPanelBackend === null)
        verify(!held.pressed)
        mouseRelease(held)
    }
}
