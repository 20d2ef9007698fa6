import QtQuick 2.15
import QtQuick.Window 2.15
import QtTest 1.15

/// The base of every test of pages. It starts the program's window, connects, opens a page, and then uses it like a
/// person: finds things by what they are called, clicks and types. And takes pictures.
///
///     PageTest {
///         area: "configure"
///         tab: "users"
///
///         function test_renaming() { click("Rename..."); type("Name", "Ann"); click("Rename"); sees("Ann") }
///     }
///
/// Main.cpp has what else there is: another program on the unit (`neighbour`), a unit in another process (`rack`), files
/// and the help (`desktop`), a screen reader (`reader`).
///
/// An error trace or a warning of QML fails the test in which it comes. The tests of a file are steps on one unit, in the
/// order of their names. Each begins where those before it lead: one that is run alone takes them first, and none begins
/// where another has failed.
TestCase {
    id: pageTest

    /// An offline "Zem-64", "Zem-32" or "Zem-16"; "rack" for a Zem-16 in another process; or "none".
    property string unit: "Zem-64"
    property string area: ""
    property string tab: ""

    property Window window
    /// Root.qml
    readonly property Item root: window ? window.root : null
    property var expectedErrors: []
    /// How long things may take on a machine that has much else to do, in ms.
    property int patience: 60000
    property string lastStep: ""

    name: "Pages"
    when: windowShown

    Component {
        // Pictures don't have the window's own colour.
        id: ground
        Rectangle { anchors.fill: parent; z: -9; color: window.color }
    }

    /// Before there is a window.
    signal starting()

    function initTestCase() {
        starting()
        const main = Qt.createComponent("qrc:/main.qml")
        compare(main.errorString(), "")
        window = main.createObject(null)
        ground.createObject(everything())
        resize(1280, 800)
        until(() => root !== null && root.page !== null)
        activate()
        if (unit !== "none")
            connect(unit)
        if (area !== "")
            go(area, tab)
        checkFaults()
    }
    function init() {
        if (qtest_results.failCount > 0)
            skip("An earlier step has failed")
        const next = qtest_results.functionName, missing = []
        for (const name in pageTest) {
            if (name.startsWith("test_") && !name.endsWith("_data") && name > lastStep && name < next)
                missing.push(name)
        }
        lastStep = next
        for (const step of missing.sort()) {
            const rows = pageTest[step + "_data"]
            for (const row of rows ? rows() : [null]) {
                pageTest[step](row)
                cleanup()
            }
        }
    }
    function cleanup() {
        checkFaults()
    }
    function cleanupTestCase() {
        neighbour.leave()
        if (systemManager.connectedToUnit)
            systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        rack.switchOff()
        window.destroy()
        wait(0)
        checkFaults()
    }

    /// An error trace that has this text in it must come before the test ends.
    function expectError(text) {
        expectedErrors.push(text)
    }
    function checkFaults() {
        const come = faults.take(), expected = expectedErrors
        expectedErrors = []
        compare(come.filter(fault => !expected.some(text => fault.includes(text))).join("\n"), "", "Error traces and warnings")
        compare(expected.filter(text => !come.some(fault => fault.includes(text))).join("\n"), "", "Missing error traces")
    }

    function until(isTrue, what) {
        tryVerify(isTrue, patience, [what].concat(callers()).join(" "))
    }
    /// As Qt's, but with our patience.
    function tryCompare(object, name, value) {
        const end = Date.now() + patience
        while (!qtest_compareInternal(object[name], value) && Date.now() < end)
            wait(20)
        compare(object[name], value, [name].concat(callers()).join(" "))
    }
    function callers() {
        return new Error().stack.match(/tst_\w+\.qml:\d+/g)
    }
    function connect(unit) {
        if (unit === "rack") {
            verify(rack.switchOn("16"))
            systemManager.connectToUnit("127.0.0.1", "Admin", "")
        } else {
            systemManager[{ "Zem-64": "runOfflineVarrow", "Zem-32": "runOfflineTindle", "Zem-16": "runOfflineMobbet" }[unit]]()
        }
        tryVerify(() => systemManager.connectedToUnit && !systemManager.isBusy && !root.refusesClicks, patience, "connected")
    }
    function go(area, tab, subject) {
        root.go(area, tab, subject)
        verify(root.page, "The page loads")
        settle()
    }
    function resize(width, height) {
        window.width = width
        window.height = height
        until(() => window.contentItem.width === width && window.contentItem.height === height)
        settle()
    }
    /// Until all that belongs on the page is there and drawn.
    function settle() {
        const isMaking = item => item.isMaking !== undefined ? item.isMaking
                                 : Array.from(item.children).some(child => child.visible && isMaking(child))
        until(() => !root || !root.page || !isMaking(root.page))
        let isDrawn = false
        const drawn = () => isDrawn = true
        window.frameSwapped.connect(drawn)
        window.update()
        until(() => isDrawn)
        window.frameSwapped.disconnect(drawn)
    }
    /// Another window may have had the keyboard.
    function activate() {
        window.requestActivate()
        until(() => window.active)
    }
    /// The window's content and its pop-ups.
    function everything() {
        return window.contentItem.parent
    }
    /// The visible item, foremost first, that is called so by what it says or what a screen reader says of it.
    function find(name, isWanted) {
        function search(item) {
            if (!item.visible)
                return null
            if ((item.text === name || item.Accessible && item.Accessible.name === name) && (!isWanted || isWanted(item)))
                return item
            for (const child of Array.from(item.children).reverse()) {
                const found = search(child)
                if (found)
                    return found
            }
            return null
        }
        return search(everything())
    }
    /// As soon as it is there, stands where it belongs and can be clicked.
    function wanted(name, isWanted) {
        const refusesClicks = item => item !== null && (refusesClicks(item.parent)
            || Array.from(item.children).some(child => child.visible && child.cover !== undefined))
        until(() => find(name, isWanted) !== null && !refusesClicks(find(name, isWanted)), name)
        const item = find(name, isWanted)
        for (let place = item; place; place = place.parent)
            waitForItemPolished(place)
        // Its list may have been filled anew meanwhile.
        return find(name, isWanted) || wanted(name, isWanted)
    }
    function sees(name) {
        until(() => find(name) !== null, name)
    }
    function click(name) {
        mouseClick(wanted(name, item => item.clicked !== undefined))
        settle()
    }
    function type(name, text) {
        const field = wanted(name, item => item.selectAll !== undefined)
        mouseClick(field)
        field.selectAll()
        keyClick(Qt.Key_Delete)
        keys(text)
    }
    /// Of an input or a zone, "inputs" or "zones", which is counted from 0.
    function openBlock(area, channel, block) {
        go(area, area === "inputs" ? "channels" : "zones", { channel: channel, block: block })
    }
    /// The field of a value, such as a gain.
    function value(name) {
        return wanted(name, item => item.raw !== undefined)
    }
    function enter(name, text) {
        value(name).forceActiveFocus()
        keys(text)
        keyClick(Qt.Key_Return)
    }
    function reads(name, text) {
        until(() => value(name).texts.join(" ").trim() === text, name + ": " + text)
    }
    /// With the keyboard, from a drop-down list.
    function choose(list, text) {
        const box = wanted(list, item => item.popup !== undefined)
        box.forceActiveFocus()
        const place = box.find(text)
        verify(place >= 0, text)
        if (box.currentIndex !== place) {
            keyClick(Qt.Key_Down)
            for (let left = box.count; left > 0 && box.highlightedIndex !== place; --left)
                keyClick(box.highlightedIndex < place ? Qt.Key_Down : Qt.Key_Up)
            keyClick(Qt.Key_Return)
        }
        compare(box.currentText, text)
    }
    function keys(text) {
        for (const character of text)
            keyClick(character)
    }

    function chooseFile(name) {
        until(desktop.asksForFile)
        desktop.chooseFile(name)
        wait(0)
        activate()
    }

    /// While there is much to lay out and to draw, time passes faster than asked for.
    function rest() {
        for (let round = 0, late = 100; round < 20 && late > 20; ++round) {
            const start = Date.now()
            wait(50)
            late = Date.now() - start - 50
        }
    }
    /// Pictures land in the folder "pictures" of the build.
    function picture(name) {
        let isSaved
        everything().grabToImage(result => isSaved = result.saveToFile(name + ".png"))
        until(() => isSaved !== undefined)
        verify(isSaved)
    }
    /// In the smallest window and on a large screen.
    function draw(name) {
        const before = Qt.size(window.width, window.height)
        for (const size of [Qt.size(1024, 700), Qt.size(1920, 1080)]) {
            resize(size.width, size.height)
            rest()
            picture(name + "-" + size.width)
        }
        resize(before.width, before.height)
    }
}
