import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// A limiter lets nothing rise above its threshold.
TransferGraph {
    id: graph

    property Item thresholdField

    lowest: curve.lowest
    fields: [thresholdField]
    curves: [unchanged, { path: curve.yPixelCoords, colour: line }]
    handles: [handleAt(curve.thresholdDragPoint, "T", qsTr("Threshold handle"))]
    onDragged: setLevel(thresholdField, levelAt(x, y))

    LimiterQmlBackEnd {
        id: curve
        anchors.fill: parent
        threshold: (graph.thresholdField.raw - 32768) / 256
    }
}
