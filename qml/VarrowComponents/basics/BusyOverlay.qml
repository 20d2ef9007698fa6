import QtQuick 2.15
import QtQuick.Controls 2.15

/// Covers a page and takes its input while something runs. Short waits don't show.
Item {
    id: overlay

    /// Has the keyboard afterwards: a focus scope, or a control, in the same scope as the overlay.
    property Item page: null
    property bool busy: false
    property string text: ""
    /// 0 to 1, below 0 while there is no telling.
    property real progress: -1
    /// What else is good to know while it takes its time.
    property string note: ""
    /// Esc and a button end it.
    property bool canCancel: false
    property string cancelText: qsTr("Cancel")

    signal cancelled()

    anchors.fill: parent
    visible: busy
    // A pop-up that has the keyboard keeps it, and gives it back to whichever of the two has the focus then.
    onVisibleChanged: {
        if (visible)
            keyboard.focus = true
        else if (keyboard.focus && page)
            page.focus = true
    }

    PressCover {
        anchors.fill: parent
        hoverEnabled: true
        onWheel: wheel.accepted = true
    }
    Item {
        id: keyboard
        Keys.onPressed: {
            event.accepted = true
            if (event.key === Qt.Key_Escape && overlay.canCancel && cancel.enabled)
                overlay.cancelled()
        }
        // A shortcut to another page would take the keyboard along.
        Keys.onShortcutOverride: event.accepted = event.key !== Qt.Key_F1
    }
    Rectangle {
        id: cover
        anchors.fill: parent
        color: Style.cover
        opacity: 0
        SequentialAnimation on opacity {
            running: overlay.busy
            PropertyAction { value: 0 }
            PauseAnimation { duration: 300 }
            NumberAnimation { to: 1; duration: 120 }
        }

        Sheet {
            anchors.centerIn: parent
            width: Math.max(80 * Style.unit, caption.implicitWidth + 12 * Style.unit)
            height: ((overlay.note === "" ? 22 : 27) + (overlay.canCancel ? 14 : 0)) * Style.unit

            Label {
                id: caption
                x: (parent.width - width) / 2
                y: 5 * Style.unit
                text: overlay.text
                font.pixelSize: Style.valueText
            }
            ProgressBar {
                x: 6 * Style.unit
                y: 14 * Style.unit
                width: parent.width - 2 * x
                indeterminate: overlay.progress < 0
                value: overlay.progress
                Accessible.name: overlay.text
            }
            Label {
                x: (parent.width - width) / 2
                y: 18 * Style.unit
                text: overlay.note
                color: Style.secondaryText
            }
            Button {
                id: cancel
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 4 * Style.unit }
                visible: overlay.canCancel
                // Nobody means what he does not see yet.
                enabled: cover.opacity === 1
                focusPolicy: Qt.NoFocus
                text: overlay.cancelText
                onClicked: overlay.cancelled()
            }
        }
    }
}
