import QtQuick 2.15
import QtQuick.Controls 2.15

/// The unit that is connected, or the way to one.
Loader {
    focus: true
    source: systemManager.connectedToUnit ? "ConnectedUnit.qml" : "UnitConnect.qml"
}
