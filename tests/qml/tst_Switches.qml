import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Window 2.15
import QtTest 1.15
import "../gallery"
import "qrc:/qml/ZuQml/ZuNet"

Item {
    id: root

    property int steps: 0

    width: 400
    height: 400
    Keys.onRightPressed: ++steps

    SwitchDriver { id: bypass; value: false }
    SwitchDriver { id: type; value: 10 }
    QtObject { id: source; property int integerValue: 0 }

    ToggleSwitch { id: toggle; text: "In"; inverted: true; driver: bypass }
    ToggleSwitch { id: button; x: 100; text: "Talk"; momentary: true; driver: bypass }
    Choice { id: row; y: 50; asButtons: true; labels: ["Bell", "HPass", "Notch"]; values: [4, 10, 17]; driver: type }
    Choice { id: list; y: 100; labels: ["One", "Two", "Three"]; driver: source }
    Choice { id: presets; y: 150; labels: Array.from({ length: 500 }, (none, place) => "Preset " + place) }
    SignalSpy { id: chosen; target: presets; signalName: "activated" }

    TestCase {
        name: "Switches"
        when: windowShown

        function test_toggle() {
            bypass.value = false
            verify(toggle.on)
            mouseClick(toggle)
            compare(bypass.value, true)
            verify(!toggle.on)
            keyClick(Qt.Key_Space)
            compare(bypass.value, false)
            touchEvent(toggle).press(1).commit().release(1).commit()
            compare(bypass.value, true)
            bypass.value = false
            verify(toggle.on)
        }
        function test_momentary() {
            bypass.value = false
            mousePress(button)
            compare(bypass.value, true)
            mouseRelease(button)
            compare(bypass.value, true)
            tryCompare(bypass, "value", false)
        }
        function test_rowOfButtons() {
            compare(row.current, 1)
            mouseClick(row, row.width - 10, 20)
            compare(type.value, 17)
            const before = steps
            for (const value of [10, 4, 4]) {
                keyClick(Qt.Key_Left)
                compare(type.value, value)
            }
            keyClick(Qt.Key_Right)
            compare([type.value, steps], [10, before], "The page stays at its channel")
        }
        function test_list() {
            const box = list.contentItem.item
            box.forceActiveFocus()
            const before = source.integerValue, stepsBefore = steps
            keyClick(Qt.Key_Down)
            keyClick(Qt.Key_Down)
            compare([source.integerValue, box.Accessible.description], [before, "Two"], "Only Enter takes it")
            keyClick(Qt.Key_Right)
            compare(steps, stepsBefore, "The page stays at what the list is about")
            keyClick(Qt.Key_Return)
            tryVerify(() => !box.popup.visible)
            keyClick(Qt.Key_Right)
            compare(steps, stepsBefore + 1)
            compare(source.integerValue, 1)
            compare(box.displayText, "Two")
            source.integerValue = 2
            compare(box.displayText, "Three")
        }
        function test_longListsMakeOnlyTheRowsThatTheyShow() {
            const box = presets.contentItem.item
            mouseClick(box)
            tryVerify(() => box.popup.opened)
            const view = box.popup.contentItem
            compare(view.count, 500)
            const rows = Array.from(view.contentItem.children).filter(row => row.text !== undefined)
            verify(rows.length > 5)
            verify(rows.length <= root.Window.height / 40 * 3, rows.length)
            mouseClick(rows.find(row => row.text === "Preset 2"))
            compare(chosen.signalArguments[0][0], 2)
        }
    }
}
