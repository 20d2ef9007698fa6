import QtQuick 2.15
import QtTest 1.15
import VarrowComponents 1.0

/// Opens every page in a running program, and draws it for people to look at. The pictures land where the test runs.
Rectangle {
    id: window

    width: 1280
    height: 800
    color: Style.background

    Loader {
        id: root
        anchors.fill: parent
        focus: true
    }

    Hand {
        name: "Pages"
        when: windowShown
        window: window

        function initTestCase() {
            root.source = "qrc:/Root.qml"
            compare(root.status, Loader.Ready)
        }
        function test_0_theWindowItself() {
            const main = Qt.createComponent("qrc:/main.qml").createObject(null)
            compare(main.title, "Zem")
            tryVerify(() => find("Connect", () => true, main.contentItem) !== null, 10000)
            main.close()
            verify(!main.visible)
            main.destroy()
        }
        function test_1_aUnitThatIsNotThere() {
            rack.announce("Foyer", "130", "Zem-32")
            rack.announce("Hall", "130", "Zem-64")
            rack.announce("Chapel", "129", "Zem-16")
            rack.announce("Annex", "131", "Zem-64")
            draw("units")
            type("Unit", "127.0.0.1")
            click("Connect")
            sees("Unable to connect to 127.0.0.1 (Timed out)")
            draw("refused")
            click("OK")
        }
        function test_2_fromTheFirstScreenToAnOfflineUnit() {
            click("Clear recent")
            type("Unit", "")
            tryVerify(() => find("Hall") === null, 10000)
            draw("first")
            click("Run Offline Zem-64")
            tryVerify(() => systemManager.connectedToUnit, 20000)
        }
        function test_3_channels() {
            click("Configure")
            click("Channels")
            click("Inputs 3 and 4 as a stereo pair")
            click("Number of zones: 64")
            click("12")
            click("Add...")
            click("2")
            draw("channels")
            click("Apply")
            draw("question")
            click("Apply")
            tryCompare(systemManager, "numberOfZones", 12)
            tryVerify(() => systemManager.inputsStereoConfig()[1])
            compare(systemManager.zonesXOverConfig()[1], 2)
            tryVerify(() => !systemManager.isBusy)
            compare(find("Apply").enabled, false)
        }
        function test_4_users() {
            click("Users")
            click("User 2")
            click("Rename...")
            type("Name", "Ann")
            draw("rename")
            click("Rename")
            sees("Ann")
            click("Active: may log in")
            click("Activate")
            tryVerify(() => systemManager.userProfileManager.userProfiles.get(1).isActive)
            type("Comment", "Front of house")
            draw("users")
        }
        function test_5_configuration() {
            click("Configuration")
            draw("configuration")
            click("Write...")
            chooseFile("evening.cfg")
            tryVerify(() => systemManager.writingConfig)
            draw("writing")
            tryVerify(() => !systemManager.writingConfig, 60000)
            click("Choose a file...")
            chooseFile("evening.cfg")
            click("Restore")
            tryVerify(() => systemManager.restoringConfig)
            sees("The configuration is restored.")
            draw("restored")
            tryVerify(() => !systemManager.isBusy, 60000)
        }
        function test_6_unit() {
            click("Unit")
            draw("unit")
            click("Event log")
            draw("log")
            click("Disconnect")
            sees("Disconnected from Offline Zem-64")
            click("OK")
        }
    }
}
