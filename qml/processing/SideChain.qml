import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowEnums 1.0
import ZuQml 2.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"
import "qrc:/qml/ZuQml/ZuNet"

/// What the detector of a gate or a compressor listens to, and the filter in front of it.
Panel {
    id: panel

    required property QtObject backend
    readonly property QtObject filter: backend.sideChainPEQBackend
    readonly property bool isBandPass: filter.bandPassEnableDriver.value

    Layout.fillWidth: true
    Layout.fillHeight: true
    Layout.preferredHeight: 68 * Style.unit
    // In a low window the history above it gives way more.
    Layout.minimumHeight: 30 * Style.unit
    Layout.maximumHeight: 100 * Style.unit
    bottomPadding: Style.unit
    title: qsTr("Side Chain Source")
    tools: Button {
        width: 36 * Style.unit
        text: panel.backend.sideChainSourceString
        Accessible.name: panel.title
        Accessible.description: text
        onClicked: Shell.pick(panel.backend.createSideChainSelectGrid())
    }

    component Response: PEQQmlBackEnd {
        gainRangeMin: -20
        gainRangeMax: 4
        xScaleMargin: 5 * Style.unit
        yScaleMargin: 7 * Style.unit
    }
    // A cut, or a shelf in its place.
    component Shape: Button {
        property QtObject driver
        property int cut
        property int shelf

        anchors.bottom: parent.bottom
        width: 15 * Style.unit
        text: driver.value === shelf ? qsTr("Shelf") : qsTr("Cut")
        Accessible.description: text
        onClicked: driver.value = driver.value === shelf ? cut : shelf
    }

    Response {
        id: cuts
        width: graph.width
        height: graph.height
        driver: panel.isBandPass ? null : panel.filter
        bandList: [PEQQmlBand { }, PEQQmlBand { }]
    }
    Response {
        id: bandPass
        width: graph.width
        height: graph.height
        driver: panel.isBandPass ? panel.filter : null
        bandList: [BandPassQmlBand { }]
    }
    ColumnLayout {
        anchors.fill: parent
        spacing: Style.unit

        GraphArea {
            id: graph

            readonly property QtObject response: panel.isBandPass ? bandPass : cuts
            readonly property color line: panel.filter.bypassDriver.value ? Style.bypassedCurve : Style.curve

            Layout.fillWidth: true
            Layout.fillHeight: true
            gridMinor: response.svgPathDataScaleMinor
            gridMajor: response.svgPathDataScaleMajor
            // A small graph has room for every second one.
            labels: Array.from(response.scaleTextList).filter(
                label => (height > 30 * Style.unit || label.scaleText !== "-6" && label.scaleText !== "-20")
                         && label.position.y < height - 2 * Style.unit)
            curves: [{ path: response.combinedPathLine, colour: line }]
            handles: fields.map((field, band) => {
                const point = (response.bandList[band] || response.bandList[0]).graphDragPoint
                return { x: point.x, y: point.y, colour: line, text: field.label[0], name: qsTr("%1 handle").arg(field.label) }
            })
            fields: panel.isBandPass ? [centre] : [highPass, lowPass]
            subject: panel.backend
            onDragged: response.bandList[index].setDragPos(x, y)
            onStepped: fields[index].stepBy(x + y, fine)
            onTyped: fields[index].openEntry(text)
        }
        Flow {
            Layout.fillWidth: true
            spacing: Style.smallSpacing

            // The same with one value or two, so that the graph stands still.
            Row {
                id: frequencies
                width: 78 * Style.unit + 3 * spacing
                spacing: Style.unit

                ValueField {
                    id: centre
                    visible: panel.isBandPass
                    label: qsTr("Band-pass")
                    format: "Hz"
                    driver: panel.filter.bandPassFreqDriver
                }
                ValueField {
                    id: highPass
                    visible: !panel.isBandPass
                    label: qsTr("High-pass")
                    format: "Hz"
                    driver: panel.filter.hpfFreqDriver
                }
                Shape {
                    visible: !panel.isBandPass
                    driver: panel.filter.highPassBandTypeDriver
                    cut: PEQTypes.PEQ_HPASS_BUTT_12
                    shelf: PEQTypes.PEQ_LOW_CONTOUR
                    Accessible.name: qsTr("Type of the high-pass")
                }
                ValueField {
                    id: lowPass
                    visible: !panel.isBandPass
                    label: qsTr("Low-pass")
                    format: "Hz"
                    driver: panel.filter.lpfFreqDriver
                }
                Shape {
                    visible: !panel.isBandPass
                    driver: panel.filter.lowPassBandTypeDriver
                    cut: PEQTypes.PEQ_LPASS_BUTT_12
                    shelf: PEQTypes.PEQ_HIGH_CONTOUR
                    Accessible.name: qsTr("Type of the low-pass")
                }
            }
            Row {
                topPadding: parent.width >= frequencies.width + parent.spacing + width ? centre.labelHeight : -parent.spacing
                spacing: Style.unit

                ToggleSwitch {
                    text: qsTr("Band pass")
                    driver: panel.filter.bandPassEnableDriver
                }
                ToggleSwitch {
                    text: qsTr("Filter In")
                    inverted: true
                    driver: panel.filter.bypassDriver
                }
            }
        }
    }
}
