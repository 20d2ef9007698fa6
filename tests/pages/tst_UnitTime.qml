import QtQuick 2.15

PageTest {
    unit: "rack"
    area: "configure"
    tab: "time"

    readonly property QtObject clock: systemManager.dateTimeManager

    function test_theClockRunsWhileItIsShown() {
        const first = clock.unitTimeString
        until(() => clock.unitTimeString !== first)
        draw("time")
        find("Clocks").forceActiveFocus(Qt.TabFocusReason)
        find("Set...").forceActiveFocus()
        verify(clock.liveUpdatesActive)
        go("unit", "unit")
        verify(!clock.liveUpdatesActive)
        find("Clocks").forceActiveFocus(Qt.TabFocusReason)
        verify(clock.liveUpdatesActive)
    }
    function test_setting() {
        click("Set...")
        // The clock goes on: the time that the dialog opened with would set it back.
        verify(!find("Set").enabled)
        type("Year", "2031")
        type("Month", "2")
        type("Day", "31")
        sees("1 to 28")
        verify(!find("Set").enabled)
        draw("time-dialog")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Down)
        compare(window.activeFocusItem.text, "28")
        keyClick(Qt.Key_Return)
        // The unit in the rack runs on this computer.
        sees("The unit has not taken the new time")
        click("OK")
        verify(!systemManager.isBusy)
    }
}
