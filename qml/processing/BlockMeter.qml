import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// A meter beside a block's graph, over what it is called.
ColumnLayout {
    id: column

    property alias driver: meter.driver
    property alias rhsDriver: meter.rhsDriver
    property alias reduction: meter.reduction
    property alias text: label.text

    Layout.fillWidth: false
    visible: driver !== null
    spacing: 2

    LevelMeter {
        id: meter
        Layout.alignment: Qt.AlignHCenter
        Layout.fillHeight: true
        Layout.preferredWidth: 3 * Style.unit + 1
    }
    Label {
        id: label
        Layout.alignment: Qt.AlignHCenter
        font { family: Style.narrowFamily; pixelSize: Style.smallText }
        color: Style.secondaryText
    }
}
