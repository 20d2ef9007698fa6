import QtQuick 2.15

/// A Zem-64 in another process gets new firmware.
PageTest {
    readonly property QtObject updater: systemManager.updaterBackend
    readonly property string running: "V1.30 - Rev. 75914"

    function upload(version, controllerVersion, password) {
        desktop.makeFirmware("Package.tar.xz", version, controllerVersion)
        type("Unit to update", " 127.0.0.1")
        click("Choose a file...")
        chooseFile("Package.tar.xz")
        type("Admin password", password)
        click("Upload")
    }
    function confirmAndSwitchOff() {
        until(() => updater.readyToUpdate)
        click("OK")
        // One Enter too many does not end the waiting.
        keyClick(Qt.Key_Return)
        sees("Stop waiting")
        rack.switchOff()
    }

    unit: "none"

    function test_1_anOldUnitOffersItsUpdate() {
        rack.announce("Attic", "129", "Zem-16")
        click("Update...")
        compare(wanted("Unit to update", item => item.selectAll !== undefined).text, "Attic")
        verify(!wanted("Upload", item => item.clicked !== undefined).enabled)
        rack.announce("Attic", "130", "Zem-16", "10.20.30.3")
        sees("Several units may be meant.")
        type("Unit to update", "ATTIC ")
        sees("Several units may be meant.")
        click("Cancel")
    }
    function test_2_aWrongPasswordAndAnOlderVersion() {
        verify(rack.switchOnUpdatable())
        click("Update firmware...")
        upload("V1.29 - Rev. 70000", "1.4", "wrong")
        sees("Unable to update (Incorrect Admin password)")
        click("Try again")
        click("Upload")
        for (const text of ["This firmware is older than the running version.", running, "V1.29 - Rev. 70000", "1.4"])
            sees(text)
        draw("firmware-older")
        keyClick(Qt.Key_Escape)
        until(() => updater.updateFailed && find("OK") === null)

        click("Update firmware...")
        sees("No firmware package chosen")
        click("Cancel")
    }
    function test_3_theOutcome_data() {
        return [{ tag: "an old controller", controller: "1.5", outcome: "Failed to update LPC (0)" },
                { tag: "all is new", controller: "Unknown", outcome: "Updated to " + running }]
    }
    function test_3_theOutcome(row) {
        click("Update firmware...")
        upload(running, row.controller, "")
        confirmAndSwitchOff()
        verify(rack.switchOnUpdatable())
        rack.passSeconds(updater, 30)
        sees(row.outcome)
        click("Close")
    }
    function test_4_aUnitThatStaysAway() {
        click("Update firmware...")
        upload(running, "1.5", "")
        confirmAndSwitchOff()
        rack.passSeconds(updater, 180)
        sees("The unit did not come back. Check its power, cable and address.")
        click("Close")
    }
}
