import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The compressor of an input or a zone.
DynamicsForm {
    id: form

    key.driver: backend.meterSCDriver
    reduction.driver: backend.meterGRDriver
    graph: CompressorGraph {
        anchors.fill: parent
        backend: form.backend
        thresholdField: threshold
        ratioField: ratio
    }
    side: SideChain { backend: form.backend }
    values: [
        BlockValue { id: threshold; label: qsTr("Threshold"); driver: form.backend.thresholdDriver },
        BlockValue { id: ratio; label: qsTr("Ratio"); format: "ratio"; driver: form.backend.ratioDriver },
        BlockValue { label: qsTr("Attack"); format: "t"; driver: form.backend.attackDriver },
        BlockValue { label: qsTr("Release"); format: "t"; driver: form.backend.releaseDriver },
        BlockValue { label: qsTr("Gain"); driver: form.backend.gainDriver },
        Item { Layout.fillWidth: true },
        ToggleSwitch {
            Layout.alignment: Qt.AlignBottom
            text: qsTr("Soft Knee")
            driver: form.backend.softKneeDriver
        },
        Choice {
            Layout.alignment: Qt.AlignBottom
            asButtons: true
            label: qsTr("Type")
            labels: [qsTr("Peak"), qsTr("RMS")]
            driver: form.backend.typeDriver
        }
    ]
}
