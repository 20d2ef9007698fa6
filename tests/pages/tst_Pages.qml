import QtQuick 2.15

/// Opens every page in a running program, and draws it for people to look at. The pictures land where the test runs.
PageTest {
    unit: "none"

    function test_1_aUnitThatIsNotThere() {
        rack.announce("Foyer", "130", "Zem-32")
        rack.announce("Hall", "130", "Zem-64")
        rack.announce("Chapel", "129", "Zem-16")
        rack.announce("Annex", "131", "Zem-64")
        activate()
        // Who was here before only has to type his password.
        compare(window.activeFocusItem.Accessible.name, "Password")
        draw("units")
        type("Unit", "10.20.30.900")
        verify(!find("Connect").enabled)
        type("Unit", "10.20.30.99")
        click("Connect")
        until(() => systemManager.connectingToUnit)
        draw("connecting")
        sees("Unable to connect to 10.20.30.99 (Timed out)")
        draw("refused")
        click("OK")
    }
    function test_1_unitsOfTheSameNameInALongList() {
        for (let place = 10; place < 40; ++place)
            rack.announce("Zem-" + (place < 12 ? 64 : place), "130", "Zem-64", "10.20.30." + place)
        mouseClick(wanted("10.20.30.11"))
        compare(find("Unit", item => item.selectAll !== undefined).text, "10.20.30.11")
        picture("equal-names")
        const list = wanted("Units", item => item.contentY !== undefined)
        list.positionViewAtIndex(20, ListView.Beginning)
        list.contentY += 7
        const row = list.itemAtIndex(22), place = row.mapToItem(list, 0, 0).y
        const name = list.model[22].name
        rack.announce("Zem-1", "130", "Zem-64", "10.20.30.99")
        sees(name)
        compare(list.itemAtIndex(22).mapToItem(list, 0, 0).y, place)
        type("Unit", "Zem-64")
        sees("Several units have this name: choose one in the list.")
        verify(!find("Connect").enabled)
    }
    function test_2_fromTheFirstScreenToAnOfflineUnit() {
        click("Clear recent")
        type("Unit", "")
        until(() => find("Hall") === null)
        draw("first")
        click("Run Offline Zem-64")
        until(() => systemManager.connectedToUnit)
    }
    function test_3_channels() {
        click("Configure")
        click("Channels")
        click("Inputs 3 and 4 as a stereo pair")
        click("Number of zones: 64")
        click("32")
        click("Number of zones: 32")
        sees("Close")
        keyClick(Qt.Key_Return)
        click("Number of zones: 32")
        click("12")
        click("Add...")
        click("2")
        sees("The marked changes are not applied yet.")
        draw("channels")
        click("Apply")
        draw("question")
        click("Apply")
        tryCompare(systemManager, "numberOfZones", 12)
        until(() => systemManager.inputsStereoConfig()[1])
        compare(systemManager.zonesXOverConfig()[1], 2)
        until(() => !systemManager.isBusy)
        compare(find("Apply").enabled, false)
        compare(find("Not applied"), null)
        // A draft for the next user to find.
        click("Inputs 5 and 6 as a stereo pair")
        sees("Not applied")
    }
    function test_4_users() {
        click("Users")
        click("User 2")
        click("Rename...")
        keys("Ann")
        draw("rename")
        click("Rename")
        sees("Ann")
        click("Change password...")
        type("New password", "1")
        find("New password", item => item.selectAll !== undefined).insert(0, "зал")
        keys("2")
        sees("Use Latin letters, digits and signs: the unit takes all others for the same one.")
        verify(!find("Change").enabled)
        click("Cancel")
        click("Active: may log in")
        click("Activate")
        until(() => systemManager.userProfileManager.userProfiles.get(1).isActive)
        type("Comment", "Front of house")
        draw("users")
        click("Unit configuration")
    }
    function test_5_areasStayWhereTheyWere() {
        const isOpen = item => item.isOpen || item.checked
        for (const [area, tab] of [["Unit", "Unit"], ["Configure", "Users"], ["Unit", "Unit"], ["Unit", "Unit"],
                                   ["Configure", "Users"]]) {
            mouseClick(find(area, item => item.key !== undefined))
            verify(find(area, item => item.key !== undefined && isOpen(item)), area)
            verify(find(tab, item => item.key === undefined && isOpen(item)), tab)
        }
    }
    function test_5_whoMayOnlyLook() {
        click("Change user")
        type("User", "Ann")
        click("Log in")
        tryCompare(systemManager.userProfileManager.currentUserProfile, "userName", "Ann")
        sees("Only the administrator changes users.")
        verify(!systemManager.mixerConfigDraft.isChanged)
        click("Metering")
        verify(!find("Clear Peak Hold").enabled)
        click("Configuration")
        sees("Needs the permission Unit configuration")
        verify(!find("Choose a file...").enabled)
        draw("no-permission")
        click("Change user")
        type("User", "Admin")
        click("Log in")
        until(() => find("Choose a file...").enabled)
    }
    function test_6_configuration() {
        click("Configuration")
        draw("configuration")
        click("Write...")
        until(desktop.asksForFile)
        compare(desktop.fileDialogTitle(), "Write a backup")
        verify(/^Offline Zem-64 [-0-9]+\.cfg$/.test(desktop.proposedFile()), desktop.proposedFile())
        chooseFile("evening.cfg")
        until(() => systemManager.writingConfig)
        draw("writing")
        until(() => !systemManager.writingConfig)
        sees("The backup evening.cfg is written.")
        systemManager.mixerConfigDraft.toggleInputPair(7)
        click("Choose a file...")
        chooseFile("evening.cfg")
        click("Restore")
        until(() => systemManager.restoringConfig)
        sees("The configuration is restored.")
        verify(!systemManager.mixerConfigDraft.isChanged)
        draw("restored")
        until(() => !systemManager.isBusy)
    }
    function test_7_unit() {
        // The file chooser has had the keyboard.
        activate()
        click("Unit")
        draw("unit")
        type("DNS 1", "10.0.0")
        keyClick(Qt.Key_Return)
        compare(find("Change the network settings?"), null)
        keys(".1")
        click("Apply")
        click("Change")
        until(() => systemManager.connectedUnitDNS1 === "10.0.0.1")
        systemManager.dIPSwitchWarning = "DIP Switch 2 Set"
        expectError("Could not open file /nowhere/log.txt")
        systemManager.writeEventLogs("file:///nowhere/log.txt")
        sees("The event logs are not exported.\nNothing more could be written to /nowhere: No such file or directory.")
        click("OK")
        sees("Error occurred, review Event Logs for more information")
        draw("warnings")
        click("Error occurred, review Event Logs for more information")
        draw("log")
        click("Close")
        click("Disconnect")
        sees("Disconnected from Offline Zem-64")
        click("OK")
    }
}
