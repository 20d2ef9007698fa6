import QtQuick 2.15

/// Works on the inputs of an offline unit, beside another program that does the same.
PageTest {
    area: "inputs"

    readonly property string equaliser: "Parametric EQ, Input Channel 01 - Intermediate"

    function handle(band) {
        return find(`Band ${band} handle`, item => item.hand !== undefined)
    }

    function test_1_twoProgramsOnOneFader() {
        const fader = find("Level of 1: Input 1"), other = neighbour.driver("Mixer", 0x7000)
        fader.setRaw(32768)
        tryCompare(other, "networkValue", 32768)
        other.networkValue = 30000
        tryCompare(fader, "raw", 30000)

        // Both at once: each sees its own hand, and in the end what the unit holds.
        const x = fader.width / 2, y = fader.height / 2
        mousePress(fader, x, y)
        for (let step = 1; step <= 20; ++step) {
            const before = fader.raw
            mouseMove(fader, x, y - 2 * step)
            verify(fader.raw > before)
            other.networkValue = 20000 + step
            wait(5)
            verify(fader.raw > before)
        }
        mouseRelease(fader, x, y - 40)
        until(() => fader.raw === other.networkValue)
    }
    function test_2_aStrip() {
        const channel = systemManager.inputChannelBackend(0)
        click("Mute 1: Input 1")
        verify(channel.muteSwitchDriver.value)
        mouseClick(find("Unassigned", item => item.clicked !== undefined && item.mapToItem(null, 0, 0).x < 100))
        sees("Local Inputs")
        const last = wanted("12", item => item.isCursor !== undefined), rows = last.parent.ListView.view
        verify(last.mapToItem(rows, 0, last.height).y <= rows.height, "A lone tab takes no room from the cells")
        click("5")
        until(() => find("Local Input 5") !== null)

        systemManager.setInputsStereoConfig(Array.from({ length: 32 }, (none, pair) => pair === 0))
        until(() => find("1/2") !== null)
        compare(find("2"), null)
        resize(1280, 900)
        compare(wanted("Trim R", item => item.driver !== undefined).driver, systemManager.inputChannelBackend(1).trimDriver)
        resize(1280, 800)
        openBlock("inputs", 0, "peq")
        const tab = wanted("PEQ", item => item.tab !== undefined)
        compare(Array.from(tab.children).find(child => child.item).item.children[0].rhsDriver,
                systemManager.inputChannelBackend(1).meterPostPEQDriver)
        click("Wide")
        systemManager.setInputsStereoConfig(Array(32).fill(false))
        until(() => find("2") !== null)
    }
    function test_2_theBarLeadsBackToTheChosenStrip() {
        const bar = find("Channels", item => item.channels !== undefined), strips = find("Inputs", item => item.scrollTo !== undefined)
        mouseClick(bar, 4, 10)
        strips.scrollTo(strips.contentWidth)
        until(() => find("Level of 1: Input 1") === null)
        mouseClick(bar, 4, 10)
        sees("Level of 1: Input 1")
    }
    function test_3_nameAndColour() {
        const channel = systemManager.inputChannelBackend(0)
        click("1: Input 1")
        click("1: Input 1")
        type("Name", "Lectern")
        compare(channel.name, "Lectern")
        sees("Up to 8 characters")
        const name = wanted("Name", item => item.selectAll !== undefined)
        name.insert(4, "ś")
        sees("The unit can't keep \"ś\" here.")
        keyClick(Qt.Key_Return)
        compare(channel.name, "Lectern")
        name.select(4, 6)
        keyClick(Qt.Key_Delete)
        compare(channel.name, "Lectrn")
        click("Colour 3")
        compare(channel.colourIndex, 2)
        type("Name", "Input 1")
        keyClick(Qt.Key_Escape)
        compare(channel.name, "Lectrn")
        click("1: Lectrn")
        sees("Colour 3")
        channel.name = "Input 1"
        keyClick(Qt.Key_Escape)
        compare(channel.name, "Input 1", "Only what was typed here is taken back")
        click("1: Input 1")
        type("Name", "Lec")
        channel.name = "Pulpit"
        keyClick(Qt.Key_Escape)
        compare(channel.name, "Pulpit", "Somebody else has written that meanwhile")
        // The unit keeps a letter and its accent as one, and what fits.
        for (const [pasted, shown] of [["\te\u0301", "éPulpit"], ["Choir and ", "Choir an"]]) {
            click("1: Pulpit")
            name.insert(0, pasted)
            until(() => channel.name === shown)
            keyClick(Qt.Key_Escape)
            compare(channel.name, "Pulpit")
        }
        channel.name = "Input 1"

        // The press that closes it does nothing else.
        click("1: Input 1")
        sees("Colour 3")
        const wasMuted = channel.muteSwitchDriver.value
        mouseClick(find("M", item => item.driver === channel.muteSwitchDriver))
        until(() => find("Colour 3") === null)
        compare(channel.muteSwitchDriver.value, wasMuted)

        // It stays while others pair their channels, until that one goes into a pair.
        const second = systemManager.inputChannelBackend(1)
        const pairOnly = which => systemManager.setInputsStereoConfig(Array.from({ length: 32 }, (none, pair) => pair === which))
        go("inputs", "channels", 1)
        click("2: Input 2")
        type("Name", "Ho")
        pairOnly(1)
        until(() => systemManager.inputChannelBackend(2).isStereoLHS)
        keys("rn")
        compare(second.name, "Horn")
        pairOnly(0)
        until(() => find("Colour 3") === null)
        keys("m")
        verify(channel.muteSwitchDriver.value === wasMuted && second.name === "Horn")
        pairOnly(-1)
        second.name = "Input 2"
        until(() => find("2: Input 2") !== null)
        go("inputs", "channels", 0)
    }
    function test_4_theEqualiser() {
        const gain = neighbour.driver(equaliser, 0x1008), frequency = neighbour.driver(equaliser, 0x1010)
        const width = neighbour.driver(equaliser, 0x1018), band = handle(3)
        until(() => frequency.networkValue > 0)

        let start = [frequency.networkValue, gain.networkValue, band.x]
        const graph = band.parent, from = band.mapToItem(graph, 20, 20)
        mousePress(graph, from.x, from.y)
        for (let step = 1; step <= 10; ++step)
            mouseMove(graph, from.x + 12 * step, from.y - 8 * step, 25)
        mouseRelease(graph, from.x + 120, from.y - 80)
        until(() => Math.hypot(band.x + 20 - from.x - 120, band.y + 20 - from.y + 80) <= 3, "under the pointer")
        // The last of the hand's values has reached the neighbour, too.
        const own = systemManager.inputChannelBackend(0).bandDriverInterface.bands[2]
        until(() => frequency.networkValue === own.frequencyDriver.networkValue
                    && gain.networkValue === own.gainDriver.networkValue)
        verify(frequency.networkValue > start[0] && gain.networkValue > start[1])

        start = [frequency.networkValue, gain.networkValue, width.networkValue]
        keyClick(Qt.Key_Down)
        keyClick(Qt.Key_Left)
        keyClick(Qt.Key_PageUp)
        until(() => frequency.networkValue < start[0])
        until(() => gain.networkValue < start[1])
        until(() => width.networkValue !== start[2])

        for (const key of "-6")
            keyClick(key)
        keyClick(Qt.Key_Return)
        tryCompare(gain, "networkValue", 32768 - 6 * 256)
        until(() => band.activeFocus)
        for (const key of "1k")
            keyClick(key)
        keyClick(Qt.Key_Return)
        tryCompare(frequency, "networkValue", 36707)

        // Two fingers pinch, also on handles.
        start = width.networkValue
        const fingers = touchEvent(graph), left = handle(2), right = handle(4), places = [left.x, right.x]
        fingers.press(1, left, 20, 20).commit()
        fingers.stationary(1).press(2, right, 20, 20).commit()
        for (let step = 1; step < 8; ++step) {
            fingers.move(1, graph, places[0] + 20 - 8 * step, left.y + 20)
                   .move(2, graph, places[1] + 20 + 8 * step, right.y + 20).commit()
            settle()
        }
        fingers.release(1, graph, left.x, left.y).release(2, graph, right.x, right.y).commit()
        until(() => width.networkValue !== start)
        compare([left.x, right.x], places)

        // A wet finger that counts as two is one all the same.
        start = [width.networkValue, left.y]
        fingers.press(1, left, 20, 20).press(2, left, 28, 20).commit()
        for (let step = 1; step < 8; ++step) {
            fingers.move(1, graph, places[0] + 20, start[1] + 20 + 8 * step)
                   .move(2, graph, places[0] + 28 + step, start[1] + 20 + 8 * step).commit()
            settle()
        }
        fingers.release(1, graph, left.x, left.y).release(2, graph, left.x, left.y).commit()
        until(() => left.y > start[1])
        compare(width.networkValue, start[0])

        start = band.y
        gain.networkValue = 32768
        until(() => band.y < start)
    }
    function test_5_keysOfAChannel() {
        const channels = [0, 1].map(systemManager.inputChannelBackend), wasMuted = channels[1].muteSwitchDriver.value
        click("In")
        verify(channels[0].bandDriverInterface.bypassDriver.value)
        keyClick(Qt.Key_B)
        verify(!channels[0].bandDriverInterface.bypassDriver.value)
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_M)
        compare(channels[1].muteSwitchDriver.value, !wasMuted)

        mouseClick(find("Channels", item => item.channels !== undefined), 4, 10)
        keyClick(Qt.Key_Right)
        keyClick(Qt.Key_M)
        compare(channels[1].muteSwitchDriver.value, wasMuted)
        keyClick(Qt.Key_Left, Qt.ControlModifier)
        sees("Return from")
        keyClick(Qt.Key_Right, Qt.ControlModifier)
        sees("Bypass band")
    }
    function test_5_tabGoesOnInAViewThatHasOpened() {
        click("Wide")
        wanted("Compressor", item => item.clicked !== undefined).forceActiveFocus()
        keyClick(Qt.Key_Return)
        sees("Threshold")
        keyClick(Qt.Key_Tab)
        verify(window.activeFocusItem.mapToItem(root.page, 0, 0).y > 50, window.activeFocusItem)
        click("PEQ")
        click("Wide")
    }
    function test_5_scrollingChangesNothing() {
        const levels = () => systemManager.inputChannelBackendsNoRHS.map(channel => channel.faderDriver.networkValue)
        click("Wide")
        const before = levels(), strips = wanted("Inputs", item => item.stripWidth !== undefined)
        mouseClick(wanted("Level of 2: Input 2"))
        // Away, and back with the fader passing under the pointer.
        for (const [x, angle] of [[600, -120], [150, 120], [150, -120]]) {
            for (let turn = 0; turn < 15; ++turn)
                mouseWheel(strips, x, strips.height / 2, 0, angle)
        }
        verify(strips.contentX > 1000)
        keyClick(Qt.Key_End)
        compare(levels(), before)
    }
    function test_5_tabScrollsTheStrips() {
        const strips = wanted("Inputs", item => item.stripWidth !== undefined)
        strips.contentX = 0
        mouseClick(wanted("Level of 2: Input 2"))
        for (let key = 0; key < 200 && window.activeFocusItem.label !== "Level of 16: Input 16"; ++key) {
            keyClick(Qt.Key_Tab)
            settle()
        }
        compare(window.activeFocusItem.label, "Level of 16: Input 16")
        verify(window.activeFocusItem.mapToItem(strips, 0, 0).x < strips.width - 40)
        strips.contentX = 0
    }

    function test_5_tabGoesIntoTheStripOfTheChosenChannel() {
        const bar = find("Channels", item => item.channels !== undefined)
        const strips = wanted("Inputs", item => item.stripWidth !== undefined)
        const fromView = () => wanted("View", item => item.choose !== undefined).forceActiveFocus(Qt.TabFocusReason)
        const afterClick = () => click("Wide")
        const outOfView = () => strips.contentX = 20 * strips.stripWidth
        for (const place of [40, 2]) {
            bar.choose(place)
            for (const start of [fromView, afterClick, outOfView]) {
                start()
                keyClick(Qt.Key_Tab)
                compare(window.activeFocusItem.channel, bar.channels[place])
            }
            keyClick(Qt.Key_Backtab, Qt.ShiftModifier)
            compare(window.activeFocusItem.label, "View")
        }
        bar.choose(0)
    }
    function test_5_theKeysShowTheirChannelBesideARestingMouse() {
        const strips = wanted("Inputs", item => item.stripWidth !== undefined)
        find("Channels", item => item.channels !== undefined).forceActiveFocus()
        mouseMove(strips, strips.width / 2, strips.height / 2)
        for (const [key, isScrolled] of [[Qt.Key_Right, true], [Qt.Key_Left, false]]) {
            for (let step = 0; step < 70; ++step)
                keyClick(key)
            compare(strips.contentX > 0, isScrolled)
        }
    }

    function test_5_theStripUnderTheHandStaysThere_data() {
        return [{ tag: "wide", view: "Wide", from: 30 }, { tag: "wide, at the start", view: "Wide", from: 0 },
                { tag: "wide, at the end", view: "Wide", from: 64 }, { tag: "narrow", view: "Narrow", from: 0 }]
    }
    function test_5_theStripUnderTheHandStaysThere(row) {
        const setPairs = isPair => {
            const pairs = Array.from({ length: 32 }, (none, pair) => isPair(pair))
            systemManager.setInputsStereoConfig(pairs)
            until(() => systemManager.inputChannelBackendsNoRHS.length === 64 - pairs.filter(isPair => isPair).length
                        && !systemManager.isBusy)
            settle()
        }
        click(row.view)
        const strips = wanted("Inputs", item => item.stripWidth !== undefined)
        strips.scrollTo(row.from * strips.stripWidth)
        const hand = strips.mapToItem(everything(), 2.3 * strips.stripWidth, strips.height - 60)
        mouseMove(everything(), hand.x, hand.y)
        settle()
        const number = Math.floor((strips.contentX + 2.3 * strips.stripWidth) / strips.stripWidth) + 1
        const fader = wanted("Level of %1: Input %1".arg(number)), x = () => fader.mapToItem(strips, 0, 0).x, before = x()
        // Others make pairs, and end them, while the fader is being moved.
        mousePress(fader, 10, fader.height / 2)
        for (const isPair of [pair => pair === 0, pair => pair < 9 || pair > 30, () => false]) {
            setPairs(isPair)
            fuzzyCompare(x(), before, 1)
        }
        const level = fader.raw
        mouseMove(fader, 10, fader.height / 2 - 20)
        verify(fader.raw > level)
        mouseRelease(fader, 10, fader.height / 2 - 20)
        fuzzyCompare(x(), before, 1)
        // What kept it there goes with the hand.
        setPairs(pair => pair === 0 || pair > 30)
        mouseMove(everything(), 5, 5)
        until(() => strips.contentX >= 0 && strips.contentX <= Math.max(0, strips.contentWidth - strips.width))
        setPairs(() => false)
        verify(row.from !== 30 || x() === before, "Nor does it jump to the chosen one")
    }
    function test_5_whoComesBackFindsTheStripsInTheirPlaces() {
        click("Wide")
        const strips = wanted("Inputs", item => item.stripWidth !== undefined)
        strips.contentX = 0
        mouseClick(wanted("Level of 2: Input 2"))
        mouseWheel(strips, 600, strips.height / 2, 0, -3 * strips.stripWidth)
        const before = strips.contentX
        for (const area of ["Presets", "Inputs"]) {
            mouseClick(find(area, item => item.key !== undefined))
            settle()
        }
        compare(strips.contentX, before)
        strips.contentX = 0
    }

    /// As in the evening.
    function setUp() {
        const names = ["Lectern", "Radio 1", "Radio 2", "Altar", "Choir L", "Choir R", "Organ", "Piano",
                       "Tape", "", "Stage 1", "Stage 2", "Stage 3", "Stage 4", "Ambience", "Talkback"]
        const colours = [0, 1, 1, 0, 2, 2, 3, 3, 4, 4, 5, 5, 5, 5, 6, 7]
        const levels = [0, -3, -3, -6, -2, -2, -8, -10, 0, 0, -5, -5, -7, -7, -20, -60]
        systemManager.setInputsStereoConfig(Array.from({ length: 32 }, (none, pair) => pair % 8 === 4))
        until(() => systemManager.inputChannelBackendsNoRHS.length === 60)
        for (let input = 0; input < 64; ++input) {
            const channel = systemManager.inputChannelBackend(input), bands = channel.bandDriverInterface.bands
            channel.name = names[input % 16]
            channel.colourIndex = colours[input % 16]
            channel.faderDriver.networkValue = 32768 + 256 * levels[input % 16]
            channel.muteSwitchDriver.value = input % 16 > 13
            if (input < 12)
                channel.gridItemChosen(0, 0, input)
            bands[0].peqTypeValue = 5
            bands[0].frequencyDriver.networkValue += 1000 * (input % 3)
            bands[2].gainDriver.networkValue = 32768 - 512 * (input % 5 + 1)
            bands[5].gainDriver.networkValue = 32768 + 512 * (input % 4)
            bands[7].gainDriver.networkValue = 32768 + 512 * (input % 4 - 1)
        }

        // The unit would tell its silence again and again.
        const publishing = neighbour.driver("Metering Sources", 0x1000)
        publishing.networkValue = 1
        wait(200)
        publishing.networkValue = 0
        wait(200)
        const sounds = [-12, -20, -19, -40, -9, -10, -28, -30, -5, -6, -44, -24, -22, -15]
        for (let input = 0; input < 64; ++input) {
            const channel = systemManager.inputChannelBackend(input)
            for (const meter of ["meterPostDigitalAttenDriver", "meterPostPEQDriver", "meterPostFaderDriver"])
                neighbour.play(channel[meter], sounds[input % 14])
        }
    }
    function test_6_pictures() {
        click("Wide")
        setUp()
        draw("inputs-wide")
        click("Narrow")
        draw("inputs-narrow")
        click("Channel")
        click("Band 3")
        draw("inputs-channel")
        click("Source")
        draw("inputs-source")
    }
}
