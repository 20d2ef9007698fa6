import QtQuick 2.15
import Varrow 1.0
import "qrc:/qml/ZuQml"

/// The gain reduction of the last ten seconds, the newest at the right.
GraphArea {
    id: graph

    /// A history meter.
    property QtObject meter: null
    property bool bypassed: false
    property string title: qsTr("Gain reduction")
    readonly property color line: bypassed ? Style.bypassedCurve : Style.reduction

    function yOf(reduction) {
        return height * reduction / 25
    }
    function fit() {
        if (meter) {
            meter.width = width
            meter.height = height
        }
    }

    visible: meter !== null
    lines: [10, 20].map(reduction => ({ y: yOf(reduction), isMajor: true }))
    labels: [10, 20].map(reduction => ({ scaleText: reduction, position: Qt.point(4 * Style.unit, yOf(reduction)) }))
            .concat({ scaleText: title, position: Qt.point(width / 2, height - 2 * Style.unit) })
    // A curve without a path would keep the last one.
    curves: meter ? [{ path: meter.path, colour: line, width: 1, fill: Style.areaColour(line) }] : []
    onMeterChanged: fit()
    onWidthChanged: fit()
    onHeightChanged: fit()

    MeterWatch { driver: graph.meter }
}
