import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0

/// A line over a page that says what holds for all of it.
Pane {
    id: banner

    property string text: ""
    property string sign: "info"
    property color colour: Style.secondaryText
    property bool canBeClosed: false

    signal closed()

    implicitHeight: Style.touchSize
    verticalPadding: 0
    Spoken.role: Accessible.Notification
    Accessible.name: text

    background: Rectangle {
        radius: Style.radius + 2
        color: banner.sign === "warning" ? Qt.tint(Style.panel, Style.faded(banner.colour, 0.15)) : Style.panel
        border.width: banner.sign === "warning" ? 1 : 0
        border.color: banner.colour
    }

    Icon {
        anchors.verticalCenter: parent.verticalCenter
        name: banner.sign
        color: banner.colour
    }
    Label {
        x: 6 * Style.unit
        anchors.verticalCenter: parent.verticalCenter
        text: banner.text
        color: banner.sign === "warning" ? Style.text : banner.colour
    }
    IconButton {
        anchors.right: parent.right
        visible: banner.canBeClosed
        icon.name: "close"
        text: qsTr("Close")
        onClicked: banner.closed()
    }
}
