import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One of the values in the row under a block's graph. They share the room.
ValueField {
    Layout.fillWidth: true
    Layout.minimumWidth: 18 * Style.unit
    Layout.maximumWidth: 36 * Style.unit
    format: "dB"
}
