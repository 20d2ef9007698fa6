import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// A controller in the list: what it is called and, under that, how it fares.
ItemDelegate {
    id: row

    /// Of its slot; empty for the unit's own controls.
    property string number: ""
    property string note: ""
    property color noteColour: Style.secondaryText
    property bool isVacant: false

    height: note === "" ? Style.touchSize : 13 * Style.unit
    focusPolicy: Qt.StrongFocus
    Accessible.name: number === "" ? text : qsTr("Slot %1").arg(number)
    Accessible.description: text + " " + note

    FocusRing { target: row }
    contentItem: Item {
        Label {
            anchors.verticalCenter: parent.verticalCenter
            width: 4 * Style.unit
            text: row.number
            color: Style.secondaryText
            horizontalAlignment: Text.AlignRight
        }
        Column {
            anchors.verticalCenter: parent.verticalCenter
            x: row.number === "" ? 0 : 7 * Style.unit
            width: parent.width - x

            Label {
                width: parent.width
                text: row.text
                color: row.isVacant ? Style.secondaryText : Style.text
                elide: Text.ElideMiddle
            }
            Label {
                visible: text !== ""
                text: row.note
                font.pixelSize: Style.smallText
                color: row.noteColour
            }
        }
    }
}
