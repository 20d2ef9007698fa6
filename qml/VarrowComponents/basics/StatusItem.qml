import QtQuick 2.15
import QtQuick.Controls 2.15

/// Whether something is as it should be: by a sign and its colour, in words where there is room.
Row {
    id: status

    property string text: ""
    property bool good: false
    /// Nothing is known that could be good or bad.
    property bool unknown: false

    spacing: Style.unit
    Accessible.role: Accessible.StaticText
    Accessible.name: text

    Icon {
        anchors.verticalCenter: parent.verticalCenter
        name: status.unknown ? "dash" : status.good ? "check" : "warning"
        color: status.unknown ? Style.secondaryText : status.good ? Style.good : Style.bad
    }
    Label {
        anchors.verticalCenter: parent.verticalCenter
        text: status.text
        color: status.unknown || status.good ? Style.secondaryText : Style.text
    }
}
