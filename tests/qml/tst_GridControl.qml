import QtQuick 2.15
import QtQuick.Controls 2.15
import QtTest 1.15
import VarrowComponents 1.0

Item {
    id: root

    width: 700
    height: 500

    GridControl { id: matrix; anchors.fill: parent; grid: doubles.grid(8, 10) }
    Popup { id: cover; width: root.width; height: root.height; modal: true; focus: true }

    TestCase {
        name: "GridControl"
        when: windowShown

        function at(row, column) {
            return Qt.point(matrix.leftWidth + (column + 0.5) * matrix.cellWidth, matrix.topHeight + (row + 0.5) * matrix.cellHeight)
        }
        function drag(from, to, modifiers) {
            mousePress(matrix, at(...from).x, at(...from).y, Qt.LeftButton, modifiers)
            mouseMove(matrix, at(...to).x, at(...to).y)
            mouseRelease(matrix, at(...to).x, at(...to).y, Qt.LeftButton, modifiers)
        }
        /// As "row,column ..."
        function taken() {
            const cells = []
            for (let row = 0; row < 8; ++row) {
                for (let column = 0; column < 10; ++column) {
                    if (matrix.grid.valueAt(row, column)) {
                        cells.push(row + "," + column)
                        matrix.grid.clicked(row, column)
                    }
                }
            }
            return cells.join(" ")
        }

        function displayed() {
            return matrix.grid.cells.filter(cell => cell.displayed).length
        }

        function test_showingFollowsThePage() {
            verify(matrix.grid.showing)
            matrix.visible = false
            verify(!matrix.grid.showing)
            matrix.visible = true
        }
        function test_click() {
            mouseClick(matrix, at(2, 3).x, at(2, 3).y)
            compare(taken(), "2,3")
        }
        function test_aDoubleClickKeepsWhatDisplacesSomething() {
            matrix.displaces = true
            matrix.grid.clicked(4, 5)
            for (const cell of [at(2, 3), at(2, 3), at(4, 5), at(4, 5)])
                mouseClick(matrix, cell.x, cell.y)
            compare(taken(), "2,3 4,5")
            matrix.displaces = false
        }
        function test_nothingIsMarkedInAnotherMatrix() {
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            mouseClick(matrix, at(2, 3).x, at(2, 3).y)
            taken()
            verify(cells.Accessible.description !== "")
            matrix.rowTitle = "Zones"
            compare(cells.Accessible.description, "")
        }
        function test_keyboard() {
            mouseClick(matrix, at(0, 0).x, at(0, 0).y)
            taken()
            keyClick(Qt.Key_Down)
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Space)
            compare(taken(), "1,1")
        }
        function test_keyboardDraws_data() {
            return [
                { tag: "line", modifiers: Qt.ShiftModifier, said: /Line: Space sets/, end: Qt.Key_Space, cells: "0,0 1,1" },
                { tag: "box", modifiers: Qt.ShiftModifier | Qt.ControlModifier, said: /Box: Space sets/, end: Qt.Key_Space,
                  cells: "0,0 0,1 1,0 1,1" },
                { tag: "given up", modifiers: Qt.ShiftModifier, said: /Line: Space sets/, end: Qt.Key_Escape, cells: "" }
            ]
        }
        function test_keyboardDraws(row) {
            mouseClick(matrix, at(0, 0).x, at(0, 0).y)
            taken()
            keyClick(Qt.Key_Down, row.modifiers)
            keyClick(Qt.Key_Right, row.modifiers)
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            verify(row.said.test(cells.Accessible.description), cells.Accessible.description)
            keyClick(row.end)
            verify(!row.said.test(cells.Accessible.description))
            compare(taken(), row.cells)
        }
        function test_aLineThatIsAllOnGoesOff() {
            matrix.grid.clicked(0, 1)
            drag([0, 0], [0, 2], Qt.ShiftModifier)
            compare(displayed(), 3)
            drag([0, 0], [0, 2], Qt.ShiftModifier)
            compare(taken(), "")
        }
        function test_aLineThatOthersTurnIntoItsOppositeDoesNothing() {
            mousePress(matrix, at(0, 0).x, at(0, 0).y, Qt.LeftButton, Qt.ShiftModifier)
            mouseMove(matrix, at(0, 1).x, at(0, 1).y)
            matrix.grid.clicked(0, 0)
            matrix.grid.clicked(0, 1)
            // As the patch matrix does behind every change.
            matrix.grid.cellsChanged()
            mouseRelease(matrix, at(0, 1).x, at(0, 1).y, Qt.LeftButton, Qt.ShiftModifier)
            compare(taken(), "0,0 0,1")
        }
        function test_anotherButtonGivesALineUp() {
            mousePress(matrix, at(1, 1).x, at(1, 1).y, Qt.LeftButton, Qt.ShiftModifier)
            mouseMove(matrix, at(1, 4).x, at(1, 4).y)
            mouseClick(matrix, at(1, 4).x, at(1, 4).y, Qt.RightButton)
            mouseRelease(matrix, at(1, 4).x, at(1, 4).y)
            compare(displayed(), 0)
        }
        function test_aLineEndsWithItsColumns() {
            mousePress(matrix, at(1, 1).x, at(1, 1).y, Qt.LeftButton, Qt.ShiftModifier)
            mouseMove(matrix, at(1, 8).x, at(1, 8).y)
            matrix.grid.resize(8, 2)
            mouseRelease(matrix, at(1, 1).x, at(1, 1).y)
            compare(displayed(), 0)
            matrix.grid.resize(8, 10)
        }
        function test_aClickMeansWhatWasThereWhenItBegan() {
            mousePress(matrix, at(1, 1).x, at(1, 1).y)
            matrix.grid.resize(8, 10, 1)
            mouseRelease(matrix, at(1, 1).x, at(1, 1).y)
            compare(displayed(), 0)
            matrix.grid.resize(8, 10)
        }
        function test_aClickRightAfterOthersHaveChangedTheChannelsSetsNothing() {
            Shell.closePopups(true)
            mouseClick(matrix, at(1, 1).x, at(1, 1).y)
            compare(taken(), "")
            tryVerify(() => {
                mouseClick(matrix, at(1, 1).x, at(1, 1).y)
                return taken() === "1,1"
            })
        }
        function test_theKeyboardStaysWithItsChannels() {
            mouseClick(matrix, at(0, 1).x, at(0, 1).y)
            taken()
            keyClick(Qt.Key_Down)
            matrix.grid.resize(8, 10, 1)
            keyClick(Qt.Key_Space)
            compare(taken(), "0,1")
            matrix.grid.resize(8, 10, 2)
            keyClick(Qt.Key_Space)
            compare(displayed(), 0)
            matrix.grid.resize(8, 10)
        }
        function test_theKeyboardComesBackFromAPopUpToItsCellUnderARestingMouse() {
            mouseClick(matrix, at(1, 1).x, at(1, 1).y)
            taken()
            keyClick(Qt.Key_Down)
            cover.open()
            tryVerify(() => cover.opened)
            mouseMove(matrix, at(4, 4).x, at(4, 4).y)
            cover.close()
            tryVerify(() => !cover.visible)
            matrix.forceActiveFocus()
            waitForRendering(matrix)
            keyClick(Qt.Key_Space)
            compare(taken(), "2,1")
        }
        function test_theKeyboardScrollsUnderARestingMouse_data() {
            return [{ tag: "colours", controls: false }, { tag: "levels", controls: true }]
        }
        function test_theKeyboardScrollsUnderARestingMouse(row) {
            matrix.grid.resize(40, 10)
            matrix.showControls = row.controls
            mouseMove(matrix, at(3, 1).x, at(3, 1).y)
            mouseClick(matrix, at(3, 1).x, at(3, 1).y, Qt.RightButton)
            for (let step = 0; step < 30; ++step) {
                keyClick(Qt.Key_Down)
                waitForRendering(matrix)
            }
            keyClick(Qt.Key_Space)
            verify(matrix.grid.valueAt(33, 1))
            matrix.grid.clicked(33, 1)
            // It has the cell again once it moves.
            mouseMove(matrix, at(4, 2).x, at(4, 2).y)
            mouseMove(matrix, at(4, 3).x, at(4, 3).y)
            keyClick(Qt.Key_Space)
            verify(!matrix.grid.valueAt(33, 1))
            // Nor does the wheel leave it to a cell that has gone out of view.
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            keyClick(Qt.Key_Down)
            const left = cells.Accessible.description
            mouseWheel(matrix, at(4, 3).x, at(4, 3).y, 0, 1200)
            tryVerify(() => cells.Accessible.description !== left)
            const top = cells.contentY
            keyClick(Qt.Key_Space)
            compare(cells.contentY, top)
            matrix.showControls = false
            matrix.grid.resize(8, 10)
            cells.contentY = 0
        }
        function test_drawing_data() {
            return [
                { tag: "along a row", from: [1, 1], to: [2, 5], cells: "1,1 1,2 1,3 1,4 1,5" },
                { tag: "along a column", from: [1, 1], to: [4, 2], cells: "1,1 2,1 3,1 4,1" },
                { tag: "diagonal", from: [1, 4], to: [3, 2], cells: "1,4 2,3 3,2" },
                { tag: "diagonal that leaves the grid", from: [6, 1], to: [7, 3], cells: "6,1 7,2" },
                { tag: "diagonal dragged far past the edge", from: [1, 1], to: [6, -4], cells: "1,1 2,0" },
                { tag: "box", from: [2, 3], to: [1, 2], modifiers: Qt.ShiftModifier | Qt.ControlModifier, cells: "1,2 1,3 2,2 2,3" }
            ]
        }
        function test_drawing(row) {
            drag(row.from, row.to, row.modifiers || Qt.ShiftModifier)
            compare(taken(), row.cells)
        }
        function test_aDiagonalIsSeenToItsEnd() {
            matrix.grid.resize(40, 10)
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            const last = Math.floor(cells.height / matrix.cellHeight) - 1, to = at(last, 4)
            mousePress(matrix, at(last - 2, 0).x, at(last - 2, 0).y, Qt.LeftButton, Qt.ShiftModifier)
            mouseMove(matrix, to.x, to.y)
            verify(cells.contentY + cells.height >= (last + 3) * matrix.cellHeight)
            mouseRelease(matrix, to.x, to.y)
            matrix.grid.resize(8, 10)
            cells.contentY = 0
        }
        function test_theWheelOverTheNamesScrolls() {
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            matrix.anchors.bottomMargin = 250
            mouseWheel(matrix, 20, at(1, 0).y, 0, -120)
            compare(cells.contentY, 2 * matrix.cellHeight)
            mouseWheel(matrix, 20, at(1, 0).y, 0, 240)
            compare(cells.contentY, 0)
            matrix.anchors.bottomMargin = 0
        }
        function test_controlsComeToThePointerAndStayWithTheKeyboard() {
            matrix.showControls = true
            for (const column of [1, 2, 3])
                matrix.grid.clicked(0, column)
            const [first, second, third] = [1, 2, 3].map(column => matrix.grid.cellAt(0, column))
            const level = column => Qt.point(at(0, column).x - 5 * Style.unit, at(0, column).y)

            mouseMove(matrix, level(2).x, level(2).y)
            mouseMove(matrix, level(1).x, level(1).y)
            mouseClick(matrix, level(1).x, level(1).y)
            const before = [first, second, third].map(cell => cell.faderDriver.networkValue)
            mouseMove(matrix, level(2).x, level(2).y)
            mouseMove(matrix, level(3).x, level(3).y)
            keyClick(Qt.Key_Up)
            compare([first, second, third].map(cell => cell.faderDriver.networkValue),
                    [before[0] + 128, before[1], before[2]])

            // A finger has pointed at nothing before.
            const finger = touchEvent(matrix), mute = Qt.point(at(0, 2).x + 5 * Style.unit, at(0, 2).y)
            finger.press(0, matrix, mute.x, mute.y).commit()
            finger.release(0, matrix, mute.x, mute.y).commit()
            compare([first, second, third].map(cell => cell.muteSwitchDriver.value), [false, true, false])
            matrix.showControls = false
            compare(taken(), "0,1 0,2 0,3")
        }
        function test_aReaderHearsTheLevelAndTheMute() {
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            matrix.showControls = true
            mouseClick(matrix, at(2, 2).x, at(2, 2).y)
            taken()
            keyClick(Qt.Key_Right)
            verify(/: off$/.test(cells.Accessible.description), cells.Accessible.description)
            keyClick(Qt.Key_Space)
            keyClick("-")
            keyClick("6")
            keyClick(Qt.Key_Return)
            verify(/: -6.0 dB$/.test(cells.Accessible.description), cells.Accessible.description)
            matrix.grid.cellAt(2, 3).muteSwitchDriver.value = true
            verify(/: -6.0 dB, muted$/.test(cells.Accessible.description), cells.Accessible.description)
            matrix.showControls = false
            compare(taken(), "2,3")
        }
        function test_theKeyboardStaysAtALevelThatWasTyped() {
            matrix.showControls = true
            matrix.grid.clicked(2, 3)
            mouseMove(matrix, at(2, 3).x, at(2, 3).y)
            mouseClick(matrix, at(2, 3).x, at(2, 3).y, Qt.RightButton)
            keyClick("5")
            // The entry is under the mouse.
            mouseMove(matrix, at(2, 3).x - 1, at(2, 3).y)
            keyClick(Qt.Key_Return)
            keyClick(Qt.Key_Right)
            keyClick(Qt.Key_Space)
            matrix.showControls = false
            compare(taken(), "2,3 2,4")
        }
        function test_theKeyboardStaysWhereSpaceTookALevelAway() {
            matrix.showControls = true
            matrix.grid.clicked(2, 3)
            mouseClick(matrix, at(2, 3).x - 5 * Style.unit, at(2, 3).y)
            keyClick(Qt.Key_Space)
            verify(Array.from(matrix.children).find(child => child.contentX !== undefined).activeFocus)
            matrix.showControls = false
            compare(taken(), "")
        }
        function test_aLevelIsTypedInView() {
            const cells = Array.from(matrix.children).find(child => child.contentX !== undefined)
            matrix.showControls = true
            matrix.grid.clicked(0, 0)
            mouseClick(matrix, at(0, 0).x, at(0, 0).y, Qt.RightButton)
            cells.contentX = 2 * matrix.cellWidth
            keyClick("5")
            compare(cells.contentX, 0)
            keyClick(Qt.Key_Escape)
            matrix.showControls = false
            compare(taken(), "0,0")
        }
        function test_toolsStandForKeys() {
            matrix.tool = "box"
            const finger = touchEvent(matrix)
            finger.press(0, matrix, at(0, 0).x, at(0, 0).y).commit()
            finger.move(0, matrix, at(1, 1).x, at(1, 1).y).commit()
            finger.release(0, matrix, at(1, 1).x, at(1, 1).y).commit()
            matrix.tool = ""
            compare(taken(), "0,0 0,1 1,0 1,1")
        }
    }
}
