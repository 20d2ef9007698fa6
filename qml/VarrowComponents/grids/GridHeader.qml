import QtQuick 2.15

/// The head of a row or a column of a GridControl.
Item {
    id: item

    property QtObject header
    property bool isLit: false
    property alias text: caption.text
    property alias caption: caption
    readonly property color colour: header && header.hasColour ? header.colour : "transparent"

    signal activated()

    visible: header !== null
    opacity: header && header.available ? 1 : 0.4
    Accessible.role: Accessible.Button
    Accessible.name: text
    Accessible.onPressAction: activated()

    Rectangle {
        anchors.fill: parent
        anchors.rightMargin: 1
        anchors.bottomMargin: 1
        color: item.isLit ? Style.controlHovered : Style.panel
    }
    PlainText {
        id: caption
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: Style.smallText - 1
        font.pixelSize: Style.bodyText
        color: Style.text
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    MouseArea {
        anchors.fill: parent
        onClicked: item.activated()
    }
}
