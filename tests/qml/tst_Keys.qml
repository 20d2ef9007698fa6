import QtQuick 2.15
import QtQuick.Controls 2.15
import QtTest 1.15
import Varrow 1.0

FocusScope {
    id: page

    /// The keys that the page has heard of.
    property string heard: ""
    property int clicks: 0

    width: 300
    height: 200
    Keys.onPressed: {
        heard += event.text || { [Qt.Key_Up]: "up", [Qt.Key_Left]: "left", [Qt.Key_Right]: "right" }[event.key] || ""
        event.accepted = event.text === "m" || event.text === "b"
    }

    Button { id: button; focus: true; onClicked: ++page.clicks }
    Button { id: lit; x: 80; Spoken.role: Accessible.CheckBox; onClicked: ++page.clicks }
    ItemDelegate { id: row; y: 50; onClicked: ++page.clicks }
    ComboBox { id: list; x: 150; model: ["Bell", "Notch"]; currentIndex: 1 }
    TextField { id: text; y: 100 }
    Popup {
        id: popup
        focus: true

        Column {
            TextField { id: name }
            CheckBox { id: box }
            TabButton { id: tab }
            Keys.onReturnPressed: page.heard += "answer"
        }
    }

    TestCase {
        name: "Keys"
        when: windowShown

        function init() {
            mouseClick(page, 290, 190)
            popup.close()
            button.forceActiveFocus()
            text.text = name.text = page.heard = ""
            page.clicks = 0
            box.checked = false
            list.currentIndex = 1
        }

        function test_aPointerThatRestsChoosesNothingInAList() {
            list.y = 0
            list.model = ["Bell", "Notch", "Shelf", "Off"]
            list.currentIndex = 0
            mouseMove(list, 20, list.height + 100)
            list.forceActiveFocus()
            keyClick(Qt.Key_Down)
            tryVerify(() => list.popup.opened)
            waitForRendering(list.popup.contentItem)
            compare(list.highlightedIndex, 0)
            mouseMove(list, 20, list.height + 101)
            tryCompare(list, "highlightedIndex", 2)
            keyClick(Qt.Key_Escape)
            list.model = ["Bell", "Notch"]
        }

        function test_theWheelBringsThePointerToAnotherRow() {
            list.y = 0
            list.model = Array.from({ length: 60 }, (_, i) => "Row " + i)
            list.currentIndex = 0
            list.forceActiveFocus()
            keyClick(Qt.Key_Down)
            tryVerify(() => list.popup.opened)
            mouseMove(list, 20, list.height + 100)
            mouseMove(list, 20, list.height + 101)
            tryCompare(list, "highlightedIndex", 2)
            mouseWheel(list, 20, list.height + 101, 0, -120)
            tryVerify(() => list.highlightedIndex > 2)
            keyClick(Qt.Key_Escape)
            list.model = ["Bell", "Notch"]
        }

        function test_aListClosesByItsOwnButton_data() {
            return [
                { tag: "short", rows: ["Bell", "Notch"], y: 0 },
                { tag: "long, opens upwards", rows: Array.from({ length: 30 }, (none, row) => row), y: 120 },
                { tag: "long, opens downwards", rows: Array.from({ length: 30 }, (none, row) => row), y: 40 }
            ]
        }
        function test_aListClosesByItsOwnButton(row) {
            list.model = row.rows
            list.currentIndex = 1
            list.y = row.y
            for (const isOpen of [true, false]) {
                mouseClick(list)
                tryCompare(list.popup, "visible", isOpen)
            }
            compare(list.currentIndex, 1)
            list.model = ["Bell", "Notch"]
            list.y = 0
        }
        function test_aHeldKey_data() {
            return [
                { tag: "switches once", on: button, key: Qt.Key_M, text: "m", heard: "m" },
                { tag: "clicks once", on: button, key: Qt.Key_Space, text: " ", clicks: 1 },
                { tag: "moves on", on: button, key: Qt.Key_Up, text: "", heard: "upupup" },
                { tag: "writes on", on: text, key: Qt.Key_M, text: "m", written: "mmm" },
                { tag: "accepts a text once", on: text, key: Qt.Key_Return, text: "\r", heard: "\r" }
            ]
        }
        function test_aHeldKey(row) {
            row.on.forceActiveFocus()
            keyPress(row.key)
            doubles.repeatKey(row.key, row.text)
            doubles.repeatKey(row.key, row.text)
            keyRelease(row.key)
            compare([page.heard, page.clicks, text.text], [row.heard || "", row.clicks || 0, row.written || ""])
        }
        function test_aTextKeepsTheArrowsAtItsEnds() {
            text.forceActiveFocus()
            keyClick(Qt.Key_A)
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Left)
            compare([page.heard, text.cursorPosition], ["", 0])
        }
        function test_aSecondQuickEnterPressesNothingThatHasCome() {
            button.forceActiveFocus()
            keyClick(Qt.Key_Return)
            keyClick(Qt.Key_Return)
            compare(page.clicks, 2)
            popup.open()
            tryVerify(() => popup.opened)
            mouseClick(name)
            keyClick(Qt.Key_Return)
            popup.close()
            button.forceActiveFocus()
            keyClick(Qt.Key_Return)
            compare([page.heard, page.clicks], ["answer", 2])
            wait(Qt.styleHints.mouseDoubleClickInterval)
            keyClick(Qt.Key_Return)
            compare(page.clicks, 3)
        }
        function test_whoLeavesAFieldGoesOnAtOnce() {
            text.forceActiveFocus()
            keyClick("l")
            keyClick(Qt.Key_Tab)
            tryVerify(() => button.activeFocus)
            keyClick("m")
            compare([text.text, page.heard], ["l", "m"])
        }
        function test_aNameMakesNoShortcut() {
            row.text = "R&B"
            keyClick("b", Qt.AltModifier)
            compare(page.clicks, 0)
        }
        function test_lettersChooseOnlyInAnOpenList() {
            list.forceActiveFocus()
            keyClick("b")
            compare([page.heard, list.currentText], ["b", "Notch"])
            keyClick(Qt.Key_Space)
            tryVerify(() => list.popup.opened)
            keyClick("b")
            keyClick(Qt.Key_Return)
            compare([page.heard, list.currentText], ["b", "Bell"])
        }
        function test_lettersInAnOpenListAreOneWord_data() {
            return [
                { tag: "a word", typed: "pag", chosen: "Paging" },
                { tag: "with a slip", typed: "paxg", chosen: "Paging" },
                { tag: "two words", typed: "audio p", chosen: "Audio Playback" },
                { tag: "a space at the end takes it", typed: "pag ", chosen: "Paging" },
                { tag: "a space after an arrow takes it", typed: [..."audio", Qt.Key_Up, " "], chosen: "Gain" },
                { tag: "a letter again, for the next", typed: "pp", chosen: "Pan" }
            ]
        }
        function test_lettersInAnOpenListAreOneWord(row) {
            list.model = ["Pan", "Gain", "Audio Level", "Audio Playback", "Paging"]
            list.currentIndex = 1
            list.forceActiveFocus()
            keyClick(Qt.Key_Space)
            tryVerify(() => list.popup.opened)
            for (const letter of row.typed)
                keyClick(letter)
            if (list.popup.visible)
                keyClick(Qt.Key_Return)
            compare(list.currentText, row.chosen)
            list.model = ["Bell", "Notch"]
        }
        function test_enterOpensAList() {
            list.forceActiveFocus()
            keyClick(Qt.Key_Return)
            tryVerify(() => list.popup.opened)
            keyClick(Qt.Key_Up)
            keyClick(Qt.Key_Return)
            tryVerify(() => !list.popup.visible)
            compare([page.heard, list.currentText], ["", "Bell"])
        }
        function test_enter_data() {
            return [
                { tag: "presses a button", on: button, clicks: 1 },
                { tag: "leaves a switch", on: lit, heard: "\r" },
                { tag: "is for the list on a row", on: row, heard: "\r" },
                { tag: "answers on a box in a pop-up", on: box, inPopup: true, heard: "answer" },
                { tag: "opens a tab in a pop-up", on: tab, inPopup: true, isChecked: true }
            ]
        }
        function test_enter(row) {
            popup.visible = Boolean(row.inPopup)
            tryVerify(() => popup.opened === popup.visible)
            row.on.forceActiveFocus()
            keyClick(Qt.Key_Return)
            compare([page.heard, page.clicks, box.checked, tab.checked],
                    [row.heard || "", row.clicks || 0, false, Boolean(row.isChecked)])
        }
    }
}
