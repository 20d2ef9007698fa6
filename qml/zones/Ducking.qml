import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// How far a priority input lowers a zone just now.
Item {
    id: ducking

    property QtObject driver: null

    implicitHeight: Style.touchSize
    opacity: driver ? 1 : 0

    Label {
        y: Style.unit
        text: qsTr("Gain Reduction")
        font.pixelSize: Style.smallText
        color: Style.secondaryText
    }
    Label {
        y: Style.unit
        anchors.right: parent.right
        text: ducking.driver ? qsTr("%1 dB").arg((ducking.driver.networkValue / 256).toFixed(1)) : ""
        font.pixelSize: Style.smallText
    }
    LevelMeter {
        y: 6 * Style.unit
        width: parent.width
        height: 3 * Style.unit
        orientation: Qt.Horizontal
        reduction: true
        driver: ducking.driver
    }
}
