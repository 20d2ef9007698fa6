import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0
import VarrowComponents 1.0

/// An area in the rail at the left of the window.
T.AbstractButton {
    id: button

    property bool isOpen: false
    /// Opens the area from everywhere.
    property alias key: shortcut.sequence
    /// How much there is to look at.
    property int errors: 0
    property bool hasNotifications: false
    readonly property color colour: !enabled ? Style.disabledText : isOpen || hovered ? Style.text : Style.secondaryText

    implicitHeight: 13 * Style.unit
    Spoken.role: Accessible.PageTab
    Accessible.selected: isOpen

    Shortcut {
        id: shortcut
        enabled: button.enabled
        onActivated: {
            Shell.leaving()
            button.clicked()
        }
    }

    contentItem: Item {
        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 2 * Style.unit
            width: 5 * Style.unit
            name: button.icon.name
            color: button.colour
        }
        Rectangle {
            // Thousands of errors leave less of the icon, and no digit outside the rail.
            x: Math.min(parent.width / 2 + 2 * Style.unit, parent.width - width)
            y: Style.unit
            width: Math.max(height, count.implicitWidth + 2 * Style.unit)
            height: 4 * Style.unit
            radius: height / 2
            visible: button.errors > 0 || button.hasNotifications
            color: button.errors > 0 ? Style.bad : Style.warning

            PlainText {
                id: count
                anchors.centerIn: parent
                text: button.errors > 0 ? button.errors : "i"
                font.pixelSize: Style.smallText
                font.weight: Font.Medium
                color: Style.litText
            }
        }
        PlainText {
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
            visible: button.isOpen
        }
        FocusRing {
            target: button
            anchors.margins: 2
        }
    }
}
