import QtQuick 2.15
import QtQuick.Controls 2.15

/// Says what something is patched to, under its caption; a click is for choosing something else.
Column {
    id: patch

    property string label: ""
    property alias text: button.text
    property bool isAssigned: text !== qsTranslate("QObject", "Unassigned")
    /// What a screen reader calls it, where the caption says too little.
    property string name: label

    signal clicked()

    Label {
        height: 4 * Style.unit
        topPadding: Style.unit - 1
        visible: patch.label !== ""
        text: patch.label
        font.pixelSize: Style.smallText
        color: Style.secondaryText
    }
    Button {
        id: button
        width: patch.width
        rightPadding: 8 * Style.unit
        Accessible.name: patch.name
        Accessible.description: text
        onClicked: patch.clicked()

        contentItem: Label {
            text: button.text
            color: patch.isAssigned ? Style.text : Style.secondaryText
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
        Icon {
            anchors { right: parent.right; rightMargin: 2 * Style.unit; verticalCenter: parent.verticalCenter }
            name: "right"
            color: Style.secondaryText
        }
    }
}
