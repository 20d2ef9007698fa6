import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// A sign in the row of a preset. It is made only while it is active: most presets have none.
Loader {
    id: sign

    property string name
    property string meaning
    property color colour: Style.secondaryText

    visible: active
    sourceComponent: Icon {
        name: sign.name
        color: sign.colour
        Accessible.role: Accessible.Graphic
        Accessible.name: sign.meaning
        ToolTip.visible: pointer.containsMouse
        ToolTip.text: sign.meaning

        // A HoverHandler would stay hovered behind a dialog that opens over it.
        MouseArea {
            id: pointer
            anchors.fill: parent
            hoverEnabled: true
            acceptedButtons: Qt.NoButton
        }
    }
}
