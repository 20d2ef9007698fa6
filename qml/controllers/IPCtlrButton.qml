import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0

/// A key with a light in it, as on a wall or a front panel. It is down as long as the hand or the space bar holds it.
T.AbstractButton {
    id: key

    /// Either may be null.
    property QtObject switchDriver: null
    property QtObject ledDriver: null
    /// An icon instead of the text.
    property string sign: ""
    /// An output only shows, and only red.
    property bool isOutput: false

    readonly property int light: !ledDriver ? 0 : isOutput ? Math.min(ledDriver.integerValue, 1) : ledDriver.integerValue
    readonly property bool isLit: light >= 1 && light <= 7
    readonly property bool isDown: pressed || switchDriver !== null && switchDriver.value
    readonly property color lightColour: Style.ledColours[isLit ? light : 0]

    implicitWidth: 16 * Style.unit
    implicitHeight: 12 * Style.unit
    focusPolicy: isOutput ? Qt.NoFocus : Qt.StrongFocus
    Accessible.name: text
    Accessible.description: isLit ? qsTr("lit") : ""
    onPressedChanged: {
        if (switchDriver)
            switchDriver.value = pressed
    }

    background: Rectangle {
        radius: Style.radius + 3
        color: Style.well
        border.color: key.isLit ? Style.faded(key.lightColour, 0.5) : Style.border

        Rectangle {
            x: 3
            y: key.isDown ? 4 : 2
            width: parent.width - 6
            height: parent.height - 7
            radius: Style.radius
            color: Qt.darker(key.isLit ? key.lightColour : key.hovered ? Style.strongBorder : Style.controlHovered,
                             key.isDown ? 1.4 : 1)

            PlainText {
                id: caption
                anchors.centerIn: parent
                visible: key.sign === ""
                text: key.text
                font.pixelSize: Style.bodyText
                font.weight: Font.Medium
                color: key.isLit ? Style.litText : Style.text
            }
            Icon {
                anchors.centerIn: parent
                visible: key.sign !== ""
                name: key.sign || "up"
                color: caption.color
            }
        }
        FocusRing { target: key }
    }
}
