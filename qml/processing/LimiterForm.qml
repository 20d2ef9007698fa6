import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The limiter of a zone or a crossover way, and the level in front of it.
DynamicsForm {
    id: form

    key { text: qsTr("In"); driver: backend.meterInputDriver; rhsDriver: backend.meterInputRHSDriver }
    reduction { driver: backend.meterGRDriver; rhsDriver: backend.meterGRRHSDriver }
    output { driver: backend.meterOutputDriver; rhsDriver: backend.meterOutputRHSDriver }
    graph: LimiterGraph {
        anchors.fill: parent
        bypassed: form.backend.bypassDriver.value
        thresholdField: threshold
    }
    side: Histogram {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredHeight: 25 * Style.unit
        meter: form.backend.meterGRRHSDriver
        bypassed: form.backend.bypassDriver.value
        title: qsTr("Gain reduction, right")
    }
    values: [
        BlockValue { id: threshold; label: qsTr("Threshold"); driver: form.backend.thresholdDriver },
        BlockValue { label: qsTr("Attack"); format: "t"; driver: form.backend.attackDriver },
        BlockValue { label: qsTr("Release"); format: "t"; driver: form.backend.releaseDriver },
        BlockValue { label: qsTr("Level"); driver: form.backend.faderDriver },
        Item { Layout.fillWidth: true },
        ToggleSwitch {
            Layout.alignment: Qt.AlignBottom
            text: qsTr("Invert")
            driver: form.backend.polarityDriver
        }
    ]
}
