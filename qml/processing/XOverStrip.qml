import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What a way of a crossover passes behind its filters: equaliser, delay, level and limiter.
GridLayout {
    id: strip

    property QtObject zone
    property int way
    property string name
    readonly property QtObject equaliser: zone["xover" + way + "GEQFormBackend"]
    readonly property QtObject limiter: zone["xover" + way + "LimiterBackend"]
    readonly property QtObject delayUnit: systemManager.delaySettingsUnitXOverDriver

    signal opened(string block)

    columns: 2
    rowSpacing: 0
    columnSpacing: Style.unit

    // What stands at the right of a value.
    component Switch: ToggleSwitch {
        Layout.alignment: Qt.AlignBottom
        Layout.preferredWidth: 16 * Style.unit
        horizontalPadding: 0
    }

    GEQThumbnail {
        Layout.fillWidth: true
        Layout.preferredHeight: Style.touchSize - 2 * Style.unit
        backend: strip.equaliser
        Accessible.name: qsTr("GEQ of %1").arg(strip.name)
        onClicked: strip.opened("geq")
    }
    Button {
        Layout.preferredWidth: 16 * Style.unit
        horizontalPadding: 0
        text: qsTr("Limiter...")
        highlighted: !strip.limiter.bypassDriver.value
        Accessible.name: qsTr("Limiter of %1").arg(strip.name)
        Accessible.description: highlighted ? qsTr("in use") : qsTr("not in use")
        onClicked: strip.opened("limiter")
    }
    DelayValue {
        Layout.maximumWidth: Infinity
        label: qsTr("Delay")
        Accessible.name: qsTr("Delay of %1").arg(strip.name)
        delayUnit: strip.delayUnit ? strip.delayUnit.value : 0
        driver: strip.zone["xover" + strip.way + "DelayValueDriver"]
    }
    Switch {
        text: qsTr("In")
        Accessible.name: qsTr("Delay of %1 in").arg(strip.name)
        inverted: true
        driver: strip.zone["xover" + strip.way + "DelayBypassDriver"]
    }
    BlockValue {
        Layout.maximumWidth: Infinity
        label: qsTr("Level")
        Accessible.name: qsTr("Level of %1").arg(strip.name)
        driver: strip.limiter.faderDriver
    }
    Switch {
        text: qsTr("Invert")
        Accessible.name: qsTr("Invert %1").arg(strip.name)
        driver: strip.limiter.polarityDriver
    }
    LevelMeter {
        Layout.columnSpan: 2
        Layout.fillWidth: true
        Layout.preferredHeight: 2 * Style.unit
        Layout.bottomMargin: Style.unit
        orientation: Qt.Horizontal
        driver: strip.limiter.meterOutputDriver
        rhsDriver: strip.limiter.meterOutputRHSDriver
    }
}
