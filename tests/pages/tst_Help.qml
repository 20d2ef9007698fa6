import QtQuick 2.15
import VarrowComponents 1.0

/// F1 finds a place in the help for every page and every block: they join this test by existing.
PageTest {
    function helpShows(place) {
        activate()
        keyClick(Qt.Key_F1)
        compare(desktop.helpPlace(), place)
    }
    function channelForm(item) {
        return item instanceof SelectedChannelForm ? item : Array.from(item.children).map(channelForm).find(Boolean)
    }

    unit: "none"

    function test_1_theFirstSteps() {
        click("Help")
        compare(desktop.helpPlace(), "Contents.htm")
        helpShows("unit.htm#login")
        activate()
        click("Run Offline Zem-16")
        tryVerify(() => systemManager.connectedToUnit && !systemManager.isBusy, patience, "connected")
        helpShows("presets.htm#presets")
        compare(root.newErrors, 0)
    }
    function test_2_everyPage() {
        for (const area of root.areas) {
            for (const tab of area.tabs) {
                const place = area.id + ".htm#" + tab.id
                if (root.isAvailable(tab)) {
                    go(area.id, tab.id)
                    helpShows(place)
                } else {
                    systemManager.showHelpContext(place)
                    compare(desktop.helpPlace(), place)
                }
            }
        }
    }
    function test_3_everyBlock() {
        for (const [area, tab] of [["inputs", "channels"], ["zones", "zones"]]) {
            go(area, tab, 0)
            for (const block of Array.from(channelForm(root.page).blocks)) {
                go(area, tab, { channel: 0, block: block.key })
                helpShows("blocks.htm#" + block.key)
            }
        }
    }
    function test_4_aPageChosenBehindTheHelpHasTheKeyboard() {
        go("presets", "presets")
        helpShows("presets.htm#presets")
        until(() => !window.active)
        click("Groups")
        activate()
        keyClick(Qt.Key_Tab)
        verify(root.page.activeFocus)
        compare(root.area, "groups")
    }
    function test_4_overADialog() {
        go("presets", "schedule")
        activate()
        click("Event 1")
        sees("Cancel")
        helpShows("presets.htm#schedule")
        Shell.closePopups(false)

        go("configure", "configuration")
        activate()
        click("E-mail...")
        sees("Email Configuration")
        helpShows("configure.htm#email")
        Shell.closePopups(false)
        tryCompare(root, "helpPlace", "configure.htm#configuration")
    }
}
