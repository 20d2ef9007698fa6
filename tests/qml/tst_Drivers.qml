import QtQuick 2.15
import QtTest 1.15
import ZuDrivers 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The controls on the program's own drivers.
Item {
    width: 400
    height: 300

    QtSignalSlotContinuousControllerDriver { id: level }
    QtSignalSlotMeterDriver { id: meter }
    QtBooleanSwitchDriver { id: flag }
    QtSignalSlotSwitchDriver { id: both }
    QtIntegerSwitchDriver { id: number }

    Fader { id: fader; driver: level }
    LevelMeter { id: bar; x: 80; driver: meter }
    ToggleSwitch { id: mute; x: 120; text: "M"; driver: flag }
    ToggleSwitch { id: pad; x: 180; text: "Pad"; driver: both }
    Choice { id: type; x: 240; asButtons: true; labels: ["Gate", "Ducker"]; driver: number }

    TestCase {
        name: "Drivers"
        when: windowShown

        function test_fader() {
            level.setRange(0x4400, 0x8A00, true)
            compare(fader.rawMax, 0x8A00)
            fader.forceActiveFocus()
            keyClick(Qt.Key_End)
            compare(level.value, 1)
            keyClick(Qt.Key_Home)
            compare(level.networkValue, 0)
            compare(fader.texts[0], "-Inf")
        }
        function test_meter() {
            compare(bar.bottomLevel, -48 * 256)
            compare(bar.partBelow(-12), 0.75)
        }
        function test_switches() {
            mouseClick(mute)
            verify(flag.value)
            mouseClick(pad)
            compare(both.integerValue, 1)
            verify(pad.on)
            type.forceActiveFocus(Qt.TabFocusReason)
            keyClick(Qt.Key_Right)
            compare(number.integerValue, 1)
            compare(type.current, 1)
        }
    }
}
