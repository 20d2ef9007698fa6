import QtQuick 2.15

/// A sign drawn with a pen of one width. It takes the colour of what it says.
Item {
    id: icon

    property string name: "check"
    property color color: Style.text

    // Lines on a square of 16: x and y of each corner in turn.
    readonly property var lines: ({
        check: [[3.5, 8.5, 6.5, 11.5, 12.5, 4.5]],
        dash: [[4, 8, 12, 8]],
        close: [[4, 4, 12, 12], [12, 4, 4, 12]],
        down: [[4, 6.5, 8, 10.5, 12, 6.5]],
        up: [[4, 9.5, 8, 5.5, 12, 9.5]],
        left: [[9.5, 4, 5.5, 8, 9.5, 12]],
        right: [[6.5, 4, 10.5, 8, 6.5, 12]]
    })[name] || []
    readonly property var strokes: lines.reduce(function (all, line) {
        for (let i = 0; i + 3 < line.length; i += 2)
            all.push(line.slice(i, i + 4))
        return all
    }, [])

    implicitWidth: 4 * Style.unit
    implicitHeight: implicitWidth

    Repeater {
        model: icon.strokes

        Rectangle {
            readonly property real scale16: icon.width / 16
            readonly property real dx: (modelData[2] - modelData[0]) * scale16
            readonly property real dy: (modelData[3] - modelData[1]) * scale16

            x: modelData[0] * scale16 - height / 2
            y: modelData[1] * scale16 - height / 2
            width: Math.hypot(dx, dy) + height
            height: 1.75 * scale16
            radius: height / 2
            antialiasing: true
            color: icon.color
            transform: Rotation {
                origin.x: height / 2
                origin.y: height / 2
                angle: Math.atan2(dy, dx) * 180 / Math.PI
            }
        }
    }
}
