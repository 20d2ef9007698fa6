import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Dialog {
    id: control

    /// Whoever fills in one that shows none keeps it while others pair channels or change zones.
    property bool showsChannels: true

    readonly property Connections closing: Connections {
        target: Shell
        function onClosePopups(forOtherChannels) {
            if (control.showsChannels || !forOtherChannels)
                control.close()
            else if (control.visible)
                // In a window behind others, a picker that closes over it leaves the keyboard to the page.
                Qt.callLater(control.forceActiveFocus)
        }
    }

    implicitWidth: Math.max(contentWidth + leftPadding + rightPadding, implicitHeaderWidth, implicitFooterWidth)
    implicitHeight: contentHeight + topPadding + bottomPadding + implicitHeaderHeight + implicitFooterHeight
    anchors.centerIn: T.Overlay.overlay
    modal: true
    focus: true
    padding: 6 * Style.unit
    margins: 2 * Style.unit

    background: Sheet { }
    header: Label {
        visible: control.title !== ""
        text: control.title
        font.pixelSize: Style.titleText
        font.weight: Font.Medium
        elide: Text.ElideRight
        padding: 6 * Style.unit
        bottomPadding: 0
    }
    footer: DialogButtonBox {
        visible: count > 0
    }
    T.Overlay.modal: Rectangle { color: Style.cover }
}
