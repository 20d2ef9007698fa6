import QtQuick 2.15
import "qrc:/qml/ZuQml"

/// What a block makes of each level: its input goes to the right and its output upwards, both up to +20 dB.
GraphArea {
    property real lowest
    /// Between two lines, in dB.
    property int gridStep: 10
    property bool bypassed: false
    /// The handles whose value grows as they go down.
    property var downwards: []

    readonly property color line: bypassed ? Style.bypassedCurve : Style.curve
    readonly property var levels: [-60, -50, -40, -30, -20, -10, 0, 10].filter(level => level % gridStep === 0 && level > lowest + 4)
    /// The first curve of each: the input as it came.
    readonly property var unchanged: ({ points: [Qt.point(0, height), Qt.point(width, 0)], colour: Style.majorLine, width: 1 })

    function pointOf(input, output) {
        return Qt.point(width * (input - lowest) / (20 - lowest), height * (20 - output) / (20 - lowest))
    }
    function inputAt(x) {
        return lowest + (20 - lowest) * x / width
    }
    function outputAt(y) {
        return 20 - (20 - lowest) * y / height
    }
    /// Of the nearest point where input and output are the same.
    function levelAt(x, y) {
        return lowest + (20 - lowest) * (x * width + (height - y) * height) / (width * width + height * height)
    }
    function setLevel(field, level) {
        field.enter(level.toFixed(1))
    }
    function handleAt(point, text, name) {
        return { x: point.x, y: point.y, text: text, name: name, colour: line }
    }

    lines: [].concat(...levels.map(level => [{ x: pointOf(level, 0).x, isMajor: level === 0 },
                                             { y: pointOf(0, level).y, isMajor: level === 0 }]))
    labels: [].concat(...levels.map(level => {
        const text = level > 0 ? "+" + level : level === 0 ? "0 dB" : level, point = pointOf(level, level)
        return [{ scaleText: text, position: Qt.point(point.x, height - 2.5 * Style.unit) },
                { scaleText: text, position: Qt.point(4 * Style.unit, point.y) }]
    }))
    subject: fields[0] ? fields[0].driver : null
    onStepped: fields[index].stepBy(x + (downwards.includes(index) ? -y : y), fine)
    onTyped: fields[index].openEntry(text)
}
