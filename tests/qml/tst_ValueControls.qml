import QtQuick 2.15
import QtQuick.Window 2.15
import QtTest 1.15
import "../gallery"
import "qrc:/qml/ZuQml/ZuNet"

Item {
    id: root

    width: 400
    height: 400

    Driver { id: level }
    Driver { id: second }
    Driver { id: hold; min: 100; max: 200; zeroAtMin: false; zeroInfAtMax: true }
    Driver { id: whole; zeroAtMin: false }

    // Tall enough for 1 pixel to be 1/10 dB, and not where another file's last tap was: that would make a double one.
    Fader { id: fader; x: 50; height: fader.capLength + 177; driver: level }
    Fader { id: neighbour; x: 120; height: fader.height; driver: second }
    ValueField { id: field; x: 220; driver: level; format: "dB" }
    Rotary { id: dial; x: 220; y: 60; driver: hold; format: "n" }
    ValueField { id: offering; x: 220; y: 160; driver: whole }
    Fader { id: absent; driver: null }
    MouseArea {
        id: strip
        x: 220
        y: 220
        width: 75
        height: 100
        hoverEnabled: true

        ValueField { id: inStrip; y: 30; driver: second; format: "dB" }
    }
    Flickable {
        id: page
        x: 300
        width: 100
        height: 200
        contentHeight: 600

        ValueField { id: onPage; driver: second; format: "dB" }
        ValueField { id: crowded; x: 50; driver: second; format: "dB"; crowded: true }
    }

    SignalSpy { id: hands; target: fader; signalName: "moved" }

    TestCase {
        name: "ValueControls"
        when: windowShown

        function init() {
            tryVerify(() => !fader.pressed)
            level.networkValue = second.networkValue = 32768
            hold.networkValue = 150
            // What an earlier test moved settles first.
            tryCompare(fader, "raw", 32768)
            tryCompare(field, "raw", 32768)
            tryCompare(dial, "raw", 150)
        }

        function test_keys_data() {
            return [
                { tag: "up", key: Qt.Key_Up, to: 32896 },
                { tag: "down", key: Qt.Key_Down, to: 32640 },
                { tag: "up with Shift", key: Qt.Key_Up, modifiers: Qt.ShiftModifier, to: 32794 },
                { tag: "ten steps", key: Qt.Key_PageDown, to: 31488 },
                { tag: "off", key: Qt.Key_Home, to: 0 },
                { tag: "top", key: Qt.Key_End, to: 0x8A00 }
            ]
        }
        function test_keys(row) {
            for (const control of [fader, field]) {
                level.networkValue = 32768
                tryCompare(control, "raw", 32768)
                control.forceActiveFocus()
                keyClick(row.key, row.modifiers || Qt.NoModifier)
                compare(level.networkValue, row.to)
            }
        }
        function test_offGoesUpFromTheBottom() {
            level.networkValue = 0
            fader.forceActiveFocus()
            keyClick(Qt.Key_Up)
            verify(level.networkValue > level.min && level.networkValue <= level.min + 128)
        }
        function test_zeroMayMeanWithoutEnd() {
            dial.forceActiveFocus()
            hold.networkValue = 200
            keyClick(Qt.Key_Up)
            compare(hold.networkValue, 0)
            compare(dial.position, 1)
            keyClick(Qt.Key_Down)
            compare(hold.networkValue, 199)
        }

        function test_draggingNeverJumps() {
            // Far from the cap
            mousePress(fader, 30, fader.height - 5)
            compare(level.networkValue, 32768)
            hands.clear()
            mouseMove(fader, 33, fader.height - 5)
            compare(hands.count, 0)
            mouseMove(fader, 30, fader.height - 15)
            compare(level.networkValue, 32768 + Math.round(10 / 177 * (level.max - level.min)))
            mouseRelease(fader, 30, fader.height - 15)
        }
        function test_theUnitsAnswerWaitsForTheHand() {
            mousePress(fader, 30, 100)
            mouseMove(fader, 30, 110)
            const moved = level.networkValue
            level.networkValue = 20000
            compare(fader.raw, moved)
            mouseRelease(fader, 30, 110)
            compare(fader.raw, moved)
            tryCompare(fader, "raw", 20000)
        }
        function test_theHandLeavesTheNextValueAlone() {
            mousePress(fader, 30, 100)
            mouseMove(fader, 30, 110)
            second.networkValue = 20000
            fader.driver = second
            mouseRelease(fader, 30, 110)
            compare(fader.raw, 20000)
            fader.driver = level
        }
        function test_eachFingerHasAFader() {
            const touch = touchEvent(root)
            touch.press(1, fader, 30, 100).press(2, neighbour, 30, 100).commit()
            touch.move(1, fader, 30, 80).move(2, neighbour, 30, 130).commit()
            touch.move(1, fader, 30, 70).move(2, neighbour, 30, 140).commit()
            tryVerify(() => level.networkValue > 32768 && second.networkValue < 32768)
            touch.release(1, fader, 30, 70).release(2, neighbour, 30, 140).commit()
        }
        /// The window brings the moves of a finger together until then.
        function draw() {
            const window = root.Window.window, drawn = () => isDrawn = true
            let isDrawn = false
            window.frameSwapped.connect(drawn)
            window.update()
            tryVerify(() => isDrawn)
            window.frameSwapped.disconnect(drawn)
        }
        function test_aFinger_data() {
            return [
                { tag: "taps", on: fader, way: [3, 4], chooses: true },
                { tag: "goes across", on: fader, way: [40, 12] },
                { tag: "goes across, then along", on: fader, way: [40, 12], then: [0, 60] },
                { tag: "goes along", on: fader, way: [5, 40], moves: true, chooses: true },
                { tag: "scrolls the page", on: onPage, way: [0, -60], scrolls: true },
                { tag: "scrolls over what a page has given the focus", on: onPage, way: [0, -60], hasFocus: true, scrolls: true },
                { tag: "moves on a page what it has chosen", on: onPage, way: [0, -60], isChosen: true, moves: true },
                { tag: "goes over crowded controls", on: crowded, way: [0, 60], isStill: true },
                { tag: "moves the chosen one of them", on: crowded, way: [0, 60], isStill: true, isChosen: true, moves: true }
            ]
        }
        function test_aFinger(row) {
            page.contentY = 0
            page.interactive = !row.isStill
            dial.forceActiveFocus()
            if (row.hasFocus)
                row.on.forceActiveFocus(Qt.MouseFocusReason)
            if (row.isChosen)
                touchEvent(root).press(1, row.on, 20, 20).commit().release(1, row.on, 20, 20).commit()
            const touch = touchEvent(root), start = row.on.mapToItem(root, 0, 0), at = [20, 20]
            touch.press(1, row.on, ...at).commit()
            for (const way of row.then ? [row.way, row.then] : [row.way]) {
                for (let step = 0; step < 5; ++step) {
                    at[0] += way[0] / 5
                    at[1] += way[1] / 5
                    touch.move(1, root, start.x + at[0], start.y + at[1]).commit()
                    draw()
                }
            }
            touch.release(1, root, 0, 0).commit()
            compare(row.on.driver.networkValue !== 32768, Boolean(row.moves))
            compare(row.on.activeFocus, Boolean(row.chooses || row.isChosen || row.hasFocus))
            tryVerify(() => page.contentY > 0 === Boolean(row.scrolls))
        }
        function test_theWheelNeedsTheFocus() {
            dial.forceActiveFocus()
            mouseWheel(fader, 30, 100, 0, 120)
            compare(level.networkValue, 32768)
            fader.forceActiveFocus()
            mouseWheel(fader, 30, 100, 0, 120)
            compare(level.networkValue, 32896)
        }
        function test_theWheelScrollsThePageUnderAChosenValue() {
            page.interactive = true
            mouseClick(onPage)
            mouseWheel(onPage, 10, 10, 0, -120)
            compare(second.networkValue, 32768)
            tryVerify(() => page.contentY > 0)
            page.cancelFlick()
            page.contentY = 0
        }
        function test_whatSlidesUnderATurningWheelStays() {
            mouseClick(fader)
            mouseWheel(neighbour, 30, 100, 0, 120)
            mouseWheel(fader, 30, 100, 0, 120)
            compare([level.networkValue, second.networkValue], [32768, 32768])
            mouseClick(fader)
            mouseWheel(fader, 30, 100, 0, 120)
            compare(level.networkValue, 32896)
        }

        function test_typing_data() {
            return [
                { tag: "number", text: "-6", to: 31232 },
                { tag: "off", text: "off", to: 0 },
                { tag: "the end", text: "10", to: 0x8A00 },
                { tag: "beyond the end", text: "12", to: 32768, isRefused: true },
                { tag: "no number", text: "loud", to: 32768, isRefused: true },
                { tag: "no end to levels", text: "inf", to: 32768, isRefused: true }
            ]
        }
        function test_typing(row) {
            field.forceActiveFocus()
            keyClick("0")
            const entry = findEntry()
            compare(entry.text, "0")
            entry.text = row.text
            keyClick(Qt.Key_Return)
            compare(level.networkValue, row.to)
            if (row.isRefused) {
                verify(entry.refused)
                verify(/^Type a value from -.* dB to \+10.0 dB, or off\.$/.test(entry.Accessible.description))
                keyClick(Qt.Key_Escape)
            }
            tryVerify(() => field.activeFocus)
        }
        function test_anOfferedTextIsTheValue_data() {
            return [
                { tag: "level", format: "dB", raw: 31232, text: "-6.0" },
                { tag: "off", format: "dB", raw: 0, text: "-Inf" },
                { tag: "Hertz", format: "Hz", raw: 27491, text: "250" },
                { tag: "kilohertz", format: "Hz", raw: 36707, text: "1.00 kHz" },
                { tag: "microseconds", format: "t", raw: 11916, text: "100 \u00b5s" },
                { tag: "seconds", format: "t", raw: 36798, text: "1.50 s" }
            ]
        }
        function test_anOfferedTextIsTheValue(row) {
            offering.format = row.format
            whole.min = 0
            whole.max = 65535
            whole.networkValue = row.raw
            tryCompare(offering, "raw", row.raw)
            mouseClick(offering)
            keyClick(Qt.Key_Return)
            compare(findEntry().text, row.text)
            keyClick(Qt.Key_Escape)
        }
        function test_aNumberAloneHasTheUnitThatIsShown_data() {
            return [
                { tag: "microseconds", format: "t", raw: 12072, typed: "200", reads: "200 \u00b5s" },
                { tag: "too few of them", format: "t", raw: 12072, typed: "5", reads: "5.00 ms" },
                { tag: "another unit", format: "t", raw: 12072, typed: "200 ms", reads: "200 ms" },
                { tag: "kilohertz", format: "Hz", raw: 36707, typed: "2,5", reads: "2.50 kHz" },
                { tag: "too many of them", format: "Hz", raw: 36707, typed: "120", reads: "120 Hz" },
                { tag: "thousands", format: "Hz", raw: 27491, typed: "12,500", reads: "12.50 kHz" }
            ]
        }
        function test_aNumberAloneHasTheUnitThatIsShown(row) {
            offering.format = row.format
            whole.min = row.format === "t" ? 10123 : 10699
            whole.max = row.format === "t" ? 32633 : 56622
            whole.networkValue = row.raw
            tryCompare(offering, "raw", row.raw)
            offering.forceActiveFocus()
            keyClick("1")
            findEntry().text = row.typed
            keyClick(Qt.Key_Return)
            compare(offering.texts.join(" "), row.reads)
        }
        function test_leavingAnEntry_data() {
            return [
                { tag: "Tab", leave: () => keyClick(Qt.Key_Tab), to: 31232, focus: dial },
                { tag: "a click elsewhere", leave: () => mouseClick(neighbour), to: 31232, focus: neighbour },
                { tag: "a click after a preset", leave: () => { level.networkValue = 30000; mouseClick(neighbour) },
                  to: 30000, focus: neighbour },
                { tag: "Esc", leave: () => keyClick(Qt.Key_Escape), to: 32768, focus: field }
            ]
        }
        function test_leavingAnEntry(row) {
            field.forceActiveFocus()
            keyClick("-")
            keyClick("6")
            row.leave()
            compare(level.networkValue, row.to)
            tryVerify(() => row.focus.activeFocus)
        }
        function test_whatAnInputMethodStillComposesCounts() {
            field.forceActiveFocus()
            keyClick("-")
            doubles.compose("6")
            mouseClick(neighbour)
            compare(level.networkValue, 31232)
        }
        function test_whatIsTypedOutlivesItsControlsView() {
            onPage.forceActiveFocus()
            keyClick("-")
            keyClick("6")
            page.visible = false
            compare(second.networkValue, 31232)
            page.visible = true
        }
        function test_doubleClickOpensTheEntry() {
            mouseDoubleClickSequence(field, 20, 20)
            verify(findEntry())
            keyClick(Qt.Key_Escape)
            tryVerify(() => field.activeFocus)
        }
        function findEntry() {
            const item = root.Window.activeFocusItem
            return item && item.refused !== undefined ? item : null
        }

        function test_theHandStaysOnWhatTheEntryStandsOn() {
            mouseMove(strip, 10, 10)
            tryVerify(() => strip.containsMouse)
            mouseDoubleClickSequence(inStrip)
            tryVerify(() => inStrip.isTyped)
            mouseMove(inStrip, 12, 12)
            wait(50)
            verify(strip.containsMouse)
            keyClick(Qt.Key_Escape)
        }
        function test_withoutADriverThereIsNoControl() {
            verify(!absent.visible)
        }
    }
}
