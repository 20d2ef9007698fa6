import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Pane {
    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding
    padding: Style.panelGap

    background: Rectangle {
        color: Style.panel
        radius: Style.radius + 2
    }
}
