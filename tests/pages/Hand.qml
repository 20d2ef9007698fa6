import QtQuick 2.15
import QtQuick.Window 2.15
import QtTest 1.15

/// Uses the window like a person: finds things by what they are called, clicks and types. And takes pictures.
TestCase {
    id: hand

    property Item window

    /// Another window may have had the keyboard.
    function activate() {
        window.Window.window.requestActivate()
        tryVerify(() => window.Window.active)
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
        return search(window.Window.contentItem)
    }
    /// As soon as it is there and stands where it belongs.
    function wanted(name, isWanted) {
        tryVerify(() => find(name, isWanted) !== null, 10000, name)
        const item = find(name, isWanted)
        for (let place = item; place; place = place.parent)
            waitForItemPolished(place)
        return item
    }
    function sees(name) {
        tryVerify(() => find(name) !== null, 10000, name)
    }
    function click(name) {
        mouseClick(wanted(name, item => item.clicked !== undefined))
    }
    function type(name, text) {
        const field = wanted(name, item => item.selectAll !== undefined)
        mouseClick(field)
        field.selectAll()
        keyClick(Qt.Key_Delete)
        for (const character of text)
            keyClick(character)
    }

    /// Every control can be reached by the keyboard, and the one that has it is in view.
    function tabThrough() {
        const all = window.Window.contentItem, reached = []
        activate()
        for (;;) {
            keyClick(Qt.Key_Tab)
            const item = window.Window.window.activeFocusItem
            if (reached.includes(item))
                break
            reached.push(item)
            const place = item.mapToItem(all, 0, 0)
            verify(item.visible && place.x >= 0 && place.y >= 0 && place.x + item.width <= all.width + 1
                   && place.y + item.height <= all.height + 1, item + " " + item.text + " " + place)
        }
        verify(reached.length > 4, reached.length)
    }
    function chooseFile(name) {
        tryVerify(desktop.asksForFile)
        desktop.chooseFile(name)
    }

    /// While there is much to lay out and to draw, time passes faster than asked for.
    function rest() {
        for (let round = 0, late = 100; round < 20 && late > 20; ++round) {
            const start = Date.now()
            wait(50)
            late = Date.now() - start - 50
        }
    }
    /// On a laptop and on a large screen.
    function draw(name) {
        for (const size of [Qt.size(1280, 800), Qt.size(1920, 1080)]) {
            window.width = size.width
            window.height = size.height
            let isSaved
            wait(400)
            rest()
            window.Window.contentItem.grabToImage(
                picture => isSaved = picture.saveToFile(name + "-" + size.width + ".png"), size)
            tryVerify(() => isSaved !== undefined)
            verify(isSaved)
        }
    }
}
