import QtQuick 2.15
import QtTest 1.15
import VarrowComponents 1.0

PageTest {
    area: "presets"
    tab: "presets"

    function preset(number) {
        return systemManager.sceneManager.sceneBackends.get(number - 1)
    }
    function choose(number) {
        go("presets", "presets", number - 1)
        // As a click on its row does.
        root.page.choose(number - 1)
    }
    function field(name) {
        return wanted(name, item => item.selectAll !== undefined)
    }

    function test_0_without_presets_there_is_only_none() {
        click("Unit startup preset")
        sees("Select Preset")
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Tab)
        compare(window.activeFocusItem.text, "None")
        keyClick(Qt.Key_Escape)
        until(() => find("Select Preset") === null)
    }
    function test_1_storing_recalling_and_undoing() {
        const fader = systemManager.inputChannelBackends.get(0).faderDriver
        const stored = fader.networkValue
        click("12: ")
        type("Name", "Evening")
        type("Description", "Bar open, terrace quiet")
        click("Store Preset")
        sees("Preset 12 is stored.")
        until(() => preset(12).hasData)
        compare([preset(12).name, preset(12).description], ["Evening", "Bar open, terrace quiet"])

        fader.networkValue = 0x7000
        click("Store Preset")
        sees("Overwrite preset 12: Evening?")
        draw("presets-overwrite")
        click("Cancel")
        type("Name", "My show")
        click("Store Preset")
        sees("It was Evening until now.")
        click("Cancel")
        type("Name", "Evening")
        keyClick(Qt.Key_Return)
        click("12: Evening")
        keyClick(Qt.Key_3, Qt.ControlModifier)
        keyClick(Qt.Key_1, Qt.ControlModifier)
        keyClick(Qt.Key_Return)
        sees("Last Preset: 12: Evening")
        until(() => fader.networkValue === stored)
        click("Undo Recall")
        until(() => fader.networkValue === 0x7000)
        click("Recall")
        sees("Last Preset: 12: Evening")
        until(() => find("Recall", item => item.clicked).Accessible.description === "last recalled", "A reader hears it")
        verify(wanted("All presets").activeFocus, "The next preset is an arrow and Enter away")

        resize(1024, 700)
        const notice = "Error occurred, review Event Logs for more information"
        Shell.tell(notice, "warning")
        settle()
        verify(!wanted(notice, item => item.contentItem !== undefined).contentItem.truncated, "It is whole in a small window")
        resize(1280, 800)

        choose(400)
        click("Last Preset: 12: Evening")
        compare(field("Name").text, "Evening")
    }
    function test_2_a_name_that_is_being_typed_goes_to_its_own_preset() {
        click("13: ")
        type("Name", "Party")
        click("14: ")
        compare(field("Name").text, "")
        until(() => systemManager.sceneManager.sceneNameBackend.sceneLabelForIndex(12) === "13: Party")
        compare(preset(14).name, "")
    }
    function test_2_esc_gives_up_what_is_being_typed() {
        choose(12)
        for (const [name, text] of [["Name", "Evening"], ["Description", "Bar open, terrace quiet"]]) {
            type(name, "Wrong")
            keyClick(Qt.Key_Escape)
            compare(field(name).text, text)
        }
        choose(13)
        compare([preset(12).name, preset(12).description], ["Evening", "Bar open, terrace quiet"])
    }
    function test_2_a_name_that_is_being_typed_is_the_users() {
        choose(20)
        click("Store Preset")
        // The unit's own name may come before the hand, under it or while it types.
        mouseClick(field("Name"))
        field("Name").selectAll()
        keys("Lau")
        until(() => preset(20).hasData)
        keys("nch")
        keyClick(Qt.Key_Return)
        compare(field("Name").text, "Launch")
        tryCompare(preset(20), "name", "Launch")
        choose(12)
    }
    function test_2_a_name_that_is_being_typed_is_for_no_preset_that_somebody_else_puts_there() {
        choose(22)
        type("Name", "Mine")
        // As when another program stores or restores one.
        preset(22).name = "House"
        choose(23)
        sees("Somebody else has changed preset 22. What you typed was not taken.")
        compare(preset(22).name, "House")
        choose(12)
    }
    function test_2_a_description_that_is_being_typed_replaces_none_that_somebody_else_has_written_meanwhile() {
        choose(22)
        type("Description", "Mine")
        preset(22).description = "The band needs two microphones"
        choose(23)
        sees("Somebody else has changed preset 22. What you typed was not taken.")
        compare(preset(22).description, "The band needs two microphones")
        choose(12)
    }
    function test_2_a_click_moves_no_list() {
        const list = wanted("All presets")
        click("12: Evening")
        type("Name", "Night")
        list.positionViewAtIndex(61, GridView.End)
        const before = list.contentY = list.contentY - 10
        // Its lower edge is cut.
        click("62: ")
        compare([list.contentY, list.currentIndex], [before, 61])
        choose(12)
        tryCompare(preset(12), "name", "Night")
        preset(12).name = "Evening"
    }
    function test_2_a_click_right_after_the_wheel_chooses() {
        const list = wanted("All presets")
        choose(1)
        list.positionViewAtBeginning()
        mouseWheel(list, 200, 100, 0, -120)
        verify(list.contentY > 30)
        const notch = list.contentY
        for (let i = 0; i < 9; ++i)
            mouseWheel(list, 200, 100, 0, -120)
        fuzzyCompare(list.contentY, 10 * notch, 5)
        // Of a touchpad, by which it glides
        for (let i = 0; i < 3; ++i)
            mouseWheel(list, 200, 100, 0, -40)
        const swung = list.contentY
        mouseWheel(list, 200, 100, 0, -120)
        fuzzyCompare(list.contentY, swung + notch, 40)
        mouseClick(list, 200, 100)
        compare(list.currentIndex, list.indexAt(200, list.contentY + 100))
        choose(12)
    }
    function test_2_a_tab_is_where_it_belongs_before_it_is_seen() {
        const first = wanted("Presets", item => item.tab !== undefined && item.clicked !== undefined)
        const place = first.mapToItem(everything(), first.width / 2, first.height / 2)
        go("configure", "users")
        root.go("presets", "schedule")
        mouseClick(everything(), place.x, place.y)
        compare(root.tab, "presets")
        settle()
    }
    function test_2_a_name_is_as_long_as_the_unit_keeps_it() {
        click("15: ")
        mouseClick(field("Name"))
        field("Name").insert(0, "Café Zoë, été à")
        keys("m")
        sees("Too long: the unit keeps only \"Café Zoë, été à\".")
        compare(preset(15).name, "")
        click("16: ")
        tryCompare(preset(15), "name", "Café Zoë, été à")
    }
    function test_2_a_description_that_is_full_takes_no_more() {
        click("17: ")
        const description = field("Description")
        const whole = "Ж".repeat(149) + "ab"
        mouseClick(description)
        description.insert(0, whole)
        description.cursorPosition = 3
        description.insert(3, "🎉")
        tryCompare(description, "text", whole)
        description.selectAll()
        description.copy()
        description.select(148, 151)
        description.paste()
        tryCompare(description, "text", "Ж".repeat(150))
        keyClick(Qt.Key_Z, Qt.ControlModifier)
        tryCompare(description, "text", whole)
        keyClick(Qt.Key_Z, Qt.ControlModifier | Qt.ShiftModifier)
        tryCompare(description, "text", "Ж".repeat(150))
        keyClick(Qt.Key_Z, Qt.ControlModifier)
        tryCompare(description, "text", whole)
        description.cursorPosition = description.length
        for (const key of [Qt.Key_X, Qt.Key_Backspace, Qt.Key_Backspace]) {
            keyClick(key)
            wait(0)
        }
        const redoes = [false, false, false, true, true, true]
        for (const isRedo of redoes) {
            keyClick(Qt.Key_Z, Qt.ControlModifier | (isRedo ? Qt.ShiftModifier : 0))
            wait(0)
        }
        compare(description.text, "Ж".repeat(149), "Nor is anything lost behind a letter that did not fit")
        keyClick(Qt.Key_Z, Qt.ControlModifier)
        click("18: ")
        tryCompare(preset(17), "description", whole)
    }
    function test_2_what_is_being_typed_outlives_the_window() {
        choose(19)
        type("Description", "Doors at half past seven")
        window.close()
        // The unit is still at it.
        sees("Quit now?")
        click("Cancel")
        tryCompare(preset(19), "description", "Doors at half past seven")
        verify(field("Description").activeFocus, "The keyboard is where it was")
        choose(12)
    }
    function test_2_what_somebody_recalls_meanwhile_overwrites_no_preset_data() {
        return [{ tag: "another preset", recalled: 32 }, { tag: "the same one once more", recalled: 31 }]
    }
    function test_2_what_somebody_recalls_meanwhile_overwrites_no_preset(row) {
        const presets = systemManager.sceneManager
        for (const number of [31, 32]) {
            preset(number).store()
            until(() => preset(number).hasData)
        }
        choose(31)
        click("Store Preset")
        // The user's own, which the network has held up.
        preset(31).recall()
        until(() => presets.lastSceneNumberRecalled === 30)
        click("Overwrite")
        sees("Preset 31 is stored.")
        click("Store Preset")
        const before = presets.recalls()
        neighbour.driver("Unit Scene Manager", 0x1000).networkValue = row.recalled - 1
        until(() => presets.recalls() === before + 2)
        click("Overwrite")
        sees("Nothing was changed")
        click("OK")
        neighbour.leave()
        choose(12)
    }
    function test_3_the_recall_scope() {
        choose(12)
        click("Recall Scope")
        until(() => window.activeFocusItem.text === "Input Processing")
        // The end of "Late Show", which somebody believes to type into the list.
        keyClick(Qt.Key_Space)
        keyClick(Qt.Key_Return)
        until(() => !find("Boxes of Input Processing"))
        verify(preset(12).hasAllFiltersSet, "That ticks nothing")
        Shell.ask({ text: "An upload has failed." })
        sees("An upload has failed.")
        keyClick(Qt.Key_Escape)
        until(() => !find("An upload has failed."))
        choose(12)
        click("Recall Scope")
        const view = wanted("Boxes of Input Processing")
        const clickCell = (x, y) => mouseClick(view, view.headingLength + (x + 0.5) * view.cellSize,
                                               view.headingLength + (y + 0.5) * view.cellSize)
        click("Inputs 1-8")
        clickCell(5, 2)
        compare([[5, 2], [5, 1], [5, 0], [0, 2], [4, 2], [5, 3]].map(([x, y]) => view.grid.statusAt(x, y)), [1, 2, 2, 2, 0, 0])
        // The keyboard goes on where the pointer has been.
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Space)
        compare([[5, 2], [5, 3], [5, 4]].map(([x, y]) => view.grid.statusAt(x, y)), [1, 1, 0])
        keyClick(Qt.Key_Space)
        draw("presets-scope")
        click("Inputs 1-8")
        compare(view.hint.split("  ")[0], "Inputs 17-24", "Another heading stands at the keyboard's place")
        click("Zone Mixing")
        click("All XPoints")
        click("To Zones 1-8")
        click("Zones 1-8")
        draw("presets-scope-zones")
        const copy = (...names) => {
            click("Copy To...")
            names.forEach(click)
            click("OK")
        }
        copy("13: Party", "31: Preset 31")
        sees("The recall scope is copied.")
        until(() => !preset(13).hasAllFiltersSet && !preset(31).hasAllFiltersSet)
        // The one that holds something has a scope to lose now.
        copy("13: Party", "31: Preset 31")
        sees("Replace the recall scope of preset 31: Preset 31?")
        click("OK")
        // Others pair inputs meanwhile: its boxes stay as they are.
        const scope = () => systemManager.sceneManager.combinedSafesFiltersBackend, before = scope()
        const status = before.safesFiltersBackends.get(0).rootCellStatus
        systemManager.setInputsStereoConfig([false, false, false, true])
        until(() => scope() !== before)
        compare([scope().safesFiltersBackends.get(0).rootCellStatus, status], [2, 2])
        click("OK")
        until(() => !preset(12).hasAllFiltersSet)
        systemManager.setInputsStereoConfig([])
        until(() => !systemManager.inputsStereoConfig()[3])
    }
    function test_4_messages() {
        choose(12)
        click("External control")
        until(() => field("IP message").enabled)
        type("IP message", "48 69 0d 0a 100")
        sees("Invalid External Control String (near character 15): bytes go from 0 to FF")
        type("IP message", "48 69 0d 0a 00")
        sees("Where to? Four numbers, such as 10.0.0.20.")
        draw("presets-messages")
        type("IP address", "127.255.255.255")
        click("TCP")
        sees("Only UDP reaches a whole network.")
        click("UDP")
        type("Port", " 9 ")
        type("MIDI string", "c0 b")
        wanted("Format of IP message", item => item.choose !== undefined).choose(2)
        sees("5 of 1000 bytes, some invisible")
        click("OK")
        until(() => preset(12).hasExternalControl)

        click("External control")
        until(() => field("IP message").text === "48,69,0D,0A,00")
        compare(field("MIDI string").text, "C0,0B")
        click("Cancel")
    }
    function test_5_embedded_recalls() {
        choose(12)
        click("Embedded recalls")
        const form = systemManager.sceneManager.embeddedRecallBackend
        // Without Enter: the click on the button takes what is typed.
        wanted("Preset", item => item.openEntry !== undefined).forceActiveFocus()
        keys("12")
        click("Add")
        sees("Embedded Recall - Loop Detected")
        click("OK")
        form.sceneNumberDriver.networkValue = 13
        form.delayControlDriver.networkValue = 240 * 256
        click("Add")
        sees("Local Unit - Preset 13 - 4:00")
        form.newUnitSelected(1)
        draw("presets-embedded")
        click("Remove")
        until(() => !preset(12).hasEmbeddedRecall)
        click("Close")
    }
    function test_6_a_track() {
        systemManager.audioPlaybackBackend.uploadFiles([desktop.makeFile("Gong.wav", 1)])
        choose(12)
        click("Track")
        until(() => wanted("Choose track").enabled)
        click("Choose track")
        click("1: Gong.wav")
        draw("presets-track")
        click("OK")
        until(() => preset(12).hasTrackPlayback)
        click("Track")
        sees("1: Gong.wav")
        click("Cancel")
        sees("plays one")
        sees("Plays a track")
        systemManager.audioPlaybackBackend.deleteTrack(1)
        sees("is missing")
        sees("Its track is missing")
        draw("presets-no-track")
    }
    function test_7_locking_and_deleting() {
        choose(12)
        click("Locked")
        until(() => !find("Delete Preset", item => item.clicked !== undefined).enabled)
        draw("presets")
        click("Locked")
        until(() => !preset(12).locked)
        click("Delete Preset")
        click("Delete")
        sees("12: ")
        verify(wanted("All presets").activeFocus)
    }
    function test_8_the_unit_goes_while_a_dialog_is_open() {
        for (const dialog of ["Embedded recalls", "Recall Scope", "Track", "External control"]) {
            click(dialog)
            systemManager.disconnectFromUnit()
            until(() => !systemManager.connectedToUnit)
            connect("Zem-16")
        }
    }
    function test_9_an_offline_unit_says_that_it_begins_with_its_startup_preset() {
        preset(1).store()
        until(() => preset(1).hasData)
        click("Unit startup preset")
        click(systemManager.sceneManager.sceneNameBackend.sceneLabelForIndex(0))
        until(() => systemManager.sceneManager.powerUpSceneNumber === 0)
        systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        connect("Zem-16")
        sees("The startup preset is recalled. Undo Recall takes it back.")
    }
}
