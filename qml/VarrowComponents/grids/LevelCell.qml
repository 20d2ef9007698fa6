import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// The fader and the mute of one cell of a matrix, for the hand. MatrixCells draws those of the others.
Rectangle {
    id: control

    property QtObject cell: null
    readonly property bool hasKeyboard: level.activeFocus || level.isTyped
    readonly property alias level: level
    /// To screen readers. Empty where it has no level.
    readonly property string said: cell && cell.faderDriver ? level.texts.join(" ") + (mute.on ? qsTr(", muted") : "") : ""

    signal pointedAt()

    /// At that place from the left.
    function tap(x) {
        if (x >= mute.x)
            mute.clicked()
        else
            level.forceActiveFocus(Qt.MouseFocusReason)
    }
    /// What follows the press moves and switches nothing.
    function letGo() {
        enabled = false
        enabled = true
    }

    readonly property bool isPointedAt: level.hovered || mute.hovered

    visible: cell !== null && cell.faderDriver !== null
    color: Style.strongBorder
    onIsPointedAtChanged: {
        if (isPointedAt)
            pointedAt()
    }

    ValueControl {
        id: level
        width: 10 * Style.unit
        height: parent.height
        driver: control.cell ? control.cell.faderDriver : null
        format: "dB"
        crowded: true
        Accessible.name: qsTr("Level")
        activeFocusOnTab: false

        PlainText {
            anchors.fill: parent
            text: level.texts[0]
            font.pixelSize: Style.smallText
            color: Style.text
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        FocusRing {
            // A cell's neighbours lie close.
            anchors.margins: 0
            radius: 0
        }
    }
    ToggleSwitch {
        id: mute
        anchors.right: parent.right
        width: 5 * Style.unit
        height: parent.height
        topInset: 2
        bottomInset: 2
        horizontalPadding: 0
        driver: control.cell ? control.cell.muteSwitchDriver : null
        colour: Style.bad
        text: "M"
        focusPolicy: Qt.NoFocus
    }
}
