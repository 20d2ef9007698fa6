import QtQuick 2.15
import QtQml 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What goes where, as a matrix. A click sets a cell; a drag with Shift sets a line of them, with Shift and Ctrl a box.
/// The arrows draw with the same keys held, and Space sets. Only what is in view exists. `grid` is a cMatrixGrid.
FocusScope {
    id: control

    property QtObject grid: null
    /// Shows the cells' levels and mutes in place of their colours.
    property bool showControls: false
    property string rowTitle: ""
    property string columnTitle: ""
    /// The way that the signal goes, where it is not from the rows to the columns.
    property bool columnsFeedRows: false
    /// Off where they are only numbered: then their heads are low and stand upright.
    property bool columnsHaveNames: true
    /// What a drag draws when no key is held, for touch screens: "", "line" or "box".
    property string tool: ""
    /// What a click sets takes the place of something else, which a second one doesn't bring back.
    property bool displaces: false
    /// Stands there while the grid has no rows or no columns.
    property string emptyText: qsTr("No zones yet. Make some in Configure / Channels.")

    readonly property string arrow: columnsFeedRows ? "  \u2190  " : "  \u2192  "
    readonly property int rowCount: grid ? grid.rows : 0
    readonly property int columnCount: grid ? grid.columns : 0
    readonly property bool hasControls: showControls && grid !== null && grid.allowControls
    readonly property int cellHeight: 7 * Style.unit
    property int cellWidth: (hasControls ? 16 : 7) * Style.unit
    readonly property int leftWidth: 52 * Style.unit
    readonly property int topHeight: (columnsHaveNames ? 28 : 16) * Style.unit

    signal headerClicked(QtObject header)
    signal picker(QtObject model)
    signal menuRequested(int row, int column)

    function click(row, column) {
        if (grid.clicked(row, column))
            offer(grid.clickedGridSelection(row, column))
    }
    /// Where a menu for the cell opens.
    function below(row, column) {
        return mapFromItem(body.contentItem, column * cellWidth, (row + 1) * cellHeight)
    }
    function offer(model) {
        if (model)
            picker(model)
    }

    function show() {
        drawing.shape = ""
        if (grid)
            grid.showing = visible
    }

    onVisibleChanged: {
        // Forgotten, it would draw where a finger wants to scroll.
        tool = ""
        show()
    }
    // The grid shows something else.
    onRowTitleChanged: view.forgetPosition()
    onColumnTitleChanged: view.forgetPosition()
    onGridChanged: {
        view.forgetPosition()
        show()
    }

    Connections {
        target: control.grid
        function onCellsChanged() { ++view.builds }
        function onCellChanged() { Qt.callLater(view.countChange) }
        function onPositionsChanged(rows, columns) {
            drawing.shape = ""
            // The keyboard stays with its channels; the mouse is over others now, for which no press was meant.
            const isKeyboard = pointer.isKeyboard && pointer.row >= 0 && pointer.column >= 0
            pointer.row = isKeyboard ? rows[pointer.row] : Math.min(pointer.row, control.grid.rows - 1)
            pointer.column = isKeyboard ? columns[pointer.column] : Math.min(pointer.column, control.grid.columns - 1)
            cells.pressedCell = pointer.left = Qt.point(-1, -1)
        }
    }
    QtObject {
        id: view
        /// How often the grid was built anew, with new headers.
        property int builds: 0
        /// How often cells have changed without that. A recall changes many at once.
        property int changes: 0
        readonly property int row: Math.max(0, Math.floor(body.contentY / control.cellHeight))
        readonly property int column: Math.max(0, Math.floor(body.contentX / control.cellWidth))
        readonly property int rows: Math.max(0, Math.ceil(body.height / control.cellHeight) + 1)
        readonly property int columns: Math.max(0, Math.ceil(body.width / control.cellWidth) + 1)

        function countChange() { ++changes }
        /// The row or column that one of `count` items shows: a step of scrolling changes it for one of them only.
        function placeOf(item, first, count) {
            return first + ((item - first) % count + count) % count
        }
        function headerOf(axis, place) {
            return control.grid && builds >= 0 ? control.grid[axis].get(place) : null
        }
        /// Every fourth line is stronger, for the eye to follow.
        function lineColour(place) {
            return place % 4 === 3 ? Style.strongBorder : Style.border
        }
        function reveal(row, column) {
            if (row < 0 || column < 0)
                return
            const x = column * control.cellWidth, y = row * control.cellHeight
            body.contentX = Math.max(x + control.cellWidth - body.width, Math.min(x, body.contentX))
            body.contentY = Math.max(y + control.cellHeight - body.height, Math.min(y, body.contentY))
        }
        function forgetPosition() {
            body.contentX = body.contentY = 0
            pointer.row = pointer.column = -1
            pointer.left = Qt.point(-1, -1)
        }
    }
    Binding {
        target: control.grid
        property: "view"
        value: Qt.rect(view.column, view.row, view.columns, view.rows)
        restoreMode: Binding.RestoreNone
    }

    QtObject {
        id: pointer
        property int row: -1
        property int column: -1
        /// The arrow keys have moved it last.
        property bool isKeyboard: false
        /// Where the keyboard was when it went elsewhere. A picker or a typed level sends it back there, and the mouse, which
        /// they have covered, has left the cells meanwhile.
        property point left: Qt.point(-1, -1)
        /// How many cells it has been dragged past the edge: a line keeps its direction there.
        property point beyond
        readonly property QtObject rowHeader: view.headerOf("leftAxis", row)
        readonly property QtObject columnHeader: view.headerOf("topAxis", column)
        /// While cells have controls.
        readonly property QtObject cell: control.hasControls && row >= 0 && column >= 0 && view.builds >= 0
                                         ? control.grid.cellAt(row, column) : null
        readonly property Item hand: cell && hands.count === 2
                                     ? [hands.itemAt(0), hands.itemAt(1)].find(hand => hand.cell === cell) || null : null
        onCellChanged: handOf(cell)

        /// Gives the cell a fader and a mute; null where it has no level.
        function handOf(cell) {
            if (!cell || hands.count < 2)
                return null
            const all = [hands.itemAt(0), hands.itemAt(1)]
            const hand = all.find(hand => hand.cell === cell) || all.find(hand => !hand.hasKeyboard)
            hand.cell = cell
            return cell.faderDriver ? hand : null
        }

        function moveTo(row, column) {
            beyond = Qt.point(0, 0)
            isKeyboard = false
            pointer.row = Math.max(0, Math.min(control.rowCount - 1, row))
            pointer.column = Math.max(0, Math.min(control.columnCount - 1, column))
        }
        function step(rows, columns, modifiers) {
            if (drawing.shape === "" && modifiers & Qt.ShiftModifier && row >= 0)
                drawing.begin(modifiers)
            moveTo(row + rows, column + columns)
            isKeyboard = true
            reveal()
            body.forceActiveFocus(Qt.TabFocusReason)
        }
        function stayInView() {
            const within = (place, start, room, size) =>
                Math.max(Math.round(start / size), Math.min(place, Math.round((start + room) / size) - 1))
            row = within(row, body.contentY, body.height, control.cellHeight)
            column = within(column, body.contentX, body.width, control.cellWidth)
        }
        /// Its cell may have scrolled away, and a diagonal goes on past it, as far as its longer side.
        function reveal() {
            const [rows, columns] = drawing.line
            if (rows.length > 0)
                view.reveal(rows[rows.length - 1], columns[columns.length - 1])
            view.reveal(row, column)
        }
        function openMenu() {
            reveal()
            control.menuRequested(row, column)
        }
    }

    Row {
        spacing: Style.unit
        visible: body.visible

        Button {
            text: qsTr("Line")
            highlighted: control.tool === "line"
            Spoken.role: Accessible.CheckBox
            Spoken.checked: highlighted
            Accessible.description: qsTr("A drag draws a line")
            onClicked: control.tool = highlighted ? "" : "line"
        }
        Button {
            text: qsTr("Box")
            visible: control.grid !== null && control.grid.shiftBoxPermitted()
            highlighted: control.tool === "box"
            Spoken.role: Accessible.CheckBox
            Spoken.checked: highlighted
            Accessible.description: qsTr("A drag draws a box")
            onClicked: control.tool = highlighted ? "" : "box"
        }
    }
    PlainText {
        width: control.leftWidth - 2 * Style.unit
        height: control.topHeight
        visible: body.visible
        text: [control.rowTitle, control.columnTitle].filter(Boolean).join(control.arrow)
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        wrapMode: Text.Wrap
        verticalAlignment: Text.AlignBottom
        bottomPadding: Style.unit
    }
    Label {
        anchors.centerIn: parent
        visible: !body.visible
        text: control.emptyText
        color: Style.secondaryText
    }
    Item {
        x: control.leftWidth
        width: body.width
        height: control.topHeight
        visible: body.visible
        clip: true

        Repeater {
            model: view.columns

            GridHeader {
                readonly property int column: view.placeOf(index, view.column, view.columns)

                header: view.headerOf("topAxis", column)
                x: column * control.cellWidth - body.contentX
                width: control.cellWidth
                height: control.topHeight
                isLit: column === pointer.column
                onActivated: control.headerClicked(header)
                text: !header ? "" : [header.label, header.name === header.label ? "" : header.name].filter(Boolean).join("  ")
                caption {
                    x: control.columnsHaveNames ? (width - caption.height) / 2 : 0
                    y: height - (control.columnsHaveNames ? 2 * Style.unit : caption.height)
                    width: control.columnsHaveNames ? height - 3 * Style.unit : width - 1
                    height: control.cellHeight
                    rotation: control.columnsHaveNames ? -90 : 0
                    horizontalAlignment: control.columnsHaveNames ? Text.AlignLeft : Text.AlignHCenter
                    transformOrigin: Item.TopLeft
                }

                Rectangle {
                    anchors.bottom: parent.bottom
                    anchors.bottomMargin: 1
                    width: parent.width - 1
                    height: 3
                    color: parent.colour
                }
            }
        }
    }
    Item {
        y: control.topHeight
        width: control.leftWidth
        height: body.height
        visible: body.visible
        clip: true

        WheelHandler {
            enabled: body.contentHeight > body.height
            onWheel: body.contentY = Math.max(0, Math.min(body.contentY - event.angleDelta.y / 60 * control.cellHeight,
                                                          body.contentHeight - body.height))
        }
        Repeater {
            model: view.rows

            GridHeader {
                readonly property int row: view.placeOf(index, view.row, view.rows)

                header: view.headerOf("leftAxis", row)
                y: row * control.cellHeight - body.contentY
                width: control.leftWidth
                height: control.cellHeight
                isLit: row === pointer.row
                onActivated: control.headerClicked(header)
                text: header ? header.label : ""
                caption {
                    x: 3 * Style.unit
                    width: width - 4 * Style.unit - extra.width
                    height: height
                }

                Rectangle {
                    width: 3
                    height: parent.height - 1
                    color: parent.colour
                }
                PlainText {
                    id: extra
                    anchors.right: parent.right
                    anchors.rightMargin: 2 * Style.unit
                    anchors.verticalCenter: parent.verticalCenter
                    text: parent.header ? parent.header.extraText : ""
                    font.pixelSize: Style.smallText
                    color: Style.secondaryText
                }
            }
        }
    }
    Flickable {
        id: body

        x: control.leftWidth
        y: control.topHeight
        width: Math.min(parent.width - x - 3 * Style.unit, contentWidth)
        height: Math.min(parent.height - y - info.height - 3 * Style.unit, contentHeight)
        contentWidth: control.columnCount * control.cellWidth
        contentHeight: control.rowCount * control.cellHeight
        visible: control.rowCount > 0 && control.columnCount > 0
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        focus: true
        activeFocusOnTab: true
        onActiveFocusChanged: {
            if (!activeFocus) {
                drawing.shape = ""
                pointer.left = Qt.point(pointer.column, pointer.row)
            } else if (pointer.row < 0) {
                const isBack = pointer.left.y >= 0
                pointer.moveTo(isBack ? pointer.left.y : Math.ceil(body.contentY / control.cellHeight),
                               isBack ? pointer.left.x : Math.ceil(body.contentX / control.cellWidth))
            }
        }
        // The hand scrolls: what comes beneath the mouse is meant, and not a cell that has gone out of view.
        onMovementStarted: {
            pointer.isKeyboard = false
            if (hover.hovered)
                cells.follow(cells.mapFromItem(null, hover.point.scenePosition.x, hover.point.scenePosition.y))
        }
        Accessible.role: Accessible.Table
        Accessible.name: control.rowTitle || qsTr("Matrix")
        Accessible.description: control.grid && pointer.row >= 0 && pointer.column >= 0 && view.builds + view.changes >= 0
            ? info.text + ": " + (pointer.hand && pointer.hand.said || control.grid.textAt(pointer.row, pointer.column)
                                  || (control.grid.valueAt(pointer.row, pointer.column) ? qsTr("on") : qsTr("off")))
              + (drawing.shape !== "" ? ". " + hint.text : "") : ""
        Keys.onUpPressed: pointer.step(-1, 0, event.modifiers)
        Keys.onDownPressed: pointer.step(1, 0, event.modifiers)
        Keys.onLeftPressed: pointer.step(0, -1, event.modifiers)
        Keys.onRightPressed: pointer.step(0, 1, event.modifiers)
        Keys.onSpacePressed: {
            // The keyboard leaves the level of a crosspoint that is about to go.
            body.forceActiveFocus(Qt.TabFocusReason)
            pointer.reveal()
            if (drawing.shape !== "")
                return drawing.finish()
            drawing.begin(Qt.NoModifier)
            if (drawing.shape === "")
                control.click(pointer.row, pointer.column)
        }
        Keys.onEscapePressed: {
            event.accepted = drawing.shape !== ""
            drawing.shape = ""
        }
        Keys.onMenuPressed: pointer.openMenu()
        Keys.onPressed: {
            event.accepted = event.key === Qt.Key_F10 && event.modifiers & Qt.ShiftModifier
            if (event.accepted)
                return pointer.openMenu()
            const hand = pointer.handOf(pointer.cell)
            event.accepted = hand !== null && hand.level.openEntryByKey(event)
            if (event.accepted)
                pointer.reveal()
        }
        // Beside the cells, which would lie under them.
        ScrollBar.vertical: ScrollBar {
            parent: control
            x: body.x + body.width
            y: body.y
            height: body.height
        }
        ScrollBar.horizontal: ScrollBar {
            parent: control
            x: body.x
            y: body.y + body.height
            width: body.width
        }

        Rectangle {
            width: body.contentWidth
            height: body.contentHeight
            color: Style.well
        }
        Rectangle {
            y: pointer.row * control.cellHeight
            width: body.contentWidth
            height: control.cellHeight
            visible: pointer.row >= 0
            color: Style.control
        }
        Rectangle {
            x: pointer.column * control.cellWidth
            width: control.cellWidth
            height: body.contentHeight
            visible: pointer.column >= 0
            color: Style.control
        }
        Repeater {
            model: view.rows
            Rectangle {
                y: (view.row + index + 1) * control.cellHeight - 1
                width: body.contentWidth
                height: 1
                color: view.lineColour(view.row + index)
            }
        }
        Repeater {
            model: view.columns
            Rectangle {
                x: (view.column + index + 1) * control.cellWidth - 1
                width: 1
                height: body.contentHeight
                color: view.lineColour(view.column + index)
            }
        }
        HoverHandler { id: hover }
        Timer { id: pace; interval: 50 }
        MouseArea {
            id: cells
            width: body.contentWidth
            height: body.contentHeight
            hoverEnabled: true
            acceptedButtons: Qt.LeftButton | Qt.RightButton
            preventStealing: drawing.shape !== ""

            /// The press began a line or a box: it is no click, even if that has been given up.
            property bool draws: false
            property bool isFinger: false
            property point pressedCell

            function follow(mouse) {
                const row = Math.floor(mouse.y / control.cellHeight), column = Math.floor(mouse.x / control.cellWidth)
                pointer.moveTo(row, column)
                pointer.beyond = Qt.point(column - pointer.column, row - pointer.row)
            }

            function isInPressedCell() {
                return pressedCell === Qt.point(pointer.column, pointer.row)
            }

            onPressed: {
                body.forceActiveFocus(Qt.MouseFocusReason)
                follow(mouse)
                isFinger = mouse.source === Qt.MouseEventSynthesizedByQt
                pressedCell = Qt.point(pointer.column, pointer.row)
                if (mouse.button === Qt.RightButton) {
                    // The right button's release would set what is being drawn.
                    drawing.shape = ""
                    return control.menuRequested(pointer.row, pointer.column)
                }
                drawing.begin(mouse.modifiers)
                draws = drawing.shape !== ""
            }
            onPositionChanged: {
                follow(mouse)
                if (!pressed || !draws)
                    return
                // Past the edge each move scrolls on, at a pace at which a hand can stop.
                if (!body.contains(mapToItem(body, mouse.x, mouse.y)))
                    pace.running ? pointer.stayInView() : pace.start()
                pointer.reveal()
            }
            onReleased: {
                if (drawing.shape === "")
                    return
                // A tap on a crosspoint's level or mute is meant for that, also while a tool is chosen.
                if (isInPressedCell() && pointer.handOf(pointer.cell)) {
                    drawing.shape = ""
                    draws = false
                } else {
                    drawing.finish()
                }
            }
            onCanceled: drawing.shape = ""
            onClicked: {
                if (mouse.button !== Qt.LeftButton || draws || !isInPressedCell())
                    return
                // A finger comes without having pointed at the cell before.
                const hand = pointer.handOf(pointer.cell)
                if (hand)
                    return hand.tap(mouse.x - hand.x)
                if (control.displaces && doubleClick.running && doubleClick.cell === pressedCell
                    && control.grid.valueAt(pointer.row, pointer.column))
                    return
                doubleClick.cell = pressedCell
                control.click(pointer.row, pointer.column)
                doubleClick.restart()
            }
            onPressAndHold: {
                // A slow click is still a click, but a finger can't point at a cell to read about it.
                mouse.accepted = !draws && (control.hasControls || isFinger)
                if (mouse.accepted && control.hasControls)
                    control.menuRequested(pointer.row, pointer.column)
            }
            onExited: {
                if (!control.activeFocus && !pressed)
                    pointer.row = pointer.column = -1
            }
        }
        MatrixCells {
            id: matrix
            x: view.column * control.cellWidth
            y: view.row * control.cellHeight
            width: view.columns * control.cellWidth
            height: view.rows * control.cellHeight
            grid: control.grid
            cellSize: Qt.size(control.cellWidth, control.cellHeight)
            mutePlace: Qt.rect(control.cellWidth - 1 - 5 * Style.unit, 2, 5 * Style.unit, control.cellHeight - 5)
            showLevels: control.hasControls
            font.pixelSize: Style.smallText
            muteFont { pixelSize: Style.bodyText; weight: Font.Medium }
            background: Style.strongBorder
            textColour: Style.text
            muteColour: Style.control
            litMuteColour: Style.bad
            litTextColour: Style.litText
        }
        Repeater {
            // One for the cell under the pointer; the other stays where it has the keyboard.
            id: hands
            model: control.hasControls ? 2 : 0
            onItemAdded: pointer.handOf(pointer.cell)

            LevelCell {
                width: control.cellWidth - 1
                height: control.cellHeight - 1
                x: cell ? cell.column * control.cellWidth : 0
                y: cell ? cell.row * control.cellHeight : 0
                onPointedAt: {
                    if (!pointer.isKeyboard)
                        pointer.moveTo(cell.row, cell.column)
                }
            }
        }
        Item {
            // Above the cells' own controls, which keep pointers from the area under them.
            width: body.contentWidth
            height: body.contentHeight
            visible: control.hasControls

            PointHandler {
                id: press

                readonly property real way: Math.hypot(point.position.x - point.pressPosition.x,
                                                       point.position.y - point.pressPosition.y)

                acceptedButtons: Qt.LeftButton
                onActiveChanged: {
                    if (active)
                        cells.follow(point.position)
                }
            }
            Timer {
                interval: Qt.styleHints.mousePressAndHoldInterval
                running: control.visible && press.active && press.way < Qt.styleHints.startDragDistance && !cells.pressed
                onTriggered: {
                    const hand = pointer.handOf(pointer.cell)
                    if (hand)
                        hand.letGo()
                    control.menuRequested(pointer.row, pointer.column)
                }
            }
            MouseArea {
                // The second of two quick clicks is not for the mute that the first has brought there.
                x: cells.pressedCell.x * control.cellWidth + matrix.mutePlace.x
                y: cells.pressedCell.y * control.cellHeight
                width: matrix.mutePlace.width
                height: control.cellHeight
                visible: doubleClick.running
            }
            Timer {
                id: doubleClick
                /// Where the first click was.
                property point cell
                interval: Qt.styleHints.mouseDoubleClickInterval
            }
        }
        GridDrawing {
            id: drawing
            grid: control.grid
            place: pointer
            tool: control.tool
            cellWidth: control.cellWidth
            cellHeight: control.cellHeight
            onDrawn: control.offer(model)
        }
        Rectangle {
            x: pointer.column * control.cellWidth
            y: pointer.row * control.cellHeight
            width: control.cellWidth - 1
            height: control.cellHeight - 1
            visible: body.activeFocus && pointer.row >= 0 && drawing.shape === ""
            color: "transparent"
            border.width: 2
            border.color: Style.accent
        }
    }
    // When others change the channels, the next click was meant for what the cells were before.
    UnseenCover {
        id: unseen
        anchors.fill: body

        Connections {
            target: Shell
            function onClosePopups(forOtherChannels) {
                if (forOtherChannels)
                    unseen.cover()
            }
        }
    }
    PlainText {
        id: hint
        anchors { right: parent.right; verticalCenter: info.verticalCenter }
        visible: body.visible
        text: drawing.shape !== "" && !cells.pressed
              ? drawing.shape === "box" ? qsTr("Box: Space sets, Esc gives up") : qsTr("Line: Space sets, Esc gives up")
            : !control.grid || !control.grid.shiftBoxPermitted() ? qsTr("Shift-drag for line assign")
            : Qt.platform.os === "osx" ? qsTr("Shift-drag for line assign\nShift-Cmd-drag for box assign")
            : qsTr("Shift-drag for line assign\nShift-Ctrl-drag for box assign")
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        horizontalAlignment: Text.AlignRight
    }
    PlainText {
        id: info
        anchors { left: parent.left; right: hint.left; bottom: parent.bottom }
        height: 7 * Style.unit
        text: pointer.rowHeader && pointer.columnHeader
              ? [pointer.rowHeader.label + control.arrow + [pointer.columnHeader.label, pointer.columnHeader.name].filter(Boolean).join(": ")
                 + (pointer.rowHeader.available && pointer.columnHeader.available ? "" : qsTr(": Unavailable")),
                 control.grid.remarkAt(pointer.row, pointer.column)].filter(Boolean).join("  \u2013  ")
              : ""
        font.pixelSize: Style.bodyText
        color: Style.secondaryText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
}
