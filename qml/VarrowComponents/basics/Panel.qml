import QtQuick 2.15
import QtQuick.Controls 2.15

/// A part of a page that belongs together, under its title. `tools` stand at the right of the title.
Pane {
    id: panel

    property string title: ""
    property alias tools: toolRow.data
    readonly property bool hasHeader: title !== "" || toolRow.children.length > 0

    // Also while the page is hidden: a list that was scrolled to its end would come back elsewhere.
    topPadding: hasHeader ? header.height : padding
    Accessible.name: title

    Item {
        id: header
        parent: panel
        visible: panel.hasHeader
        width: parent.width
        height: Style.touchSize + Style.unit

        Label {
            anchors.left: parent.left
            anchors.leftMargin: Style.panelGap
            anchors.right: toolRow.left
            anchors.rightMargin: Style.smallSpacing
            anchors.verticalCenter: parent.verticalCenter
            text: panel.title
            font.pixelSize: Style.valueText
            font.weight: Font.Medium
            elide: Text.ElideRight
        }
        Row {
            id: toolRow
            anchors.right: parent.right
            anchors.rightMargin: Style.panelGap
            anchors.verticalCenter: parent.verticalCenter
            spacing: Style.smallSpacing
        }
    }
}
