import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0
import ZuDrivers 1.0
import "qrc:/qml/ZuQml/Units.js" as Units

/// Visits every page of the rail, and in it every choice of a "View" and every tab: a page joins this test by existing.
/// It leaves a picture of each.
PageTest {
    function descendants(item) {
        const all = []
        function add(item) {
            if (!item.visible)
                return
            all.push(item)
            Array.from(item.children).forEach(add)
        }
        add(item)
        return all
    }
    function isControl(item) {
        return !item.Accessible.ignored && item.width > 0 && item.height > 0
               && (item.activeFocusOnTab || item instanceof T.AbstractButton)
    }
    function nameOf(control) {
        return control.Accessible.name || control instanceof T.AbstractButton && control.text || ""
    }
    /// What a screen reader does not learn of a control.
    function silenceOf(control) {
        const heard = reader.hear(control)
        const isValue = control.position !== undefined && control.driver !== undefined
        return heard.role === Accessible.NoRole || heard.role === Accessible.Client ? "role"
             : heard.name === "" ? "name"
             : isValue && !(heard.description !== "" && heard.least <= heard.value && heard.value <= heard.most) ? "value"
             : control.asButtons && heard.description !== (control.labels[control.current] || "")
               || control instanceof T.ComboBox && heard.description !== control.displayText ? "choice"
             : control instanceof ListView && control.currentItem && heard.description === "" ? "current row"
             : control.on !== undefined && heard.isChecked !== control.on
               || control instanceof T.Control && heard.isDisabled === control.enabled ? "state" : ""
    }
    /// On dark ground, and not that of something that can't be used.
    function isFaint(item) {
        let strength = item.text && item.lineCount !== undefined && item.enabled ? item.color.a : 1
        for (let place = item; place && strength < 1; place = place.parent)
            strength *= place.opacity
        return strength > 0 && strength < 0.65
    }
    /// The first text that a value shows somewhere between its ends, but takes for another when it is typed.
    function refusedText(control) {
        const range = control.rawMax - control.rawMin, isSpecial = control.zeroIsOff || control.zeroIsInfinite
        const raws = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map(part => Math.round(control.rawMin + part / 10 * range))
        const shown = raw => Units.texts(interpreter, control.format, raw, control.exponent).join(" ").trim()
        return raws.concat(isSpecial ? 0 : []).map(shown).find(text => {
            const typed = Units.parsed(control.format, text, control.exponent)
            return control.refusal(text) !== "" || shown(isFinite(typed) ? typed : 0) !== text
        })
    }
    function describe(control) {
        const place = control.mapToItem(null, 0, 0)
        return `${String(control).replace(/(_QML|\().*/, "")} "${nameOf(control)}" at ${Math.round(place.x)}, ${Math.round(place.y)}`
    }
    function isWithin(item, frame) {
        const place = item.mapToItem(frame, 0, 0, item.width, item.height)
        return { across: place.left >= -1 && place.right <= frame.width + 1,
                 down: place.top >= -1 && place.bottom <= frame.height + 1 }
    }
    /// Inside the page, or the window, in each direction in which nothing scrolls.
    function hasRoom(control) {
        let across = false, down = false, frame = control.parent
        for (; frame.parent && frame !== root.page; frame = frame.parent) {
            across = across || frame instanceof Flickable && frame.contentWidth > frame.width
            down = down || frame instanceof Flickable && frame.contentHeight > frame.height
        }
        const within = isWithin(control, frame)
        return (across || within.across) && (down || within.down)
    }
    /// A cell or row that is no stop of its own is reached through the list or group around it.
    function stopOf(control) {
        // Arrow keys go on from the one of a row to which Tab comes.
        const row = control ? Array.from(control.parent.children) : []
        let stop = control instanceof T.TabButton ? row.find(item => item.checked)
                 : control && control.pair ? row.find(item => item.activeFocusOnTab) : control
        while (stop && !stop.activeFocusOnTab)
            stop = stop.parent
        return stop
    }
    /// What Tab reaches in one round, and what of that it leaves out of view or unsaid.
    function tabRound() {
        const stops = new Set(), reached = new Set(), hidden = [], silent = []
        for (let key = 0; key < 5000; ++key) {
            reader.takeFocused()
            keyClick(Qt.Key_Tab)
            const item = window.activeFocusItem
            if (stops.has(item))
                break
            stops.add(item)
            // A list hands the keyboard on to its row.
            for (let scope = item; scope; scope = scope.parent)
                reached.add(scope)
            const within = isWithin(item, everything())
            if (!within.across && item.width < window.width || !within.down && item.height < window.height)
                hidden.push(describe(item))
            if (!reached.has(reader.takeFocused()))
                silent.push(describe(item))
        }
        return { reached: reached, hidden: hidden, silent: silent }
    }

    function inspect(name, complaints) {
        const complain = (what, controls) => controls.slice(0, 3).forEach(
            control => complaints.push(`${name}: ${what}: ${typeof control === "string" ? control : describe(control)}`))
        settle()
        until(() => !reader.isMakingRows(root))
        picture("every-" + name.replace(/\W+/g, "-"))
        const items = descendants(everything()), controls = items.filter(isControl)
        complain("reads markup in its text", items.filter(item => item.textFormat === Text.AutoText))
        for (const part of ["role", "name", "value", "choice", "current row", "state"])
            complain("a reader hears no " + part, controls.filter(control => silenceOf(control) === part))
        complain("does not take what it shows", controls.filter(control => control.refusal && control.visible)
                 .map(control => [control, refusedText(control)]).filter(([, text]) => text !== undefined)
                 .map(([control, text]) => describe(control) + ": " + text))
        complain("too faint to read", items.filter(isFaint))
        complain("outside the page", controls.filter(control => !hasRoom(control)))
        // The keyboard's way does not depend on the size, and the smallest has the most to scroll.
        if (window.width > window.leastSize.width)
            return
        const stops = controls.filter(control => control.enabled).map(control => [describe(control), stopOf(control)])
        const round = tabRound()
        complain("not reached by Tab", stops.filter(([, stop]) => !round.reached.has(stop)).map(([text]) => text))
        complain("out of view when it has the keyboard", round.hidden)
        complain("a reader does not hear that it has the keyboard", round.silent)
    }
    function markedTabs(bar) {
        return descendants(bar).filter(item => item instanceof T.TabButton && item.checked).map(button => button.tab.id)
    }
    /// The page as it is, or else once for each choice of the first switch that has not been gone through yet.
    function visit(name, passed, complaints) {
        settle()
        const isView = item => item.asButtons !== undefined && item.label === "View"
        const chooser = descendants(root.page).find(item => (item instanceof Tabs || isView(item)) && !passed.includes(item))
        if (!chooser)
            return inspect(name, complaints)
        const choices = isView(chooser) ? chooser.labels : chooser.tabs.filter(tab => tab.enabled !== false).map(tab => tab.id)
        choices.forEach((choice, place) => {
            if (isView(chooser)) {
                chooser.choose(place)
            } else {
                chooser.chosen(choice)
                compare(markedTabs(chooser), [choice], name)
            }
            visit(name + " " + choice, passed.concat(chooser), complaints)
        })
    }
    function pages(isWanted) {
        return [].concat(...root.areas.map(area => area.tabs.filter(isWanted).map(
            tab => ({ tag: area.id + " " + tab.id, area: area, tab: tab }))))
    }
    function check(row, prefix) {
        const complaints = []
        reader.come()
        for (const size of [window.leastSize, Qt.size(1920, 1080)]) {
            resize(size.width, size.height)
            mouseClick(wanted(row.area.name, item => item.key !== undefined))
            if (row.area.tabs.length > 1) {
                const bar = descendants(root).find(item => item instanceof Tabs)
                mouseClick(wanted(row.tab.name, item => item.tab !== undefined && descendants(bar).includes(item)))
                compare(markedTabs(bar), [row.tab.id])
            }
            compare(descendants(root).filter(item => item.key !== undefined && item.isOpen).map(item => item.text), [row.area.name])
            verify(root.page && root.page.visible && String(root.pageLoader.source).endsWith(row.tab.page), "The page shows")
            visit(`${prefix}${row.tag} ${size.width}`, [], complaints)
        }
        verify(complaints.length === 0, "\n    " + complaints.join("\n    ") + "\n")
    }

    ZuCCFormat { id: interpreter }

    unit: "none"
    function test_1_withoutAUnit_data() { return pages(tab => tab.needsUnit === false) }
    function test_1_withoutAUnit(row) { check(row, "alone ") }

    function test_2_withAUnit_data() { return pages(() => true) }
    function test_2_withAUnit(row) {
        if (!systemManager.connectedToUnit) {
            connect("Zem-64")
            compare(root.area, root.areas[0].id)
            keyClick(Qt.Key_3, Qt.ControlModifier)
            compare(reader.hear(reader.takeFocused()).name, "Zones", "A reader says which page has come")
        }
        if (row.tab.needsUnit !== false) {
            go(row.area.id, row.tab.id)
            root.enterPage()
            settle()
            const stop = stopOf(window.activeFocusItem)
            compare(stop && nameOf(stop), row.tab.id === "presets" ? "All presets" : null, "A new page has the keyboard itself")
        }
        check(row, "")
    }

    function test_3_theKeyboardComesBackToWhereItWas() {
        root.areas.forEach((area, place) => {
            keyClick(Qt.Key_0 + (place + 1) % 10, Qt.ControlModifier)
            compare(root.area, area.id)
            const stop = stopOf(window.activeFocusItem)
            verify(stop && descendants(root.page).includes(stop), area.name)
        })
    }
    function test_3_aReaderPressesAsAHandDoes() {
        reader.come()
        const input = systemManager.inputChannelBackends.get(0), preset = systemManager.sceneManager.sceneBackends.get(0)
        go("presets", "presets")
        reader.press(wanted("Locked", item => item.clicked !== undefined))
        until(() => preset.locked)
        reader.press(wanted("Inputs", item => item.key !== undefined))
        compare(root.area, "inputs")
        openBlock("inputs", 0, "source")
        reader.press(wanted("Mute " + input.numberedName, item => item.clicked !== undefined))
        until(() => input.muteSwitchDriver.value)
    }
    function test_3_aReaderHearsThatAPickerHasOpened() {
        reader.come()
        go("groups", "groups")
        reader.takeFocused()
        click("Edit Assigned Inputs")
        compare(reader.hear(reader.takeFocused()).role, Accessible.Table)
        keyClick(Qt.Key_Escape)
    }
    function test_3_arrowsOpenTheNextTab() {
        go("unit", "unit")
        wanted("Unit", item => item instanceof T.TabButton).forceActiveFocus(Qt.TabFocusReason)
        keyClick(Qt.Key_Right)
        compare([root.tab, window.activeFocusItem.text, window.activeFocusItem.checked], ["log", "Event log", true])
    }
}
