import QtQuick 2.15
import QtQuick.Controls 2.15
import QtTest 1.15
import VarrowComponents 1.0

Item {
    id: root

    width: 700
    height: 500

    GridControl { id: matrix; anchors.fill: parent; grid: doubles.grid(8, 10) }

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
                { tag: "line", modifiers: Qt.ShiftModifier, end: Qt.Key_Space, cells: "0,0 1,1" },
                { tag: "box", modifiers: Qt.ShiftModifier | Qt.ControlModifier, end: Qt.Key_Space, cells: "0,0 0,1 1,0 1,1" },
                { tag: "given up", modifiers: Qt.ShiftModifier, end: Qt.Key_Escape, cells: "" }
            ]
        }
        function test_keyboardDraws(row) {
            mouseClick(matrix, at(0, 0).x, at(0, 0).y)
            taken()
            keyClick(Qt.Key_Down, row.modifiers)
            keyClick(Qt.Key_Right, row.modifiers)
            keyClick(row.end)
            compare(taken(), row.cells)
        }
        function test_aLineThatIsAllOnGoesOff() {
            matrix.grid.clicked(0, 1)
            drag([0, 0], [0, 2], Qt.ShiftModifier)
            compare(matrix.grid.cellsInView.count, 3)
            drag([0, 0], [0, 2], Qt.ShiftModifier)
            compare(taken(), "")
        }
        function test_aLineEndsWithItsColumns() {
            mousePress(matrix, at(1, 1).x, at(1, 1).y, Qt.LeftButton, Qt.ShiftModifier)
            mouseMove(matrix, at(1, 8).x, at(1, 8).y)
            matrix.grid.resize(8, 2)
            mouseRelease(matrix, at(1, 1).x, at(1, 1).y)
            compare(matrix.grid.cellsInView.count, 0)
            matrix.grid.resize(8, 10)
        }
        function test_onlyCellsInViewAreDrawn() {
            matrix.grid.resize(64, 64)
            matrix.grid.shiftBoxClick(0, 0, 64, 64)
            compare(matrix.grid.cellsInView.count, matrix.grid.view.width * matrix.grid.view.height)
            verify(matrix.grid.cellsInView.count < 400)
            matrix.grid.resize(8, 10)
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
