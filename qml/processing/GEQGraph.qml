import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"

/// The response of a graphic equaliser, and behind it what an analyser hears in each band.
Rectangle {
    id: graph

    property alias driver: response.driver
    /// The analyser's bands, or none. Its first two lie below those of the equaliser.
    property QtObject rtaBands: null
    property int rtaPeak: -1
    readonly property int geqRTABandOffset: 2

    readonly property var bandLabels: response.bandLabels
    /// The x of each band.
    readonly property var places: response.width > 0 ? Array.from(response.bandFrequencies).map(response.getGraphPosFromFreq) : []
    readonly property var levels: response.height > 0 ? [12, 0, -12].map(gain => ({ gain: gain, y: response.getGraphPosFromGain(gain) })) : []

    color: Style.well
    radius: Style.radius

    GEQGraphBackend {
        id: response
        width: graph.width
        height: graph.height
        graphMinFreq: 24.4
        graphMaxFreq: 28000
    }
    Repeater {
        model: graph.rtaBands ? graph.bandLabels.length : 0

        Rectangle {
            readonly property QtObject meter: graph.rtaBands ? graph.rtaBands.get(index + graph.geqRTABandOffset) : null

            x: Math.round((graph.places[index] || 0) - width / 2)
            y: graph.height - height
            width: Math.round(graph.width / 60)
            height: visible && meter ? meter.value * graph.height : 0
            color: Style.areaColour(index + graph.geqRTABandOffset === graph.rtaPeak ? Style.bad : Style.good)
        }
    }
    GraphArea {
        readonly property color line: response.bypassed ? Style.bypassedCurve : Style.curve

        anchors.fill: parent
        color: "transparent"
        lines: graph.places.map(x => ({ x: x })).concat(graph.levels.map(level => ({ y: level.y, isMajor: true })))
        labels: graph.levels.map(level => ({ scaleText: level.gain > 0 ? "+" + level.gain : level.gain || "0 dB",
                                             position: Qt.point(width - 5 * Style.unit, level.y - 2 * Style.unit) }))
        curves: [{ path: response.areaPath, fill: Style.faded(line, 0.3) }, { path: response.path, colour: line }]
    }
}
