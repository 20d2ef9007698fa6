import QtQuick 2.15
import "qrc:/qml/ZuQml"

/// An equaliser's response, with a handle for each band. Sideways a handle moves the frequency, upwards the gain; two
/// fingers, the wheel or the page keys change the width.
GraphArea {
    id: graph

    property alias driver: response.driver
    readonly property color line: response.fullyBypassed ? Style.bypassedCurve : Style.curve
    readonly property color bandLine: response.fullyBypassed ? line : Style.bandColours[currentHandle]

    gridMinor: response.svgPathDataScaleMinor
    gridMajor: response.svgPathDataScaleMajor
    labels: response.scaleTextList
    curves: [
        { path: response.bandList[currentHandle].path, fill: Style.areaColour(bandLine) },
        { path: response.bandList[currentHandle].linePath, colour: bandLine, width: 1 },
        { path: response.combinedPathLine, colour: line }
    ]
    handles: Array.from({ length: places.count }, (_, index) => places.objectAt(index))
    currentHandle: 0
    subject: driver
    onDragged: response.bandList[index].setDragPos(x, y)
    onPinched: response.bandList[index].setPinchDelta(millimetres)

    // Objects that stay, so that a band that moves leaves the other handles alone.
    Instantiator {
        id: places
        model: response.bandList.length

        QtObject {
            readonly property QtObject band: response.bandList[index]
            readonly property real x: band.graphDragPoint.x
            readonly property real y: band.graphDragPoint.y
            readonly property string text: index + 1
            readonly property string name: qsTr("Band %1 handle").arg(text)
            readonly property color colour: band.bypassed || response.fullyBypassed ? Style.bypassedCurve
                                                                                    : Style.bandColours[index]
        }
    }
    PEQResponse {
        id: response
        width: graph.width
        height: graph.height
        xScaleMargin: 5 * Style.unit
        yScaleMargin: 7 * Style.unit
    }
}
