import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// Gate, compressor and limiter have the same things in the same places: the curve between the level that is measured
/// and the reduction, the history and the side chain at its right, and the values below.
ColumnLayout {
    id: form

    required property QtObject backend
    /// A TransferGraph.
    property alias graph: graphPlace.data
    property alias key: key
    property alias reduction: reduction
    property alias output: output
    /// What stands under the history.
    property alias side: side.data
    property alias values: values.data
    readonly property TransferGraph levels: graphPlace.children.length > 0 ? graphPlace.children[0] : null

    spacing: Style.smallSpacing

    RowLayout {
        Layout.fillHeight: true
        spacing: Style.unit

        BlockMeter {
            id: key
            text: qsTr("SC")
            graph: form.levels
        }
        Item {
            id: graphPlace
            Layout.fillHeight: true
            // Square where there is room.
            Layout.preferredWidth: Math.round(Math.min(form.height - values.height - form.spacing, 0.44 * form.width))
        }
        BlockMeter {
            id: reduction
            text: qsTr("GR")
            reduction: true
            // Dim like the curve and the history: whatever the detector says, nothing is reduced.
            enabled: !form.backend.bypassDriver.value
        }
        BlockMeter {
            id: output
            text: qsTr("Out")
            graph: form.levels
        }
        ColumnLayout {
            id: side
            Layout.leftMargin: Style.unit
            spacing: Style.smallSpacing

            Histogram {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredHeight: 25 * Style.unit
                meter: reduction.driver
                bypassed: form.backend.bypassDriver.value
                title: reduction.rhsDriver ? qsTr("Gain reduction, left") : qsTr("Gain reduction")
            }
        }
    }
    RowLayout {
        id: values
        Layout.fillHeight: false
        spacing: Style.smallSpacing
    }
}
