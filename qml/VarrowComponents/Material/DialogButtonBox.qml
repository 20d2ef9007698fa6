import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.DialogButtonBox {
    id: control

    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: Style.touchSize + topPadding + bottomPadding
    contentWidth: contentItem.contentWidth
    alignment: Qt.AlignRight
    spacing: 2 * Style.unit
    padding: 6 * Style.unit
    topPadding: 0

    delegate: Button { }
    contentItem: ListView {
        model: control.contentModel
        orientation: ListView.Horizontal
        spacing: control.spacing
        interactive: false
    }
}
