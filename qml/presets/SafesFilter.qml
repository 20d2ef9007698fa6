import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// One grid of the recall scope. Its headings stay while the cells move; only what shows exists.
FocusScope {
    id: view

    property QtObject grid
    /// The cell that the keyboard acts on.
    property point cursor: Qt.point(0, 0)
    /// More lately than the pointer, which may only rest there.
    property bool usesKeys: false
    /// The cell under the pointer, or else the keyboard's; -1 for none.
    readonly property point lit: !usesKeys && pointer.containsMouse && pointer.isOnCell ? pointer.cell
                               : activeFocus ? cursor : Qt.point(-1, -1)
    // Asks for the totals, too: other headings come to stand there when one opens or closes.
    readonly property string hint: lit.x < 0 || lit.x >= grid.xAxisNodesTotalVisible
                                   || lit.y >= grid.yAxisNodesTotalVisible ? ""
        : grid.yAxisNodes.labelOneLineAt(lit.y) + "      " + grid.xAxisNodes.labelOneLineAt(lit.x)

    readonly property real cellSize: 37 * Style.unit / 4
    readonly property real headingLength: 42 * Style.unit

    function moveCursor(x, y) {
        cursor = Qt.point(Math.max(0, Math.min(grid.xAxisNodesTotalVisible - 1, x)),
                          Math.max(0, Math.min(grid.yAxisNodesTotalVisible - 1, y)))
    }
    function revealCursor() {
        const reveal = (offset, size, place) => Math.max((place + 1) * cellSize - size, Math.min(offset, place * cellSize))
        cells.contentX = reveal(cells.contentX, cells.width, cursor.x)
        cells.contentY = reveal(cells.contentY, cells.height, cursor.y)
    }

    component Heading: AbstractButton {
        id: heading

        /// The roles of an axis.
        property var node
        property bool isLit

        width: view.headingLength
        height: view.cellSize
        text: node.labelOneLine
        focusPolicy: Qt.NoFocus

        background: Rectangle {
            radius: Style.radius
            color: heading.isLit || heading.hovered && !heading.node.isLeaf ? Style.control : "transparent"
        }
        Icon {
            id: arrow
            x: Style.unit + 2.5 * Style.unit * heading.node.depth
            anchors.verticalCenter: parent.verticalCenter
            visible: !heading.node.isLeaf
            name: heading.node.childrenVisible ? "down" : "right"
            color: Style.secondaryText
        }
        Label {
            anchors.fill: parent
            anchors.leftMargin: arrow.x + (heading.node.isLeaf ? 2.5 : 5) * Style.unit
            text: heading.node.label
            font.weight: heading.node.isLeaf ? Font.Normal : Font.Medium
            color: heading.isLit || !heading.node.isLeaf ? Style.text : Style.secondaryText
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
    }

    activeFocusOnTab: true
    onActiveFocusChanged: usesKeys = activeFocus
    Accessible.role: Accessible.Table
    Accessible.name: qsTr("Boxes of %1").arg(grid.label)
    // The root's status is read because it changes with every box.
    Accessible.description: hint === "" || grid.rootCellStatus < 0 ? ""
        : hint + ": " + [qsTr("ticked"), qsTr("not ticked"), qsTr("partly ticked")][grid.statusAt(lit.x, lit.y)]
    Keys.onPressed: {
        usesKeys = true
        const step = { [Qt.Key_Left]: [-1, 0], [Qt.Key_Right]: [1, 0], [Qt.Key_Up]: [0, -1], [Qt.Key_Down]: [0, 1] }[event.key]
        if (step)
            moveCursor(cursor.x + step[0], cursor.y + step[1])
        else if (event.key === Qt.Key_Space)
            grid.clickAt(cursor.x, cursor.y)
        else if (event.key === Qt.Key_R)
            grid.toggleOpenY(cursor.y)
        else if (event.key === Qt.Key_C)
            grid.toggleOpenX(cursor.x)
        else
            return
        revealCursor()
        event.accepted = true
    }

    Connections {
        target: view.grid
        function onAxisNodesTotalVisibleChanged() {
            view.moveCursor(view.cursor.x, view.cursor.y)
            cells.contentX = Math.max(0, Math.min(cells.contentX, cells.contentWidth - cells.width))
            cells.contentY = Math.max(0, Math.min(cells.contentY, cells.contentHeight - cells.height))
        }
    }

    Label {
        width: view.headingLength - Style.smallSpacing
        text: qsTr("A recall brings back all that is ticked, also limiters, crossovers and mutes of alarms. The rest stays as it is.")
              + (view.activeFocus ? "\n\n" + qsTr("Space ticks. R opens or closes the row, C the column.") : "")
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        wrapMode: Text.Wrap
    }
    Item {
        x: cells.x
        width: cells.width
        height: view.headingLength
        clip: true

        Row {
            x: -cells.contentX

            Repeater {
                model: view.grid.xAxisNodes

                Item {
                    width: view.cellSize
                    height: view.headingLength

                    Heading {
                        anchors.centerIn: parent
                        rotation: -90
                        node: model
                        isLit: index === view.lit.x
                        onClicked: view.grid.toggleOpenX(index)
                    }
                }
            }
        }
    }
    Item {
        y: cells.y
        width: view.headingLength
        height: cells.height
        clip: true

        WheelHandler {
            onWheel: cells.contentY = Math.max(0, Math.min(cells.contentY - event.angleDelta.y / 60 * view.cellSize,
                                                           cells.contentHeight - cells.height))
        }
        Column {
            y: -cells.contentY

            Repeater {
                model: view.grid.yAxisNodes

                Heading {
                    node: model
                    isLit: index === view.lit.y
                    onClicked: view.grid.toggleOpenY(index)
                }
            }
        }
    }
    TableView {
        id: cells
        anchors.fill: parent
        anchors.leftMargin: view.headingLength
        anchors.topMargin: view.headingLength
        anchors.rightMargin: upDown.width
        anchors.bottomMargin: sideways.height
        contentWidth: view.grid.xAxisNodesTotalVisible * view.cellSize
        contentHeight: view.grid.yAxisNodesTotalVisible * view.cellSize
        columnWidthProvider: () => view.cellSize
        rowHeightProvider: () => view.cellSize
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        model: view.grid.cells
        // Beside the cells, so that they cover none.
        ScrollBar.horizontal: ScrollBar {
            id: sideways
            parent: view
            anchors { left: cells.left; right: cells.right; bottom: parent.bottom }
        }
        ScrollBar.vertical: ScrollBar {
            id: upDown
            parent: view
            anchors { top: cells.top; bottom: cells.bottom; right: parent.right }
        }
        // What the wheel brings beneath the mouse is pointed at.
        onMovementStarted: view.usesKeys = false
        onMovementEnded: {
            if (!systemManager.controlKeyDown)
                return
            contentX = Math.floor(contentX / view.cellSize) * view.cellSize
            contentY = Math.floor(contentY / view.cellSize) * view.cellSize
        }

        delegate: Item {
            TriStateBox {
                x: Math.round((view.cellSize - width) / 2)
                y: x
                status: cellStatus
            }
        }

        MouseArea {
            id: pointer

            readonly property point cell: cellAt(mouseX, mouseY)
            readonly property bool isOnCell: mouseX >= 0 && mouseX < width && mouseY >= 0 && mouseY < height

            property point pressedCell

            function cellAt(x, y) {
                return Qt.point(Math.floor(x / view.cellSize), Math.floor(y / view.cellSize))
            }

            width: cells.contentWidth
            height: cells.contentHeight
            hoverEnabled: true
            onPositionChanged: view.usesKeys = false
            onPressed: {
                view.forceActiveFocus(Qt.MouseFocusReason)
                view.usesKeys = false
                pressedCell = cellAt(mouse.x, mouse.y)
            }
            onClicked: {
                // A finger that wanted to scroll, where there is no more to show.
                if (cell !== pressedCell)
                    return
                view.cursor = cell
                view.grid.clickAt(cell.x, cell.y)
            }

            Rectangle {
                visible: view.lit.x >= 0
                x: view.lit.x * view.cellSize
                width: view.cellSize
                height: parent.height
                color: Style.control
            }
            Rectangle {
                visible: view.lit.y >= 0
                y: view.lit.y * view.cellSize
                width: parent.width
                height: view.cellSize
                color: Style.control
            }
            Item {
                x: view.cursor.x * view.cellSize
                y: view.cursor.y * view.cellSize
                width: view.cellSize
                height: width

                FocusRing { target: view; anchors.margins: 3 }
            }
        }
    }
}
