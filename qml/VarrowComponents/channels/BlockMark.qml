import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T

/// Two letters among BlockMarks that are lit while their block is in use, and open it.
T.AbstractButton {
    id: mark

    property string key
    property string name
    /// A second line.
    property string note: ""
    /// Null while the channel does not have the block.
    property QtObject bypass: null
    readonly property bool isLit: bypass !== null && !bypass.value

    width: Math.floor((parent.width + parent.spacing) / parent.columns) - parent.spacing
    height: 6 * Style.unit
    Accessible.name: name
    Accessible.description: isLit ? qsTr("in use") : qsTr("not in use")
    ToolTip.visible: hovered
    ToolTip.text: name + ": " + Accessible.description
    onClicked: parent.opened(key)

    contentItem: PlainText {
        text: mark.note ? mark.text + "\n" + mark.note : mark.text
        leftPadding: 1
        rightPadding: 1
        fontSizeMode: Text.Fit
        minimumPixelSize: 2 * Style.unit
        lineHeight: mark.note ? 0.85 : 1
        font { family: Style.narrowFamily; pixelSize: Style.smallText; bold: mark.isLit }
        color: mark.isLit ? Style.litText : mark.hovered ? Style.text : Style.secondaryText
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    background: Rectangle {
        radius: Style.radius - 1
        color: mark.isLit ? Style.accent : mark.hovered ? Style.control : Style.well

        FocusRing { target: mark }
    }
}
