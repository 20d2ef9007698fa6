import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The graphic equaliser of a zone or a crossover way, or the parametric one that works in its place.
ColumnLayout {
    id: form

    required property QtObject backend
    readonly property bool isGEQ: backend.unitTypeIsGEQ
    readonly property QtObject analyser: monitor.checked ? systemManager.rtaBackend : null

    spacing: Style.smallSpacing

    RowLayout {
        Layout.fillHeight: true
        spacing: Style.unit

        // The choice of the type keeps the keyboard.
        FocusScope {
            Layout.fillWidth: true
            Layout.fillHeight: true

            GEQGraph {
                id: graph
                width: parent.width
                height: Math.round(parent.height / 2)
                visible: form.isGEQ
                driver: form.backend.geqGraphDriver
                rtaBands: form.analyser ? form.analyser.rtaMetersCombined : null
                rtaPeak: form.analyser ? form.analyser.peakBandDriver.integerValue : -1

                MeterWatch { driver: form.analyser ? form.analyser.peakBandDriver : null }
            }
            GEQ {
                id: faders
                anchors { fill: parent; topMargin: graph.height + Style.unit }
                visible: form.isGEQ
                backend: form.backend.geqBackend
                graph: graph
            }
            KeptView {
                isShown: !form.isGEQ
                sourceComponent: PEQForm { driver: form.backend.peqBackend }
            }
        }
        BlockMeter {
            text: qsTr("Out")
            driver: form.backend.meterOutputDriver
            rhsDriver: form.backend.meterOutputRHSDriver
        }
    }
    RowLayout {
        Layout.fillHeight: false
        spacing: Style.smallSpacing

        BlockValue {
            visible: form.isGEQ
            label: qsTr("Gain at %1").arg(graph.bandLabels[faders.current])
            driver: faders.drivers[faders.current]
        }
        CheckBox {
            id: monitor
            Layout.alignment: Qt.AlignBottom
            visible: form.isGEQ && systemManager.rtaBackend !== null
            text: qsTr("Monitor RTA")
        }
        Item { Layout.fillWidth: true }
        Button {
            Layout.alignment: Qt.AlignBottom
            text: qsTr("Reset GEQ and PEQ...")
            onClicked: Shell.ask({ title: qsTr("Reset GEQ and PEQ?"),
                                   accept: qsTr("Reset"), reject: qsTr("Cancel"), destructive: true,
                                   accepted: form.backend.reset })
        }
        Choice {
            Layout.alignment: Qt.AlignBottom
            asButtons: true
            label: qsTr("Type of equaliser")
            labels: [qsTr("GEQ"), qsTr("PEQ")]
            value: form.isGEQ ? 0 : 1
            onActivated: form.backend.unitTypeIsGEQ = value === 0
        }
    }
}
