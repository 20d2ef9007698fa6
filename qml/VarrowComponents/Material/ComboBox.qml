import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import QtQuick.Window 2.15
import ".."

T.ComboBox {
    id: control

    /// A narrow box needs its room for the text.
    readonly property real sidePadding: (width < 24 * Style.unit ? 1 : 2) * Style.unit

    /// The beginning of a row's name, as far as it has been typed in the open list.
    property string typed: ""

    /// The same letter again looks for the next row that begins with it.
    function search(letter) {
        const text = typed === letter ? letter : typed + letter, first = highlightedIndex + (text === letter ? 1 : 0)
        for (let place = first; place < first + count; ++place) {
            const row = place % count
            if (!textAt(row).toLowerCase().startsWith(text))
                continue
            typed = text
            while (highlightedIndex !== row)
                highlightedIndex < row ? incrementCurrentIndex() : decrementCurrentIndex()
            return
        }
        // After the end of a name it takes the row.
        if (letter === " ")
            typed = ""
    }

    implicitWidth: 36 * Style.unit
    implicitHeight: Style.touchSize
    topInset: Style.unit
    bottomInset: Style.unit
    leftPadding: sidePadding + Style.unit
    rightPadding: 2 * sidePadding + 4 * Style.unit
    font.pixelSize: Style.bodyText
    // Of an open list what Enter would take.
    Accessible.description: highlightedIndex < 0 ? displayText : textAt(highlightedIndex)

    Keys.onPressed: {
        // While it is closed, each of them would take a value on the way to the one that is meant.
        const moves = [Qt.Key_Up, Qt.Key_Down, Qt.Key_Home, Qt.Key_End].includes(event.key), opens = !down && moves
        const searches = popup.visible && (event.text > " " || event.text === " " && typed !== "")
                         && !(event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
        // The page would show another channel beneath the open list, which would get the value.
        event.accepted = opens || searches || down && [Qt.Key_Left, Qt.Key_Right].includes(event.key)
        if (opens)
            popup.open()
        // A space takes the row that they have reached.
        if (moves)
            typed = ""
        if (searches) {
            search(event.text.toLowerCase())
            typing.restart()
        }
    }
    // A space within a name takes nothing yet.
    Keys.onReleased: event.accepted = event.key === Qt.Key_Space && popup.visible && typed !== ""
    Timer {
        id: typing
        interval: 1000
        onTriggered: control.typed = ""
    }

    contentItem: PlainText {
        text: control.displayText
        font: control.font
        color: control.enabled ? Style.text : Style.disabledText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    indicator: Icon {
        x: control.width - width - control.sidePadding
        y: (control.height - height) / 2
        name: "down"
        color: control.enabled ? Style.secondaryText : Style.disabledText
    }
    background: Rectangle {
        radius: Style.radius
        color: control.down ? Style.well : control.hovered && control.enabled ? Style.controlHovered : Style.control
        border.color: Style.border

        FocusRing { target: control }
    }
    delegate: ItemDelegate {
        width: ListView.view.width
        text: control.textRole ? (modelData || model)[control.textRole] : modelData
        highlighted: control.highlightedIndex === index
        font.weight: control.currentIndex === index ? Font.Medium : Font.Normal
    }
    popup: T.Popup {
        /// Above or below the box, so that a second click on that chooses nothing.
        property real room: control.Window.height

        y: control.height
        width: Math.max(control.width, 24 * Style.unit)
        height: Math.min(contentItem.implicitHeight + 2, room)
        margins: 2 * Style.unit
        padding: 1
        // The press that closes it presses nothing else.
        modal: true
        dim: false
        closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
        onAboutToShow: {
            control.typed = ""
            const top = control.mapToItem(null, 0, 0).y
            room = Math.floor(Math.max(top, control.Window.height - top - control.height) - margins)
        }

        background: Sheet { }
        contentItem: ListView {
            clip: true
            implicitHeight: contentHeight
            model: control.delegateModel
            currentIndex: control.highlightedIndex
            highlightMoveDuration: 0
            boundsBehavior: Flickable.StopAtBounds
            ScrollBar.vertical: ScrollBar { }
        }
    }
}
