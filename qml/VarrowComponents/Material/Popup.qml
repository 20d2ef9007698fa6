import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Popup {
    id: control

    /// The pop-up shows channels: it closes when others come, go or are paired.
    property bool showsChannels: true

    readonly property Connections closing: Connections {
        target: Shell
        function onClosePopups(forOtherChannels) {
            if (control.showsChannels || !forOtherChannels)
                control.close()
        }
    }

    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding
    padding: 4 * Style.unit
    margins: 2 * Style.unit

    background: Sheet { }
    T.Overlay.modal: Rectangle { color: Style.cover }
}
