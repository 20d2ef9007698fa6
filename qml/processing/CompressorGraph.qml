import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// A compressor's curve, and above it what its gain makes of that.
TransferGraph {
    id: graph

    property QtObject backend
    property Item thresholdField
    property Item ratioField

    lowest: curve.lowest
    bypassed: backend.bypassDriver.value
    fields: [thresholdField, ratioField]
    downwards: [1]
    curves: [unchanged, { path: curve.madeUpCoords, colour: Style.faded(line, 0.6), width: 1 },
             { path: curve.yPixelCoords, colour: line }]
    handles: [handleAt(curve.thresholdDragPoint, "T", qsTr("Threshold handle")),
              handleAt(curve.ratioDragPoint, "R", qsTr("Ratio handle"))]
    onDragged: {
        if (index === 0)
            setLevel(thresholdField, levelAt(x, y) + curve.kneeWidth)
        else
            backend.setRatio(outputAt(y) - inputAt(curve.ratioDragPoint.x) + curve.ratioLever, curve.ratioLever)
    }

    CompQmlBackEnd {
        id: curve
        anchors.fill: parent
        numberOfPoints: width
        threshold: (graph.backend.thresholdDriver.networkValue - 32768) / 256
        makeUpGain: (graph.backend.gainDriver.networkValue - 32768) / 256
        ratio: graph.backend.ratioDriver.networkValue
        softKnee: graph.backend.softKneeDriver.value
    }
}
