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
    /// The graph at whose levels it stands.
    property TransferGraph graph: null

    function yOf(level) {
        return Math.round(graph.pointOf(0, level / 256 + meter.headroom).y)
    }

    Layout.fillWidth: false
    visible: driver !== null
    spacing: 2

    Rectangle {
        Layout.alignment: Qt.AlignHCenter
        Layout.fillHeight: true
        Layout.preferredWidth: 3 * Style.unit + 1
        color: Style.well
        clip: true

        LevelMeter {
            id: meter
            y: column.graph ? column.yOf(topLevel) : 0
            width: parent.width
            height: column.graph ? column.yOf(bottomLevel) - y : parent.height
        }
    }
    Label {
        id: label
        Layout.alignment: Qt.AlignHCenter
        font { family: Style.narrowFamily; pixelSize: Style.smallText }
        color: Style.secondaryText
    }
}
