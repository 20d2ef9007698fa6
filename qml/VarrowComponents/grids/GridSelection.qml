import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0

/// One page of a picker: a grid of buttons. Where several can be chosen, boxes select a row or the whole page.
FocusScope {
    id: page

    property QtObject grid: null
    property bool single: true
    /// Of the button under the pointer, or under the cursor of the keyboard.
    readonly property string info: hovered ? hovered.hoveredInfoString
                                 : rows.activeFocus && rows.current ? rows.current.hoveredInfoString : ""

    property QtObject hovered: null
    property alias cursor: rows.cursor
    readonly property real boxSize: single || !grid ? 0 : grid.itemHeight
    /// Names and fingers use what room there is beside the cells.
    readonly property real cellWidth: !grid ? 0 : Math.max(grid.itemWidth, Math.min(2 * grid.itemWidth,
                                      Math.floor((width - boxSize - 3 * Style.unit) / grid.columns)))

    signal chosen(QtObject item)

    function itemsOf(row) {
        const items = []
        for (let place = row * grid.columns; place < Math.min((row + 1) * grid.columns, grid.items.count); ++place)
            items.push(grid.items.get(place))
        return items.filter(item => item.visible && item.selectable)
    }
    function allItems() {
        return Array.from({ length: grid.rows }, (none, row) => itemsOf(row)).reduce((all, items) => all.concat(items), [])
    }
    function stateOf(items) {
        const selected = items.filter(item => item.selected).length
        return selected === 0 ? Qt.Unchecked : selected === items.length ? Qt.Checked : Qt.PartiallyChecked
    }
    function toggle(items) {
        const select = stateOf(items) !== Qt.Checked
        items.forEach(item => item.selected = select)
    }
    function activate(item) {
        if (!item || !item.visible || !item.selectable)
            return
        if (single)
            chosen(item)
        else
            item.selected = !item.selected
    }

    // The keyboard begins where the choice stands. Where Enter would choose at once and nothing is chosen yet, it waits for
    // an arrow: it may be one Enter too many on what has opened the picker.
    onGridChanged: {
        hovered = null
        const items = grid ? grid.items.toVarArray() : []
        const chosen = items.findIndex(item => single ? item.highlighted : item.selected)
        rows.cursor = chosen >= 0 || single ? chosen : items.findIndex(item => item.visible)
        Qt.callLater(rows.showCursor)
    }

    FocusRing { visible: rows.activeFocus && rows.cursor < 0 }
    CheckBox {
        visible: !page.single && page.grid !== null && page.grid.rows > 0
        x: Math.round((page.boxSize - indicator.width) / 2)
        height: page.boxSize
        padding: 0
        text: qsTr("All")
        checkState: visible ? page.stateOf(page.allItems()) : Qt.Unchecked
        nextCheckState: () => checkState
        onClicked: page.toggle(page.allItems())
    }
    ListView {
        id: rows

        /// The keyboard's place among all items, or -1. A list would forget its own whenever it gets other rows.
        property int cursor: -1
        readonly property QtObject current: page.grid ? page.grid.items.get(cursor) : null

        /// To the nearest cell that way. What is hidden, such as the right half of a pair, is passed over.
        function move(right, down) {
            const columns = page.grid.columns, from = cursor
            let nearest = Infinity
            // A pointer that rests there says nothing any more.
            page.hovered = null
            if (from < 0)
                cursor = page.grid.items.toVarArray().findIndex(item => item.visible)
            else page.grid.items.toVarArray().forEach((item, place) => {
                const across = place % columns - from % columns
                const along = Math.floor(place / columns) - Math.floor(from / columns)
                const distance = right ? across * right : along * down * columns + Math.abs(across)
                if (item.visible && (right ? along === 0 : along * down > 0) && distance > 0 && distance < nearest) {
                    nearest = distance
                    cursor = place
                }
            })
            showCursor()
        }
        function showCursor() {
            if (page.grid)
                positionViewAtIndex(Math.floor(cursor / page.grid.columns), ListView.Contain)
        }

        anchors.fill: parent
        anchors.topMargin: page.boxSize
        focus: true
        clip: true
        model: page.grid ? page.grid.rows : 0
        boundsBehavior: Flickable.StopAtBounds
        flickableDirection: Flickable.AutoFlickIfNeeded
        contentWidth: page.grid ? page.boxSize + page.grid.columns * page.cellWidth : 0
        currentIndex: -1
        activeFocusOnTab: true
        Accessible.role: Accessible.Table
        Accessible.name: page.grid && page.grid.title || page.Accessible.name
        Accessible.description: !current ? ""
                              : (page.single ? current.highlighted : current.selected) ? qsTr("%1, chosen").arg(current.text)
                              : current.text
        Keys.onLeftPressed: move(-1, 0)
        Keys.onRightPressed: move(1, 0)
        Keys.onUpPressed: move(0, -1)
        Keys.onDownPressed: move(0, 1)
        Keys.onSpacePressed: page.activate(current)
        // Where several can be chosen Enter ends the choice.
        Keys.onReturnPressed: page.single ? page.activate(current) : event.accepted = false
        Keys.onEnterPressed: page.single ? page.activate(current) : event.accepted = false
        ScrollBar.vertical: ScrollBar { }

        delegate: Row {
            id: row

            readonly property int number: index

            CheckBox {
                visible: !page.single
                width: page.boxSize
                height: page.boxSize
                padding: 0
                focusPolicy: Qt.NoFocus
                checkState: visible ? page.stateOf(page.itemsOf(row.number)) : Qt.Unchecked
                nextCheckState: () => checkState
                Accessible.name: qsTr("Row %1").arg(row.number + 1)
                onClicked: page.toggle(page.itemsOf(row.number))
            }
            Repeater {
                model: page.grid.columns

                T.AbstractButton {
                    id: cell

                    readonly property int place: row.number * page.grid.columns + index
                    readonly property QtObject item: page.grid.items.get(place)
                    readonly property bool isLit: item !== null && (page.single ? item.highlighted : item.selected)
                    readonly property bool isCursor: rows.activeFocus && rows.cursor === place

                    width: page.cellWidth
                    height: page.grid.itemHeight
                    // Hidden items keep their places. What can't be chosen still tells the pointer why.
                    opacity: item !== null && item.visible ? 1 : 0
                    enabled: opacity > 0
                    Accessible.ignored: opacity === 0
                    focusPolicy: Qt.NoFocus
                    text: item ? item.text : ""
                    Accessible.name: text
                    Spoken.role: page.single ? Accessible.RadioButton : Accessible.CheckBox
                    Spoken.checked: isLit
                    onClicked: {
                        rows.cursor = place
                        page.activate(item)
                    }
                    onHoveredChanged: page.hovered = hovered ? item : null
                    onPressAndHold: page.hovered = item

                    contentItem: PlainText {
                        text: cell.text
                        // Beside the stripe of a colour.
                        leftPadding: cell.item && cell.item.hasBorderColour ? 2 * Style.unit + 2 : Style.unit
                        rightPadding: Style.unit
                        horizontalAlignment: Text.AlignHCenter
                        verticalAlignment: Text.AlignVCenter
                        font.pixelSize: Style.bodyText
                        minimumPixelSize: cell.item ? cell.item.minimumPixelSize : Style.smallText
                        fontSizeMode: page.grid.elideLabels ? Text.HorizontalFit : Text.Fit
                        // A long name's end tells the halves of a pair apart.
                        elide: page.grid.elideLabels ? Text.ElideMiddle : Text.ElideNone
                        wrapMode: page.grid.elideLabels ? Text.NoWrap : Text.Wrap
                        color: cell.isLit ? Style.litText
                             : !cell.enabled || !cell.item.selectable ? Style.disabledText
                             : cell.item.dimmedText ? Style.secondaryText : Style.text
                    }
                    background: Item {
                        Rectangle {
                            anchors.fill: parent
                            anchors.margins: 2
                            radius: Style.radius - 1
                            color: cell.isLit ? Style.accent : cell.down ? Style.well
                                 : cell.hovered ? Style.controlHovered : Style.control
                            border.color: Style.border

                            Rectangle {
                                // The colour of a channel; a frame would look like a state.
                                visible: cell.item !== null && cell.item.hasBorderColour
                                x: 1
                                y: 1
                                width: Style.unit
                                height: parent.height - 2
                                radius: Style.radius - 2
                                color: visible ? cell.item.borderColour : "transparent"
                            }
                        }
                        FocusRing {
                            anchors.margins: 0
                            visible: cell.isCursor
                        }
                    }
                }
            }
        }
    }
    Label {
        anchors.centerIn: parent
        width: parent.width - 2 * Style.largeSpacing
        visible: page.grid !== null && page.grid.rows === 0
        text: page.grid ? page.grid.emptyInfoString : ""
        color: Style.secondaryText
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
    }
}
