import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Tells why a dialog of a preset only shows.
Label {
    property QtObject preset

    height: Style.touchSize
    visible: preset.locked
    text: qsTr("The preset is locked.")
    color: Style.warning
    verticalAlignment: Text.AlignVCenter
}
