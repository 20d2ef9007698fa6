import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0

/// A switch of the unit that is lit while it is on.
Button {
    id: control

    property QtObject driver: null
    /// Lit while the driver is off: "In" on a bypass.
    property bool inverted: false
    /// On only while it is held.
    property bool momentary: false
    property alias colour: control.litColour

    readonly property bool on: driver !== null && Boolean(driver.value) !== inverted

    function flip() {
        driver.value = !driver.value
    }

    visible: driver !== null
    highlighted: on
    Spoken.role: momentary ? Accessible.Button : Accessible.CheckBox
    Spoken.checked: on

    onClicked: {
        if (!momentary)
            flip()
    }
    onPressedChanged: {
        if (!momentary)
            return
        if (pressed)
            driver.value = !inverted
        else
            release.restart()
    }

    // A press shorter than a tick of the unit would otherwise be lost.
    Timer {
        id: release
        interval: 40
        onTriggered: control.driver.value = control.inverted
    }
}
