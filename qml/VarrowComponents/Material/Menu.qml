import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Menu {
    id: control

    readonly property Connections closing: Connections {
        target: Shell
        function onClosePopups() { control.close() }
    }

    implicitWidth: Math.max(50 * Style.unit, contentWidth + leftPadding + rightPadding)
    implicitHeight: contentHeight + topPadding + bottomPadding
    margins: Style.unit
    verticalPadding: Style.unit
    horizontalPadding: 1
    // The press that closes it presses nothing else, and what it is about stays beside it.
    modal: true
    dim: false

    delegate: MenuItem { }
    background: Sheet { }
    contentItem: ListView {
        implicitHeight: contentHeight
        model: control.contentModel
        currentIndex: control.currentIndex
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        ScrollBar.vertical: ScrollBar { }
    }
    T.Overlay.modal: Rectangle { color: Style.cover }
}
