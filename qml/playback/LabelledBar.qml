import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// A bar under what it measures.
GridLayout {
    property alias text: subject.text
    property alias note: figure.text
    property alias value: bar.value

    width: parent.width
    columns: 2
    rowSpacing: Style.smallSpacing

    Label {
        id: subject
        Layout.fillWidth: true
        elide: Text.ElideMiddle
    }
    Label {
        id: figure
        color: Style.secondaryText
    }
    ProgressBar {
        id: bar
        Layout.fillWidth: true
        Layout.columnSpan: 2
        Layout.bottomMargin: Style.unit
    }
}
