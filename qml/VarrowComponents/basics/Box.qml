import QtQuick 2.15
import QtQuick.Layouts 1.15

/// A Panel around a column of controls. Those in a row share its width equally and are equally high.
Panel {
    default property alias content: column.data

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredWidth: 1
    contentHeight: column.height
    contentData: Column {
        id: column
        width: parent.width
        spacing: Style.unit
    }
}
