import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"

/// The response of each way of a zone's crossover, with a handle where two of them meet.
GraphArea {
    property int zone
    property bool bypassed: false
    readonly property QtObject backend: systemManager.xoverGraphBackend

    /// A way's colour is that of its panel.
    function colourOf(way) {
        return backend && !bypassed ? Qt.tint(backend.lineColour(way), "#60a0a0a0") : Style.bypassedCurve
    }
    function show() {
        if (!backend)
            return
        backend.setZone(visible ? zone : -1)
        backend.width = width
        backend.height = height
    }

    gridMinor: backend ? backend.svgPathDataScaleMinor : null
    gridMajor: backend ? backend.svgPathDataScaleMajor : null
    // A small graph has no room for all.
    labels: backend ? backend.scaleTextList.filter(label => height > 36 * Style.unit || !["-6", "-20"].includes(label.scaleText)) : []
    curves: backend ? Array.from(backend.xoverLines).map((line, way) => ({ path: line, colour: colourOf(way) })) : []
    handles: backend ? backend.points.map((point, index) => ({
        x: point.x, y: point.y, text: index + 1, name: qsTr("Crossover handle %1").arg(index + 1),
        colour: bypassed ? Style.bypassedCurve : Style.accent
    })) : []
    subject: zone
    onDragged: fields[index].setRaw(backend.frequencyAt(x))
    onStepped: fields[index].stepBy(x + y, fine)
    onTyped: fields[index].openEntry(text)
    onZoneChanged: show()
    onVisibleChanged: show()
    onWidthChanged: show()
    onHeightChanged: show()
    Component.onCompleted: show()
}
