import QtQuick 2.15
import VarrowComponents 1.0

/// A gate lowers what is below its threshold by its depth, a ducker what is above.
TransferGraph {
    property bool isDucker: false
    property Item thresholdField
    property Item depthField

    readonly property real threshold: (thresholdField.raw - 32768) / 256
    readonly property real depth: (depthField.raw - 32768) / 256
    /// Where the handle of the depth is in view at any depth.
    readonly property real depthInput: 15

    lowest: -72
    gridStep: width > 100 * Style.unit ? 10 : 20
    fields: [thresholdField, depthField]
    downwards: [1]
    curves: {
        const below = isDucker ? 0 : depth, above = isDucker ? depth : 0
        return [unchanged,
                { points: [pointOf(lowest, lowest - depth), pointOf(20, 20 - depth)], colour: Style.majorLine, width: 1 },
                { points: [pointOf(lowest, lowest - below), pointOf(threshold, threshold - below),
                           pointOf(threshold, threshold - above), pointOf(20, 20 - above)], colour: line }]
    }
    handles: [handleAt(pointOf(threshold, threshold), "T", qsTr("Threshold handle")),
              handleAt(pointOf(depthInput, depthInput - depth), "D", qsTr("Depth handle"))]
    onDragged: setLevel(fields[index], index === 0 ? levelAt(x, y) : depthInput - outputAt(y))
}
