import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The gate, or ducker, of an input.
DynamicsForm {
    id: form

    key.driver: backend.meterGateSCDriver
    reduction.driver: backend.meterGateGRDriver
    graph: GateDuckerGraph {
        anchors.fill: parent
        bypassed: form.backend.bypassDriver.value
        isDucker: type.current === 1
        thresholdField: threshold
        depthField: depth
    }
    side: SideChain { backend: form.backend }
    values: [
        BlockValue { id: threshold; label: qsTr("Threshold"); driver: form.backend.thresholdDriver },
        BlockValue { id: depth; label: qsTr("Depth"); format: "dBSpan"; driver: form.backend.depthDriver },
        BlockValue { label: qsTr("Attack"); format: "t"; driver: form.backend.attackDriver },
        BlockValue { label: qsTr("Hold"); format: "t"; driver: form.backend.holdDriver },
        BlockValue { label: qsTr("Release"); format: "t"; driver: form.backend.releaseDriver },
        Item { Layout.fillWidth: true },
        Choice {
            id: type
            Layout.alignment: Qt.AlignBottom
            asButtons: true
            label: qsTr("Type")
            labels: [qsTr("Gate"), qsTr("Ducker")]
            driver: form.backend.typeDriver
        }
    ]
}
