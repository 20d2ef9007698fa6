import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.MenuSeparator {
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    verticalPadding: Style.unit

    contentItem: Rectangle {
        implicitHeight: 1
        color: Style.border
    }
}
