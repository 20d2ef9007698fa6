import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"

/// An equaliser's graph with two bands.
GraphArea {
    property bool bypassed: false
    readonly property size area: Qt.size(width, height)
    readonly property color line: bypassed ? Style.bypassedCurve : Style.curve

    gridMinor: doubles.lines([0.1, 0.2, 0.3, 0.4, 0.6, 0.7, 0.8, 0.9], [0.1, 0.2, 0.4, 0.5, 0.7, 0.8], area)
    gridMajor: doubles.lines([0.5], [0.3, 0.6, 0.9], area)
    labels: [{ scaleText: "100", position: Qt.point(0.3 * width, height - 10) },
             { scaleText: "1k", position: Qt.point(0.6 * width, height - 10) },
             { scaleText: "10k", position: Qt.point(0.9 * width, height - 10) }]
    curves: [{ path: doubles.hill(0.25, 0.3, 0.1, area, true), fill: Style.areaColour(line) },
             { path: doubles.hill(0.6, -0.25, 0.06, area, false), colour: bypassed ? line : Style.bandColours[1] },
             { path: doubles.hill(0.25, 0.3, 0.1, area, false), colour: line }]
    handles: [{ x: 0.25 * width, y: 0.2 * height, colour: bypassed ? line : Style.bandColours[0], text: "1" },
              { x: 0.6 * width, y: 0.75 * height, colour: bypassed ? line : Style.bandColours[1], text: "2" }]
    currentHandle: bypassed ? -1 : 0
}
