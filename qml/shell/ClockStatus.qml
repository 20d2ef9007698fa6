import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// The unit's clock and this computer's, for whoever points at it.
IconButton {
    id: status

    icon.name: "clock"
    text: qsTr("Clocks")
    ToolTip.visible: clock.watched
    ToolTip.text: qsTr("Unit: %1\nThis computer: %2").arg(clock.unitTime).arg(clock.localTime)
    onClicked: Shell.go("configure", "time")

    UnitClock { id: clock; watched: status.hovered || status.visualFocus }
}
