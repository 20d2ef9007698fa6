import QtQuick 2.15
import QtQuick.Controls 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// What goes where, as a matrix. A click sets a cell; a drag with Shift sets a line of them, with Shift and Ctrl a box.
FocusScope {
    id: control

    property QtObject grid: null
    /// Shows the cells' levels and mutes in place of their colours.
    property bool showControls: false
    property string rowTitle: ""
    property string columnTitle: ""
    /// What a drag draws when no key is held, for touch screens: "", "line" or "box".
    property string tool: ""

    readonly property int rowCount: grid ? grid.leftAxis.count : 0
    readonly property int columnCount: grid ? grid.topAxis.count : 0
    readonly property bool hasControls: showControls && grid !== null && grid.allowControls
    readonly property int cellHeight: 7 * Style.unit
    readonly property int cellWidth: (hasControls ? 16 : 7) * Style.unit
    readonly property int leftWidth: 52 * Style.unit
    readonly property int topHeight: 28 * Style.unit

    signal headerClicked(QtObject header)
    signal picker(QtObject model)
    signal menuRequested(int row, int column)

    function click(row, column) {
        if (grid.clicked(row, column))
            offer(grid.clickedGridSelection(row, column))
    }
    function offer(model) {
        if (model)
            picker(model)
    }

    onVisibleChanged: if (grid) grid.showing = visible
    onGridChanged: if (grid) grid.showing = visible

    QtObject {
        id: pointer
        property int row: -1
        property int column: -1
        readonly property QtObject rowHeader: control.grid && row >= 0 ? control.grid.leftAxis.get(row) : null
        readonly property QtObject columnHeader: control.grid && column >= 0 ? control.grid.topAxis.get(column) : null

        function moveTo(row, column) {
            pointer.row = Math.max(0, Math.min(control.rowCount - 1, row))
            pointer.column = Math.max(0, Math.min(control.columnCount - 1, column))
        }
        /// For the keyboard, whose cell may have scrolled away.
        function step(rows, columns) {
            moveTo(row + rows, column + columns)
            const x = column * control.cellWidth, y = row * control.cellHeight
            body.contentX = Math.max(x + control.cellWidth - body.width, Math.min(x, body.contentX))
            body.contentY = Math.max(y + control.cellHeight - body.height, Math.min(y, body.contentY))
        }
    }

    /// The line or box that is being drawn, from the cell where it began.
    QtObject {
        id: drawing
        property string shape: ""
        property int row
        property int column
        readonly property int rowSteps: pointer.row - row
        readonly property int columnSteps: pointer.column - column
        readonly property var box: [Math.min(row, pointer.row), Math.min(column, pointer.column),
                                    Math.abs(rowSteps) + 1, Math.abs(columnSteps) + 1]
        /// [rows, columns] of a line along a row, a column or a diagonal.
        readonly property var line: shape === "line" ? lineTo(rowSteps, columnSteps) : [[], []]
        readonly property int colour: shape === "line" ? control.grid.getLineColour(line[0], line[1])
                                    : shape === "box" ? control.grid.getBoxColour(...box) : 0

        function lineTo(rowSteps, columnSteps) {
            const rows = Math.abs(rowSteps), columns = Math.abs(columnSteps)
            const downwards = columns >= 2.414 * rows ? 0 : Math.sign(rowSteps)
            const sideways = columns < 0.414 * rows ? 0 : Math.sign(columnSteps)
            const line = [[], []]
            for (let step = 0; step <= Math.max(rows, columns); ++step) {
                const cell = [row + step * downwards, column + step * sideways]
                const isOutside = cell[0] < 0 || cell[0] >= control.rowCount
                                  || cell[1] < 0 || cell[1] >= control.columnCount
                if (isOutside || control.grid.shiftLineForbidRowDupes() && line[0].includes(cell[0])
                    || control.grid.shiftLineForbidColumnDupes() && line[1].includes(cell[1]))
                    continue
                line[0].push(cell[0])
                line[1].push(cell[1])
            }
            return line
        }
        function begin(shape) {
            row = pointer.row
            column = pointer.column
            drawing.shape = shape
        }
        function finish() {
            const drawn = shape, cells = drawn === "line" ? line : box
            shape = ""
            control.offer(drawn === "line" ? control.grid.shiftLineClick(cells[0], cells[1])
                                           : control.grid.shiftBoxClick(...cells))
        }
    }

    component Header: Item {
        property QtObject header
        property bool isLit: false
        property alias text: caption.text
        property alias caption: caption

        opacity: header && header.available ? 1 : 0.4

        Rectangle {
            anchors.fill: parent
            anchors.rightMargin: 1
            anchors.bottomMargin: 1
            color: parent.isLit ? Style.controlHovered : Style.panel
        }
        Text {
            id: caption
            font.pixelSize: Style.bodyText
            color: Style.text
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
        MouseArea {
            anchors.fill: parent
            onClicked: control.headerClicked(parent.header)
        }
        Accessible.role: Accessible.Button
        Accessible.name: text
        Accessible.onPressAction: control.headerClicked(header)
    }

    Text {
        width: control.leftWidth - 2 * Style.unit
        height: control.topHeight
        text: control.rowTitle + (control.rowTitle && control.columnTitle ? "  \u2192  " : "") + control.columnTitle
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        wrapMode: Text.Wrap
        verticalAlignment: Text.AlignBottom
        bottomPadding: Style.unit
    }
    ListView {
        x: control.leftWidth
        width: body.width
        height: control.topHeight
        orientation: ListView.Horizontal
        interactive: false
        clip: true
        contentX: body.contentX
        model: control.grid ? control.grid.topAxis : null

        delegate: Header {
            header: qtObject
            width: control.cellWidth
            height: control.topHeight
            isLit: index === pointer.column
            text: qtObject.name === "" || qtObject.name === qtObject.label ? qtObject.label
                                                                           : qtObject.label + "  " + qtObject.name
            caption {
                x: (width - caption.height) / 2
                y: height - 2 * Style.unit
                width: height - 3 * Style.unit
                height: control.cellHeight
                rotation: -90
                transformOrigin: Item.TopLeft
            }

            Rectangle {
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 1
                width: parent.width - 1
                height: 3
                visible: qtObject.hasColour
                color: qtObject.colour
            }
        }
    }
    ListView {
        y: control.topHeight
        width: control.leftWidth
        height: body.height
        interactive: false
        clip: true
        contentY: body.contentY
        model: control.grid ? control.grid.leftAxis : null

        delegate: Header {
            header: qtObject
            width: control.leftWidth
            height: control.cellHeight
            isLit: index === pointer.row
            text: qtObject.label
            caption {
                x: 3 * Style.unit
                width: width - 4 * Style.unit - extra.width
                height: height
            }

            Rectangle {
                width: 3
                height: parent.height - 1
                visible: qtObject.hasColour
                color: qtObject.colour
            }
            Text {
                id: extra
                anchors.right: parent.right
                anchors.rightMargin: 2 * Style.unit
                anchors.verticalCenter: parent.verticalCenter
                text: qtObject.extraText
                font.pixelSize: Style.smallText
                color: Style.secondaryText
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
        boundsBehavior: Flickable.StopAtBounds
        clip: true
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
            model: control.rowCount
            Rectangle {
                y: (index + 1) * control.cellHeight - 1
                width: body.contentWidth
                height: 1
                color: Style.panel
            }
        }
        Repeater {
            model: control.columnCount
            Rectangle {
                x: (index + 1) * control.cellWidth - 1
                width: 1
                height: body.contentHeight
                color: Style.panel
            }
        }
        MouseArea {
            width: body.contentWidth
            height: body.contentHeight
            hoverEnabled: true
            acceptedButtons: Qt.LeftButton | Qt.RightButton
            preventStealing: drawing.shape !== ""

            function follow(mouse) {
                pointer.moveTo(Math.floor(mouse.y / control.cellHeight), Math.floor(mouse.x / control.cellWidth))
            }

            onPressed: {
                control.forceActiveFocus(Qt.MouseFocusReason)
                follow(mouse)
                if (mouse.button === Qt.RightButton)
                    return control.menuRequested(pointer.row, pointer.column)
                const isBox = control.tool === "box" || mouse.modifiers & Qt.ShiftModifier
                                                        && mouse.modifiers & Qt.ControlModifier
                if (isBox && control.grid.shiftBoxPermitted())
                    drawing.begin("box")
                else if (control.tool === "line" || mouse.modifiers & Qt.ShiftModifier)
                    drawing.begin("line")
            }
            onPositionChanged: follow(mouse)
            onReleased: if (drawing.shape !== "") drawing.finish()
            onCanceled: drawing.shape = ""
            onClicked: {
                if (mouse.button === Qt.LeftButton && control.tool === "" && !(mouse.modifiers & Qt.ShiftModifier))
                    control.click(pointer.row, pointer.column)
            }
            onPressAndHold: {
                if (drawing.shape === "")
                    control.menuRequested(pointer.row, pointer.column)
            }
            onExited: {
                if (!control.activeFocus)
                    pointer.row = pointer.column = -1
            }
        }
        Repeater {
            model: control.grid ? control.grid.cells : []

            Loader {
                readonly property QtObject cell: modelData

                active: cell.displayed
                x: cell.column * control.cellWidth
                y: cell.row * control.cellHeight
                sourceComponent: control.hasControls && cell.faderDriver ? levelCell : plainCell
            }
        }
        Repeater {
            model: drawing.line[0].length

            Rectangle {
                x: drawing.line[1][index] * control.cellWidth
                y: drawing.line[0][index] * control.cellHeight
                width: control.cellWidth - 1
                height: control.cellHeight - 1
                color: "transparent"
                border.width: 2
                border.color: outline.border.color
            }
        }
        Rectangle {
            id: outline
            visible: drawing.shape === "box"
            x: drawing.box[1] * control.cellWidth
            y: drawing.box[0] * control.cellHeight
            width: drawing.box[3] * control.cellWidth - 1
            height: drawing.box[2] * control.cellHeight - 1
            color: "transparent"
            border.width: 2
            border.color: [Style.litText, Style.text, Style.strongBorder][drawing.colour]
        }
        Rectangle {
            x: pointer.column * control.cellWidth
            y: pointer.row * control.cellHeight
            width: control.cellWidth - 1
            height: control.cellHeight - 1
            visible: control.activeFocus && pointer.row >= 0 && drawing.shape === ""
            color: "transparent"
            border.width: 2
            border.color: Style.accent
        }
    }
    Text {
        id: info
        anchors.bottom: parent.bottom
        width: parent.width
        height: 7 * Style.unit
        text: pointer.rowHeader && pointer.columnHeader
              ? [pointer.rowHeader.label, pointer.columnHeader.label, pointer.columnHeader.name].filter(Boolean).join("   ")
              : ""
        font.pixelSize: Style.bodyText
        color: Style.secondaryText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }

    Component {
        id: plainCell
        Rectangle {
            width: control.cellWidth - 1
            height: control.cellHeight - 1
            color: cell.colour

            Text {
                anchors.centerIn: parent
                visible: control.grid.showText
                text: cell.text
                font.pixelSize: Style.smallText
                color: cell.textColour
            }
        }
    }
    Component {
        id: levelCell
        Rectangle {
            width: control.cellWidth - 1
            height: control.cellHeight - 1
            color: Style.control

            ValueControl {
                id: level
                width: 10 * Style.unit
                height: parent.height
                driver: cell.faderDriver
                format: "dB"

                Text {
                    anchors.fill: parent
                    text: level.texts[0]
                    font.pixelSize: Style.smallText
                    color: Style.text
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
            }
            ToggleSwitch {
                anchors.right: parent.right
                width: 5 * Style.unit
                height: parent.height
                topInset: 2
                bottomInset: 2
                horizontalPadding: 0
                driver: cell.muteSwitchDriver
                colour: Style.bad
                text: "M"
                focusPolicy: Qt.NoFocus
            }
        }
    }

    activeFocusOnTab: true
    onActiveFocusChanged: {
        if (activeFocus && pointer.row < 0)
            pointer.moveTo(0, 0)
    }
    Accessible.role: Accessible.Table
    Accessible.name: rowTitle
    Accessible.description: grid && pointer.row >= 0 && pointer.column >= 0
        ? info.text + ": " + (grid.textAt(pointer.row, pointer.column)
                              || (grid.valueAt(pointer.row, pointer.column) ? qsTr("on") : qsTr("off"))) : ""
    Keys.onUpPressed: pointer.step(-1, 0)
    Keys.onDownPressed: pointer.step(1, 0)
    Keys.onLeftPressed: pointer.step(0, -1)
    Keys.onRightPressed: pointer.step(0, 1)
    Keys.onSpacePressed: click(pointer.row, pointer.column)
}
