import QtQuick 2.15

/// What the window says and where the keyboard is while a unit in another process comes, falls silent and goes.
PageTest {
    function dialogIs(title, text) {
        sees(title)
        sees(text)
        click("OK")
    }
    function logIn(password) {
        type("Password", password)
        click("Connect")
    }
    function focusIsOn(name) {
        until(() => window.activeFocusItem.Accessible.name === name, name)
    }

    unit: "none"
    onStarting: {
        expectError("Too early")
        faults.trace("Too early for the pages, and so long that it needs " + "more than one line, ".repeat(12))
        until(() => systemManager.eventLogLocal.toVarArray().some(event => event.error))
    }

    function test_1_anErrorFromBeforeThePages() {
        click("Error occurred, review Event Logs for more information")
        const error = systemManager.eventLogLocal.toVarArray().find(event => event.error)
        verify(/^Too early.*one line, $/.test(error.message), error.message)
        verify(wanted(error.message, item => item.lineCount !== undefined).lineCount > 1)
        draw("log-error")

        // New events stay in view, unless somebody reads older ones.
        const list = wanted("Events"), log = systemManager.eventLogCombined
        const report = () => {
            const before = log.count
            expectError("Quick")
            for (let event = 0; event < 100; ++event)
                faults.trace("Quick " + event)
            until(() => log.count === before + 100)
            settle()
        }
        list.positionViewAtEnd()
        report()
        sees("Quick 99")
        list.positionViewAtBeginning()
        report()
        verify(list.atYBeginning)
        go("unit", "unit")
        // Nobody may have been looking at the log that was open.
        mouseClick(wanted("Unit", item => item.errors === 200))
        compare([root.tab, root.newErrors], ["log", 0])
        go("unit", "unit")
    }
    function test_1_aNameIsTypedWithoutItsCapitals() {
        type("Unit", "foyer")
        compare(root.page.item.target, "Foyer")
        type("Unit", "court")
        compare(root.page.item.target, "court")
        type("Unit", "192,168,1,70")
        sees("Type an address such as 192.168.1.70.")
    }
    function test_2_aWrongPassword() {
        verify(rack.switchOn("16"))
        // As it comes out of a mail.
        type("Unit", " 127.0.0.1 ")
        logIn("wrong")
        dialogIs("Could not connect", "Unable to connect to 127.0.0.1 (invalid Admin password)")
        focusIsOn("Password")
        compare(systemManager.eventLogUnit.count, 0)
    }
    function test_3_aSilentUnit() {
        // A full HD screen at 200 % has less room than a page needs, and the password scrolls into view.
        window.minimumWidth = 0
        resize(960, 800)
        root.parent.parent.parent.contentX = 64
        keyClick(Qt.Key_Return)
        tryVerify(() => systemManager.connectedToUnit, patience)
        settle()
        compare(root.mapToItem(null, 0, 0).x, 0, "The areas are in view")
        resize(1280, 800)
        const banner = systemManager.connectedUnitName
                     + " does not answer. What you see may be out of date, and changes may not arrive."
        until(() => systemManager.eventLogUnit.count > 0)
        // A Zem-16 has one supply.
        sees("Power supply: good")
        compare(find("Power supply 2: failed"), null)
        settle()
        const place = () => root.page.mapToItem(null, 0, 0, root.page.width, root.page.height), before = place()
        rack.freeze(true)
        sees(banner)
        compare(reader.hear(find(banner)).role, Accessible.Notification)
        settle()
        compare(place(), before, "Nothing moves under the pointer")
        verify(!find("Power supply: good").enabled, "Nor does Tab lead behind it")
        picture("silent-unit")
        const size = Qt.size(window.width, window.height)
        window.minimumHeight = 0
        resize(size.width, 500)
        const line = find(banner)
        verify(line.mapToItem(null, 0, line.height).y <= 500, "It is in view in a window that is too small for the pages")
        resize(size.width, size.height)
        rack.freeze(false)
        until(() => find(banner) === null)
        compare(reader.hear(find(systemManager.connectedUnitName + " answers.")).role, Accessible.Notification)
    }
    function test_4_aUnitThatGoes() {
        const name = systemManager.connectedUnitName, users = systemManager.userProfileManager
        verify(users.changeUserName(1, "", "Ann") && users.setUserActive(1, "", true))
        systemManager.changeUser("Ann", "")
        // A failure that the user has not seen yet comes first.
        systemManager.showMainDialogSignal("Configuration not saved", false, "Backup failed", true)
        rack.switchOff()
        until(() => !systemManager.connectedToUnit)
        dialogIs("Backup failed", "Configuration not saved")
        sees("Connection lost")
        picture("connection-lost")
        dialogIs("Connection lost", "Disconnected from " + name)
        focusIsOn("Password")
        compare(find("Unit", item => item.selectAll !== undefined).text, "127.0.0.1")
        compare(find("User", item => item.selectAll !== undefined).text, "Ann", "Who has worked last")
        // What it has reported stays with it.
        const event = systemManager.eventLogUnit.getLast()
        systemManager.errorOccurred(systemManager.eventLogCombined.indexOf(event), "Unit error occurred")
        compare(root.newErrors, 1)
    }
    function test_5_theNextUnitHasItsOwnLog() {
        connect("Zem-16")
        compare(systemManager.eventLogUnit.count, 0)
        compare(root.newErrors, 0)
        expectError("The disk is full")
        faults.trace("The disk is full")
        until(() => root.newErrors > 0)
        mouseClick(wanted("Unit", item => item.errors === 1))
        compare([root.tab, root.newErrors], ["log", 0])
        // A click there counts as looking, also while the log is open.
        faults.trace("The disk is full")
        until(() => root.newErrors > 0)
        mouseClick(wanted("Unit", item => item.errors === 1))
        compare([root.tab, root.newErrors], ["log", 0])
        go("presets")
        click("More")
        click("Event log")
        compare(root.tab, "log")
        click("Disconnect")
        dialogIs("Disconnected", "Disconnected from Offline Zem-16")
        focusIsOn("Password")
        compare(find("User", item => item.selectAll !== undefined).text, "Ann")
    }
    function test_6_aTabThatWasClickedGoesWithItsUnit() {
        connect("rack")
        click("Schedule")
        rack.switchOff()
        dialogIs("Connection lost", "Disconnected from " + systemManager.connectedUnitName)
        focusIsOn("Password")
    }
}
