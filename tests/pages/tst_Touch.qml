import QtQuick 2.15
import VarrowComponents 1.0

/// Sets up a site with one finger, and looks whether that changes what it only passes over.
PageTest {
    function send(places) {
        const touch = touchEvent(everything())
        places.forEach((place, step) => {
            touch[step === 0 ? "press" : "move"](1, everything(), place.x, place.y).commit()
            settle()
        })
        const last = places[places.length - 1]
        touch.release(1, everything(), last.x, last.y).commit()
    }
    function placeIn(item, x, y) {
        return item.mapToItem(everything(), x === undefined ? item.width / 2 : x, y === undefined ? item.height / 2 : y)
    }
    function tapAt(place) {
        send([place, Qt.point(place.x + 3, place.y - 4)])
        settle()
    }
    /// Quickly, however long the computer takes for it.
    function tapTwice(place) {
        const interval = Qt.styleHints.mouseDoubleClickInterval
        desktop.setDoubleClickInterval(patience)
        tapAt(place)
        tapAt(place)
        desktop.setDoubleClickInterval(interval)
    }
    function tap(name, isWanted) {
        tapAt(placeIn(wanted(name, isWanted || (item => item.clicked !== undefined))))
    }
    function swipe(item, across, down) {
        swipeFrom(placeIn(item), across, down)
    }
    function swipeFrom(start, across, down) {
        send([0, 1, 2, 3, 4].map(step => Qt.point(start.x + across * step / 4, start.y + down * step / 4)))
        settle()
    }
    function descendants(item) {
        return item.visible ? [item].concat(...Array.from(item.children).map(descendants)) : []
    }
    function isInView(item) {
        const place = item.mapToItem(everything(), 0, 0, item.width, item.height)
        return place.left > 80 && place.right < window.width && place.top > 80 && place.bottom < window.height - 40
    }

    unit: "Zem-16"

    function test_1_aSite() {
        resize(1024, 700)
        tap("Inputs")
        tap("1: Input 1")
        tap("1: Input 1")
        tap("Name", item => item.selectAll !== undefined)
        find("Name", item => item.selectAll !== undefined).selectAll()
        keys("Lectern")
        tap("Colour 3")
        tapAt(Qt.point(500, 600))
        const lectern = systemManager.inputChannelBackend(0)
        compare([lectern.name, lectern.colourIndex], ["Lectern", 2])

        tap("Wide")
        tap("Unassigned", item => item.clicked !== undefined && item.mapToItem(null, 0, 0).x < 200)
        tap("5")
        until(() => find("Local Input 5") !== null)

        // A level by the finger, from where it is
        const fader = wanted("Level of 1: Lectern"), before = fader.raw
        swipe(fader, 0, -60)
        verify(fader.raw > before)
        const levels = () => systemManager.inputChannelBackendsNoRHS.map(channel => channel.faderDriver.networkValue)
        const mixed = levels(), strips = wanted("Inputs", item => item.stripWidth !== undefined)
        swipe(wanted("Level of 6: Input 6"), -300, 20)
        // They follow the finger. Whether they run on depends on its speed.
        until(() => !strips.moving)
        verify(strips.contentX > 100)
        compare(levels(), mixed)

        // A band of the equaliser
        strips.contentX = 0
        tap("1: Lectern")
        tap("PEQ")
        const band = find("Band 3 handle", item => item.hand !== undefined), gain = lectern.bandDriverInterface.bands[2].gainDriver
        const flat = gain.networkValue
        swipe(band, 30, -50)
        verify(gain.networkValue > flat)

        tap("Routing")
        tap("Assign")
        const matrix = wanted("Line").parent.parent
        const cell = (row, column) => placeIn(matrix, matrix.leftWidth + (column + 0.5) * matrix.cellWidth,
                                              matrix.topHeight + (row + 0.5) * matrix.cellHeight)
        tapAt(cell(0, 1))
        until(() => lectern.activeCrosspoints.length === 1)
        tap("Line")
        swipeFrom(cell(1, 1), 0, 2 * matrix.cellHeight)
        until(() => systemManager.inputChannelBackend(3).activeCrosspoints.length === 1)
        compare(levels(), mixed)
        tap("Show fader/mute")
        const level = cell(2, 1), third = systemManager.inputChannelBackend(2)
        tapAt(Qt.point(level.x + matrix.cellWidth / 3, level.y))
        until(() => third.activeCrosspoints.length === 1 && third.activeCrosspoints[0].muteSwitchDriver.value)
        tap("Show fader/mute")

        tap("Presets")
        compare(matrix.tool, "")
        tap("3: ")
        tap("Store Preset")
        until(() => systemManager.sceneManager.sceneBackends.get(2).hasData)
        tap("Recall")
        sees("Last Preset: 3: Preset 3")
    }

    /// Where the window is too small for its pages, all of it scrolls.
    function test_1_aSmallScreen() {
        window.minimumHeight = 0
        resize(1024, 600)
        const view = descendants(everything()).find(item => item.contentHeight === window.leastSize.height)
        for (const name of ["Presets", "Zones", "Routing", "Configure", "Users", "Admin", "Zones"]) {
            tap(name)
            compare(view.contentY, 0, name)
            // Nor does it leave a pointer behind.
            until(() => !descendants(everything()).some(item => item.hovered), name)
        }
        // A swipe scrolls, and a level goes along only when it has been tapped.
        const fader = wanted("Level of 2: Zone 2"), other = wanted("Level of 3: Zone 3"), before = fader.raw
        tapAt(placeIn(fader))
        swipe(fader, 0, -60)
        verify(fader.raw > before)
        compare(view.contentY, 0)
        swipe(other, 0, -60)
        compare(other.raw, before)
        // A tap would only stop it.
        until(() => !view.moving)
        resize(1024, 700)
    }
    function test_1_twoFingersOnTwoFaders() {
        go("inputs", "channels")
        tap("Wide")
        const levels = () => [2, 5].map(input => systemManager.inputChannelBackend(input).faderDriver.networkValue)
        const before = levels(), touch = touchEvent(everything())
        const places = ["Level of 3: Input 3", "Level of 6: Input 6"].map(name => placeIn(wanted(name)))
        for (let step = 0; step < 9; ++step) {
            const act = step === 0 ? "press" : "move"
            places.forEach((place, finger) => touch[act](finger, everything(), place.x, place.y - 8 * step))
            touch.commit()
            settle()
        }
        places.forEach((place, finger) => touch.release(finger, everything(), place.x, place.y - 64))
        touch.commit()
        verify(levels().every((level, place) => level > before[place]))
    }
    function test_1_twoFingersThatScrollPressNothing_data() {
        return [{ tag: "on two buttons", apart: 0 }, { tag: "one beside its button", apart: 56 }]
    }
    function test_1_twoFingersThatScrollPressNothing(data) {
        go("inputs", "channels")
        tap("Wide")
        const mutes = () => [4, 5].map(input => systemManager.inputChannelBackend(input).muteSwitchDriver.value)
        const touch = touchEvent(everything()), strip = wanted("Mute 5: Input 5")
        const places = ["Mute 5: Input 5", "Mute 6: Input 6"].map(name => placeIn(wanted(name)))
        if (data.apart)
            places[1] = Qt.point(places[0].x + data.apart, places[0].y)
        touch.press(0, everything(), places[0].x, places[0].y).commit()
        touch.stationary(0).press(1, everything(), places[1].x, places[1].y).commit()
        for (let step = 1; step < 9; ++step) {
            places.forEach((place, finger) => touch.move(finger, everything(), place.x - 8 * step, place.y))
            touch.commit()
            settle()
        }
        verify(placeIn(strip).x < places[0].x)
        places.forEach((place, finger) => touch.release(finger, everything(), place.x - 64, place.y))
        touch.commit()
        compare(mutes(), [false, false])
    }
    function test_1_anotherFingerChoosesAnotherChannel() {
        go("inputs", "channels", { channel: 0, block: "peq" })
        const gains = () => [0, 8].map(input => systemManager.inputChannelBackend(input).bandDriverInterface.bands[4].gainDriver.networkValue)
        const before = gains(), touch = touchEvent(everything()), bar = wanted("Channels", item => item.chosen !== undefined)
        const band = placeIn(wanted("Band 5 handle", item => item.hand !== undefined)), other = placeIn(bar, bar.width / 2, 5)
        const hold = step => touch[step === 0 ? "press" : "move"](1, everything(), band.x, band.y - 10 * step)
        for (let step = 0; step < 5; ++step) {
            hold(step).commit()
            settle()
        }
        const raised = gains()
        verify(raised[0] > before[0])
        touch.stationary(1).press(2, everything(), other.x, other.y).commit()
        touch.stationary(1).release(2, everything(), other.x, other.y).commit()
        until(() => root.page.number === 8)
        hold(6).commit()
        settle()
        touch.release(1, everything(), band.x, band.y - 60).commit()
        compare(gains(), raised)
    }

    function test_1_twice_data() {
        return [
            { tag: "finger", twice: tapTwice },
            { tag: "mouse", twice: place => { desktop.doubleClick(place); settle() } }
        ]
    }
    /// The second is for what took the first. Where a double click means nothing, both count.
    function test_1_twice(row) {
        go("inputs", "channels", { channel: 0, block: "source" })
        const source = () => systemManager.inputChannelBackend(0).sourceString, before = source()
        row.twice(placeIn(wanted(before)))
        compare([source(), wanted("Close").visible], [before, true])
        tap("Close")

        go("presets")
        row.twice(placeIn(wanted("5: ")))
        sees("Recall Scope for 5: ")
        tap("Cancel")

        row.twice(placeIn(wanted("More", item => item.clicked !== undefined)))
        sees("About Zem")
        keyClick(Qt.Key_Escape)

        const answers = []
        Shell.ask({ text: "First?", accept: "Yes", accepted: () => answers.push("first") })
        Shell.ask({ text: "Second?", accept: "Yes", accepted: () => answers.push("second") })
        row.twice(placeIn(wanted("Yes")))
        compare(answers, ["first"])
        sees("Second?")
        tap("Yes")

        go("zones")
        const key = wanted("Mute 1: Zone 1"), mute = key.driver
        let changes = 0
        const count = () => ++changes
        mute.valueChanged.connect(count)
        row.twice(placeIn(key))
        // The first also closes what was open.
        wanted("Level of 1: Zone 1").openEntry("")
        until(() => find("Level of 1: Zone 1", item => item.selectAll !== undefined) !== null)
        row.twice(placeIn(key))
        mute.valueChanged.disconnect(count)
        compare([mute.value, changes], [false, 4])
    }
    /// Here the scope has no more to show, so that nothing scrolls.
    function test_1_aSwipeOverTheRecallScopeTicksNothing() {
        go("presets")
        tap("Recall Scope")
        const view = wanted("Boxes of Input Processing")
        const cell = (x, y) => placeIn(view, view.headingLength + (x + 0.5) * view.cellSize,
                                       view.headingLength + (y + 0.5) * view.cellSize)
        const ticks = () => [[1, 0], [3, 1]].map(([x, y]) => view.grid.statusAt(x, y))
        swipeFrom(cell(1, 0), 2 * view.cellSize, view.cellSize)
        compare(ticks(), [0, 0])
        tapAt(cell(3, 1))
        compare(ticks(), [0, 1])
        tap("Cancel")
    }
    function test_2_passing_data() {
        return [
            { tag: "inputs", area: "inputs", tab: "channels" },
            { tag: "blocks", area: "inputs", tab: "channels", subject: { channel: 0, block: "comp" } },
            { tag: "sends", area: "inputs", tab: "channels", subject: { channel: 0, block: "zones" } },
            { tag: "zones", area: "zones" },
            { tag: "groups", area: "groups" },
            { tag: "levels of a matrix", area: "routing", tab: "assign", then: "Show fader/mute", isCrowded: true },
            { tag: "generators", area: "tools", tab: "generators" },
            { tag: "metering", area: "configure", tab: "metering" }
        ]
    }
    function test_2_passing(row) {
        go(row.area, row.tab, row.subject)
        if (row.then)
            tap(row.then)
        const controls = descendants(root.page).filter(item => item.setRaw !== undefined && item.enabled && isInView(item))
        verify(controls.length > 0)
        const drivers = controls.map(control => control.driver), values = () => drivers.map(driver => driver.networkValue)
        const before = values()
        // What scrolls may take a control away.
        const places = controls.slice(0, 3).map(control => ({ at: placeIn(control), isHorizontal: control.horizontal }))
        for (const place of places) {
            root.forceActiveFocus()
            swipeFrom(place.at, place.isHorizontal ? 0 : 60, place.isHorizontal ? 60 : 0)
            if (row.isCrowded)
                swipeFrom(place.at, 0, -60)
            else
                tapAt(place.at)
            compare(values(), before)
        }
    }
}
