import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import VarrowEnums 1.0
import "qrc:/qml/ZuQml"
import "qrc:/qml/ZuQml/Units.js" as Units

/// A delay: how much later the sound leaves than it came, on a scale that gives short times the most room.
ColumnLayout {
    id: form

    required property QtObject backend
    /// In which unit this kind of channel shows its delay first.
    required property QtObject unitDriver

    spacing: Style.smallSpacing

    GraphArea {
        id: graph

        readonly property var times: [0, 1, 5, 10, 20, 50, 100, 200, 300, 400, 600]
        readonly property real margin: 8 * Style.unit
        readonly property real floor: height - 10 * Style.unit
        readonly property real peak: height / 4
        readonly property real place: xOf(delay.raw)
        readonly property color line: form.backend.bypassDriver.value ? Style.bypassedCurve : Style.curve

        function xOf(samples) {
            return margin + (width - 2 * margin) * Math.sqrt(samples / delay.rawMax)
        }
        /// A click that dies away.
        function sound(start) {
            const points = Array.from({ length: 16 }, (none, step) => Qt.point(start + 3 * step, floor - (floor - peak) * Math.exp(-step / 3)))
            return [Qt.point(start, floor), ...points, Qt.point(start + 48, floor)]
        }

        Layout.fillWidth: true
        Layout.fillHeight: true
        lines: times.map(time => ({ x: xOf(Units.rawOf("ms", time)), isMajor: time === 0 })).concat({ y: floor, isMajor: true })
        labels: times.map(time => ({ scaleText: time === 0 ? "0 ms" : time,
                                     position: Qt.point(xOf(Units.rawOf("ms", time)), height - 5 * Style.unit) }))
        curves: [{ points: sound(margin), colour: Style.majorLine, width: 1, fill: Style.minorLine },
                 { points: [Qt.point(margin, peak), Qt.point(place, peak)], colour: line, width: 1 },
                 { points: sound(place), colour: line, fill: Style.areaColour(line) }]
        handles: [{ x: place, y: peak, colour: line, text: "D", name: qsTr("Delay handle") }]
        fields: [delay]
        subject: form.backend
        onDragged: delay.setRaw(Math.round(delay.rawMax * Math.pow(Math.max(0, x - margin) / (width - 2 * margin), 2)))
        onStepped: delay.stepBy(x + y, fine)
        onTyped: delay.openEntry(text)

        Label {
            x: Math.max(Style.smallSpacing, Math.min(graph.width - width - Style.smallSpacing, graph.place - width / 2))
            y: graph.peak - height - 4 * Style.unit
            text: delay.texts.join(" ")
            font.pixelSize: Style.titleText
        }
    }
    RowLayout {
        Layout.fillHeight: false
        spacing: Style.smallSpacing

        DelayValue {
            id: delay
            label: qsTr("Delay")
            delayUnit: form.unitDriver ? form.unitDriver.value : 0
            driver: form.backend.valueDriver
        }
        Repeater {
            model: [qsTr("In milliseconds"), qsTr("In metres"), qsTr("In feet"), qsTr("In samples")]

            DelayValue {
                visible: format !== delay.format
                label: modelData
                delayUnit: index
                driver: form.backend.valueDriver
            }
        }
        Item { Layout.fillWidth: true }
        BlockValue {
            // The air temperature holds for the whole unit, as under Configure / Metering.
            enabled: systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION)
            label: qsTr("Air temperature")
            format: "C"
            driver: systemManager.delaySettingsTemperatureDriver
        }
    }
}
