import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Window 2.15
import QtTest 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

Item {
    id: root

    width: 900
    height: 600

    Button { id: button; text: "Page"; onClicked: ++clicks; property int clicks: 0 }
    AskPopup { id: question }
    GridSelectionTabs { id: picker }
    PageDialog {
        id: dialog

        property var answers: []

        acceptable: name.text !== ""
        onAccepted: answers.push(true)
        onRejected: answers.push(false)

        TextEntry { id: name }
        ToggleSwitch { id: phantom; enabled: name.enabled; driver: QtObject { property bool value: false } }
    }
    BusyOverlay {
        id: overlay
        property int cancels: 0
        page: button
        canCancel: true
        onCancelled: ++cancels
    }
    QtObject {
        id: backend
        property var answers: []
        property string fault: ""
        function gridItemChosen(type, param1, param2) { answers.push([type, param1, param2]) }
        function gridItemsChosen(type, values) { answers.push([type, values]) }
        function gridItemsChanged(type, values, states) { answers.push([type, values, states]) }
        function validateGridItemsChosen(type, values) { return fault }
        function updateGridItem() { }
    }

    TestCase {
        name: "Popups"
        when: windowShown

        function init() {
            backend.answers = []
        }

        function test_aCopiedTextLeavesTheEndOfItsLine() {
            name.longest = "one two".length
            name.text = "\ntwo\t\r\n"
            name.field.selectAll()
            name.field.copy()
            name.text = "one "
            name.field.cursorPosition = 4
            name.field.paste()
            compare(name.text, "one two")
            keyClick(Qt.Key_X)
            compare(name.text, "one two")
        }
        function test_aTablePastedByMistakeLeavesWhatFits() {
            name.longest = 7
            name.text = "\tone\ttwo\n".repeat(2000)
            name.field.selectAll()
            name.field.copy()
            name.text = "[]"
            name.field.cursorPosition = 1
            name.field.paste()
            compare(name.text, "[onetw]")
        }
        function test_questionsWaitForEachOther() {
            const log = []
            question.ask({ text: "First?", accept: "Yes", reject: "No", accepted: () => log.push("first") })
            question.ask({ text: "Second?", reject: "No", rejected: () => log.push("none"),
                           fields: [{ error: text => text === "" ? "It needs a name." : "" }] })
            question.ask({ text: "Third", fields: [{ text: "Hall" }], accepted: text => log.push(text) })
            tryVerify(() => question.opened)
            keyClick(Qt.Key_Return)
            compare(log, ["first"])
            tryVerify(() => question.opened && question.question.text === "Second?")
            // There is nothing to accept yet.
            keyClick(Qt.Key_Return)
            compare(log, ["first"])
            keyClick(Qt.Key_Escape)
            tryVerify(() => question.opened && question.question.text === "Third")
            keyClick(Qt.Key_Return)
            compare(log, ["first", "none", "Hall"])
            tryVerify(() => !question.visible)
        }

        function test_aNameThatWasTakenSinceItWasTypedIsRefused() {
            const log = [], taken = []
            question.ask({ fields: [{ text: "", error: name => taken.includes(name) ? "Name already in use" : "" }],
                           accepted: name => log.push(name) })
            tryVerify(() => question.opened)
            keyClick(Qt.Key_A)
            taken.push("a")
            keyClick(Qt.Key_Return)
            tryVerify(() => question.opened && !question.acceptable)
            keyClick(Qt.Key_B)
            keyClick(Qt.Key_Return)
            compare(log, ["b"])
            tryVerify(() => !question.visible)
        }

        function test_acceptingDoesNothingToWhatAnotherOneHasPutInItsPlace() {
            const log = []
            let track = "Gong"
            const ask = () => question.ask({ text: "Delete it?", about: () => track, accepted: () => log.push(track) })
            ask()
            question.accept()
            compare(log, ["Gong"])
            tryVerify(() => !question.visible)
            ask()
            track = "Keynote"
            question.accept()
            compare(log, ["Gong"])
            tryVerify(() => question.opened && question.title === "Nothing was changed")
            question.accept()
            tryVerify(() => !question.visible)
        }

        function test_aQuestionAboutTheUnitStaysAsLongAsTheUnit() {
            const log = []
            const ask = () => question.ask({ text: "Which?", ofUnit: true, fields: [{ label: "Audio", checked: false }],
                                             accepted: chosen => log.push(chosen), rejected: () => log.push("no") })
            ask()
            question.ask({ text: "May be gone", accepted: () => log.push("gone") })
            tryVerify(() => question.opened)
            question.enter(0, true)
            Shell.closePopups(false)
            tryVerify(() => question.opened && question.question.text === "Which?")
            question.accept()
            compare(log, [true])
            tryVerify(() => !question.visible)

            ask()
            question.keep(other => !other.ofUnit)
            tryVerify(() => !question.visible)
            compare(log, [true])

            // Its user may do less now.
            ask()
            question.refuseOfUnit()
            tryVerify(() => !question.visible)
            compare(log, [true, "no"])
        }

        function test_whatStaysTrueKeepsTheKeyboardWhenTheUnitHasGone() {
            question.ask({ text: "Lost", stays: true })
            question.keep(other => !other.ofUnit)
            verify(question.visible, "The next letter goes to the question, not to the page")
            question.accept()
            tryVerify(() => !question.visible)
        }

        function test_aDialogOfAPage_data() {
            return [
                { tag: "Enter with a refused entry", keys: [Qt.Key_Return], answers: [], isOpen: true },
                { tag: "Cancel", keys: ["a", Qt.Key_Tab, Qt.Key_Tab, Qt.Key_Tab, Qt.Key_Return], answers: [false], isOpen: false },
                { tag: "Enter behind a switch", keys: ["a", Qt.Key_Tab, Qt.Key_Space, Qt.Key_Return], answers: [true],
                  isOpen: false, isOn: true },
                { tag: "Enter", keys: ["a", Qt.Key_Return], answers: [true], isOpen: false },
                { tag: "Esc", keys: ["a", Qt.Key_Escape], answers: [false], isOpen: false }
            ]
        }
        function test_aDialogOfAPage(row) {
            dialog.answers = []
            name.text = ""
            phantom.driver.value = false
            dialog.open()
            // Also after a button has ended it.
            tryVerify(() => name.field.activeFocus)
            row.keys.forEach(key => keyClick(key))
            compare(dialog.visible, row.isOpen)
            // What is still open closes without an answer.
            Shell.closePopups(false)
            compare([dialog.visible, dialog.answers, phantom.on], [false, row.answers, Boolean(row.isOn)])
        }
        function test_otherChannelsLeaveADialogThatShowsNone() {
            name.text = ""
            dialog.open()
            Shell.closePopups(true)
            verify(!dialog.visible)

            dialog.showsChannels = false
            dialog.open()
            tryVerify(() => name.field.activeFocus)
            keyClick("a")
            Shell.closePopups(true)
            keyClick("b")
            compare([dialog.visible, name.text], [true, "ab"])
            // The window lies behind others when a question closes over it.
            question.ask({ text: "Which?" })
            tryVerify(() => question.activeFocus)
            const everything = name.Window.contentItem
            everything.focus = false
            Shell.closePopups(true)
            everything.focus = true
            tryVerify(() => name.field.activeFocus)
            keyClick(Qt.Key_Escape)
            verify(!dialog.visible)
            dialog.showsChannels = true
        }
        function test_aDialogThatWaitsForTheUnit() {
            name.text = ""
            name.enabled = false
            dialog.open()
            tryVerify(() => root.Window.activeFocusItem.text === dialog.rejectText)
            name.enabled = true
            name.text = "a"
            tryVerify(() => name.field.activeFocus)
            keyClick(Qt.Key_Escape)
        }

        function test_oneChoice() {
            picker.open(doubles.picker(backend, 0))
            tryVerify(() => picker.opened)
            // From the fifth, which is the present one, past the twelfth, which is hidden, to the tenth, which cannot be chosen.
            keyClick(Qt.Key_Down)
            for (let step = 0; step < 2; ++step)
                keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Return)
            compare(backend.answers, [])
            keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Return)
            compare(backend.answers, [[7, 8, 108]])
            tryVerify(() => !picker.visible)
        }
        function test_enterOnATabChoosesNothing() {
            picker.open(doubles.picker(backend, 0))
            tryVerify(() => picker.opened)
            Array.from(picker.contentItem.children).find(child => child instanceof TabBar).itemAt(0).forceActiveFocus()
            keyClick(Qt.Key_Return)
            compare([picker.visible, backend.answers], [true, []])
            picker.close()
            tryVerify(() => !picker.visible)
        }
        function test_aPickerClosesWhenItsSubjectGoes() {
            const subject = Qt.createQmlObject("import QtQml 2.15; QtObject { }", root)
            picker.open(doubles.picker(subject, 0))
            tryVerify(() => picker.opened)
            doubles.remove(subject)
            tryVerify(() => !picker.visible)
        }
        function test_severalChoices_data() {
            return [
                { tag: "first parameters", mode: 1, answer: [7, [0, 2, 2]] },
                { tag: "pairs", mode: 2, answer: [7, [0, 100, 2, 102, 2, 102]] },
                { tag: "changes", mode: 3, answer: [7, [0], [true]] },
                { tag: "changed pairs", mode: 4, answer: [7, [0, 100], [true]] }
            ]
        }
        function test_severalChoices(row) {
            picker.open(doubles.picker(backend, row.mode))
            tryVerify(() => picker.opened)
            keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Left)
            keyClick(Qt.Key_Space)
            mouseClick(root, 5, 5)
            keyClick(Qt.Key_Return)
            compare(backend.answers, [row.answer], "Also after a click beside it")
            tryVerify(() => !picker.visible)
        }
        function checkBoxes(item) {
            return item.checkState !== undefined ? [item]
                 : Array.from(item.children).reduce((all, child) => all.concat(checkBoxes(child)), [])
        }
        function test_boxesSelectWhatCanBeSelected() {
            picker.open(doubles.picker(backend, 3))
            tryVerify(() => picker.opened)
            tryVerify(() => checkBoxes(picker.contentItem).length === 4)
            const [all, first, second] = checkBoxes(picker.contentItem)
            waitForItemPolished(first.parent)
            mouseClick(second)
            compare(all.checkState, Qt.PartiallyChecked)
            mouseClick(all)
            compare(first.checkState, Qt.Checked)
            mouseClick(first)
            keyClick(Qt.Key_Return)
            // Neither the tenth, which is disabled, nor the twelfth, which is hidden
            compare(backend.answers, [[7, [2, 8, 10, 12, 13, 14, 15, 16, 17, 18, 19, 20],
                                       [false].concat(Array(11).fill(true))]])
        }
        function test_aFaultKeepsThePickerOpen() {
            backend.fault = "Too many."
            picker.open(doubles.picker(backend, 1, true))
            tryVerify(() => picker.opened)
            keyClick(Qt.Key_Return)
            compare(backend.answers, [])
            wait(Qt.styleHints.mouseDoubleClickInterval)
            keyClick(Qt.Key_Return)
            verify(picker.visible)
            backend.fault = ""
            tryVerify(() => picker.activeFocus)
            wait(Qt.styleHints.mouseDoubleClickInterval)
            keyClick(Qt.Key_Return)
            compare(backend.answers.length, 1)
        }

        function test_aBusyPageTakesNoInput() {
            button.forceActiveFocus()
            overlay.busy = true
            mouseClick(button)
            keyClick(Qt.Key_Space)
            // The second finger
            const touch = touchEvent(root)
            touch.press(1, root, 600, 500).commit()
            touch.stationary(1).press(2, button).commit()
            touch.stationary(1).release(2, button).commit()
            touch.release(1, root, 600, 500).commit()
            compare(button.clicks, 0)
            keyClick(Qt.Key_Escape)
            compare(overlay.cancels, 0, "Nobody has seen yet what it ends")
            tryVerify(() => {
                keyClick(Qt.Key_Escape)
                return overlay.cancels > 0
            })
            overlay.busy = false
            keyClick(Qt.Key_Space)
            compare(button.clicks, 1)
        }
    }
}
