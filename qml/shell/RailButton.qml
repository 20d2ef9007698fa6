import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0

/// An area in the rail at the left of the window.
T.AbstractButton {
    id: button

    /// Opens the area from everywhere.
    property alias key: shortcut.sequence
    readonly property color colour: !enabled ? Style.disabledText : checked || hovered ? Style.text : Style.secondaryText

    implicitHeight: 14 * Style.unit
    Accessible.role: Accessible.PageTab

    Shortcut {
        id: shortcut
        enabled: button.enabled
        onActivated: button.clicked()
    }

    contentItem: Item {
        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 2 * Style.unit
            width: 5 * Style.unit
            name: button.icon.name
            color: button.colour
        }
        Text {
            width: parent.width
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 2 * Style.unit
            text: button.text
            font.pixelSize: Style.smallText
            color: button.colour
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
        }
    }
    background: Item {
        Rectangle {
            width: 2
            height: parent.height
            color: Style.accent
            visible: button.checked
        }
        FocusRing {
            target: button
            anchors.margins: 2
        }
    }
}
