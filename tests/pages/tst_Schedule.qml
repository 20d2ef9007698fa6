import QtQuick 2.15

PageTest {
    area: "presets"
    tab: "schedule"

    readonly property QtObject schedule: systemManager.scheduledEventsManager

    function preset12() {
        return systemManager.sceneManager.sceneBackends.get(11)
    }

    function test_1_anEventIsEnteredAndFollowsItsPreset() {
        preset12().store()
        until(() => preset12().hasData)
        preset12().name = "Evening"
        until(() => systemManager.sceneManager.sceneNameBackend.sceneNameForIndex(11) === "Evening")

        click("Event 1")
        sees("Choose a preset.")
        verify(!find("OK").enabled)
        click("Choose a preset...")
        click("12: Evening")
        sees("Choose at least one day.")
        // An hour of 17 would leave the minutes at 0.
        type("Hour", "17:30")
        sees("0 to 23")
        // Clicked once more, it takes another number.
        mouseClick(window.activeFocusItem)
        settle()
        keys("18")
        for (const day of ["Mo", "Tu", "We", "Th", "Fr"])
            click(day)
        draw("schedule-dialog")
        keyClick(Qt.Key_Return)
        for (const text of ["Repeat", "Preset 12 (Evening)", " 18:00:00", "MoTuWeThFr----"])
            sees(text)

        preset12().name = "Late show"
        sees("Preset 12 (Late show)")
        preset12().deleteScene()
        sees("Preset 12 (empty)")
        preset12().store()
        until(() => preset12().hasData)
    }
    function test_2_aTimeIsTypedFieldByField_data() {
        return [{ tag: "Tab", next: Qt.Key_Tab, hour: 15 }, { tag: "Enter", next: Qt.Key_Return, hour: 16 }]
    }
    function test_2_aTimeIsTypedFieldByField(row) {
        click("Event 1")
        type("Hour", String(row.hour))
        keyClick(row.next)
        keys("25")
        keyClick(Qt.Key_Return)
        sees(` ${row.hour}:25:00`)
    }
    function test_2_aTrack() {
        systemManager.audioPlaybackBackend.splitMono = true
        systemManager.audioPlaybackBackend.uploadFiles([desktop.makeFile("Closing gong.wav", 0.1)])
        until(() => !systemManager.audioPlaybackBackend.uploadingFiles)
        click("Event 2")
        for (const choice of ["Once", "Track", "Choose a track...", "1: Closing gong.wav", "Mono 2", "Su"])
            click(choice)
        draw("schedule-track")
        click("OK")
        sees("Track 1 (Closing gong.wav) on Mono 2")
        verify(schedule.events.get(1).isOnce)
        compare(schedule.events.get(1).trackChannel, 1)
        draw("schedule")

        click("Clear event 2")
        click("Clear")
        until(() => schedule.events.get(1).eventDescription === "" && !schedule.events.get(1).isActive)
    }
    function test_2_two_who_fill_the_same_event_do_not_mix_theirs() {
        const event = schedule.events.get(3)
        click("Event 4")
        click("Email Logs")
        schedule.updateEvent(3, true, false, true, ...Array(6).fill(false), 11, -1, 0, false, 8, 0, 0)
        until(() => event.sceneNumber === 11)
        click("Tu")
        click("OK")
        sees("Nothing was changed")
        click("OK")
        compare([event.sceneNumber, event.hour, event.monday, event.tuesday], [11, 8, true, false])
    }
    function test_3_twoSecondsAhead() {
        const event = schedule.events.get(2)
        let due = new Date(0)
        until(() => {
            if (event.isOnce && !event.isActive)
                return true
            // On a busy machine the time may be over before the unit has heard of it.
            if (Date.now() - due > 2000) {
                due = new Date(Date.now() + 2000)
                schedule.updateEvent(2, true, true, ...Array(7).fill(true), 11, -1, 0, false,
                                     due.getHours(), due.getMinutes(), due.getSeconds())
            }
            return false
        })
        until(() => systemManager.sceneManager.lastSceneNumberRecalled === 11)
    }
}
