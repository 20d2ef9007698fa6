import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.TabBar {
    id: control

    implicitWidth: contentWidth
    implicitHeight: Style.touchSize

    contentItem: ListView {
        model: control.contentModel
        currentIndex: control.currentIndex
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        highlightMoveDuration: 0
    }
    background: Rectangle {
        y: control.height - height
        height: 1
        color: Style.border
    }
}
