import QtQuick 2.15
import QtQuick.Controls 2.15

/// A part of a page that belongs together, under its title. `tools` stand at the right of the title.
Pane {
    id: panel

    property string title: ""
    property alias tools: toolRow.data

    topPadding: header.visible ? header.height : padding
    Accessible.name: title

    Item {
        id: header
        parent: panel
        visible: panel.title !== "" || toolRow.children.length > 0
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
