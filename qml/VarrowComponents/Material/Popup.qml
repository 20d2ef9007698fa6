import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Popup {
    implicitWidth: contentWidth + leftPadding + rightPadding
    implicitHeight: contentHeight + topPadding + bottomPadding
    padding: 4 * Style.unit
    margins: 2 * Style.unit

    background: Sheet { }
    T.Overlay.modal: Rectangle { color: Style.cover }
}
