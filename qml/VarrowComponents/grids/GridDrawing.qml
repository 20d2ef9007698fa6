import QtQuick 2.15

/// The line or box that is being drawn in a matrix, from the cell where it began to the one in `place`.
Item {
    id: drawing

    /// A cMatrixGrid.
    property QtObject grid
    /// Where the pointer or the keyboard is: `row`, `column`, and how many cells `beyond` the edge.
    property QtObject place
    /// What it draws when no key is held: "", "line" or "box".
    property string tool
    property int cellWidth
    property int cellHeight

    /// "line" or "box" while something is drawn; "" gives it up.
    property string shape: ""
    property int row
    property int column
    /// Others have switched its cells meanwhile: it would do the opposite of what was seen, and does nothing.
    property bool isOutdated: false
    readonly property int rowSteps: place.row - row
    readonly property int columnSteps: place.column - column
    readonly property var box: [Math.min(row, place.row), Math.min(column, place.column),
                                Math.abs(rowSteps) + 1, Math.abs(columnSteps) + 1]
    /// [rows, columns] of a line along a row, a column or a diagonal.
    readonly property var line: shape === "line" ? lineTo(rowSteps + place.beyond.y, columnSteps + place.beyond.x)
                                                 : [[], []]
    /// What it is seen to do.
    readonly property int outline: outlineNow()
    readonly property color colour: [Style.bad, Style.accent, Style.secondaryText][outline]

    /// It is in the grid now, which may have something to choose from.
    signal drawn(QtObject model)

    function lineTo(rowSteps, columnSteps) {
        const rows = Math.abs(rowSteps), columns = Math.abs(columnSteps)
        const downwards = columns >= 2.414 * rows ? 0 : Math.sign(rowSteps)
        const sideways = columns < 0.414 * rows ? 0 : Math.sign(columnSteps)
        const line = [[], []]
        for (let step = 0; step <= Math.max(rows, columns); ++step) {
            const cell = [row + step * downwards, column + step * sideways]
            const isOutside = cell[0] < 0 || cell[0] >= grid.rows || cell[1] < 0 || cell[1] >= grid.columns
            if (isOutside || grid.shiftLineForbidRowDupes() && line[0].includes(cell[0])
                || grid.shiftLineForbidColumnDupes() && line[1].includes(cell[1]))
                continue
            line[0].push(cell[0])
            line[1].push(cell[1])
        }
        return line
    }
    function outlineNow() {
        return shape === "line" ? grid.getLineColour(line[0], line[1]) : shape === "box" ? grid.getBoxColour(...box) : 0
    }
    /// What the keys or the tool ask for, if anything.
    function begin(modifiers) {
        const withShift = modifiers & Qt.ShiftModifier
        const isBox = tool === "box" || withShift && modifiers & Qt.ControlModifier
        row = place.row
        column = place.column
        isOutdated = false
        shape = isBox && grid.shiftBoxPermitted() ? "box" : tool === "line" || withShift ? "line" : ""
    }
    function finish() {
        const shape = drawing.shape, cells = shape === "line" ? line : box, isMeant = !isOutdated
        drawing.shape = ""
        if (isMeant)
            drawn(shape === "line" ? grid.shiftLineClick(cells[0], cells[1]) : grid.shiftBoxClick(...cells))
    }

    visible: !isOutdated

    Connections {
        target: drawing.grid
        function onCellChanged() {
            if (drawing.outline !== drawing.outlineNow())
                drawing.isOutdated = true
        }
    }
    component Frame: Rectangle {
        color: "transparent"
        border.width: 2
        border.color: drawing.colour
    }
    Repeater {
        model: drawing.line[0].length

        Frame {
            x: drawing.line[1][index] * drawing.cellWidth
            y: drawing.line[0][index] * drawing.cellHeight
            width: drawing.cellWidth - 1
            height: drawing.cellHeight - 1
        }
    }
    Frame {
        visible: drawing.shape === "box"
        x: drawing.box[1] * drawing.cellWidth
        y: drawing.box[0] * drawing.cellHeight
        width: drawing.box[3] * drawing.cellWidth - 1
        height: drawing.box[2] * drawing.cellHeight - 1
    }
}
