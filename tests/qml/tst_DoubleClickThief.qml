import QtQuick 2.15
import QtTest 1.15
import Varrow 1.0

Item {
    width: 100
    height: 100

    DoubleClickThief {
        id: thief
        anchors.fill: parent

        MouseArea {
            id: area
            anchors.fill: parent
            acceptedButtons: Qt.LeftButton | Qt.RightButton
        }
    }
    SignalSpy { id: stolenDoubleClicks; target: thief; signalName: "doubleClicked" }
    SignalSpy { id: stolenRightClicks; target: thief; signalName: "rightMouseClicked" }
    SignalSpy { id: doubleClicks; target: area; signalName: "doubleClicked" }
    SignalSpy { id: clicks; target: area; signalName: "clicked" }

    TestCase {
        name: "DoubleClickThief"
        when: windowShown

        function init() {
            for (const spy of [stolenDoubleClicks, stolenRightClicks, doubleClicks, clicks])
                spy.clear()
        }
        function test_doubleClick_data() {
            return [{ tag: "left to the item", steal: false }, { tag: "stolen", steal: true }]
        }
        function test_doubleClick(row) {
            thief.stealDoubleClick = row.steal
            mouseDoubleClickSequence(area)
            compare(stolenDoubleClicks.count, row.steal ? 1 : 0)
            compare(doubleClicks.count, row.steal ? 0 : 1)
        }
        function test_rightClick_data() {
            return [{ tag: "left to the item", steal: false }, { tag: "stolen", steal: true }]
        }
        function test_rightClick(row) {
            thief.stealRightClick = row.steal
            mouseClick(area, 50, 50, Qt.RightButton)
            compare(stolenRightClicks.count, row.steal ? 1 : 0)
            compare(clicks.count, row.steal ? 0 : 1)
            mouseClick(area)
            compare(clicks.count, row.steal ? 1 : 2)
        }
    }
}
