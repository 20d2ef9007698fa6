import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import ZuQml 2.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"
import "qrc:/qml/ZuQml/ZuNet"

/// What holds for all mic mixers.
BlockForm {
    id: form

    required property QtObject backend

    function changeNumber(number) {
        const driver = backend.numberOfAMMsDriver
        if (!backend.changeToNumberOfAMMsIsDestructive(number))
            driver.value = number
        else
            Shell.ask({ title: qsTr("Change the number of AMMs to %1?").arg(number),
                        text: qsTr("This takes inputs out of their mixers."),
                        accept: qsTr("Change"), reject: qsTr("Cancel"), destructive: true,
                        accepted: () => driver.value = number })
    }

    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        Box {
            // Where one is all that is offered, the backup of a larger model may have brought more.
            visible: numbers.values.length > 1 || numbers.current < 0
            title: numbers.label

            Choice {
                id: numbers
                asButtons: true
                label: qsTr("Number of AMMs")
                values: Array.from(form.backend.possibleNumbers)
                labels: values.map(String)
                value: form.backend.numberOfAMMsDriver.value
                onActivated: form.changeNumber(value)
            }
        }
        Box {
            title: qsTr("Mode")

            Row {
                spacing: Style.panelGap

                Choice {
                    asButtons: true
                    label: qsTr("Mode")
                    labels: [qsTr("D-Classic"), qsTr("NOM")]
                    driver: form.backend.modeDriver
                }
                ToggleSwitch {
                    text: qsTr("Follow Fader")
                    driver: form.backend.followFaderDriver
                }
            }
        }
    }
    Box {
        width: parent.width
        title: qsTr("Side Chain Filter")

        GraphArea {
            id: graph

            width: parent.width
            height: 37 * Style.unit
            gridMinor: response.svgPathDataScaleMinor
            gridMajor: response.svgPathDataScaleMajor
            labels: Array.from(response.scaleTextList).filter(label => label.position.y < height - 2 * Style.unit)
            curves: [{ path: response.combinedPathLine, colour: Style.curve }]
            handles: fields.map((field, band) => {
                const point = response.bandList[band].graphDragPoint
                return { x: point.x, y: point.y, colour: Style.curve, text: field.label[0], name: qsTr("%1 handle").arg(field.label) }
            })
            fields: [highPass, lowPass]
            onDragged: response.bandList[index].setDragPos(x, y)
            onStepped: fields[index].stepBy(x + y, fine)
            onTyped: fields[index].openEntry(text)

            PEQQmlBackEnd {
                id: response
                width: graph.width
                height: graph.height
                gainRangeMin: -20
                gainRangeMax: 2
                xScaleMargin: 5 * Style.unit
                yScaleMargin: 7 * Style.unit
                driver: form.backend.filterBackend
                bandList: [PEQQmlBand { }, PEQQmlBand { }]
            }
        }
        Row {
            spacing: Style.smallSpacing

            ValueField { id: highPass; label: qsTr("High-pass"); format: "Hz"; driver: form.backend.hpfDriver }
            ValueField { id: lowPass; label: qsTr("Low-pass"); format: "Hz"; driver: form.backend.lpfDriver }
        }
    }
    Box {
        width: parent.width
        visible: form.backend.modeDriver.value
        title: qsTr("NOM Settings")

        RowLayout {
            width: parent.width
            spacing: Style.smallSpacing

            BlockValue { label: qsTr("Off Attenuation"); driver: form.backend.offAttenuationDriver }
            BlockValue { label: qsTr("On Hold Time"); format: "s20"; driver: form.backend.holdTimeDriver }
            BlockValue { label: qsTr("Chair Sensitivity"); format: "sensitivity"; driver: form.backend.chairThresholdDriver }
            BlockValue { label: qsTr("Chair Duck Level"); driver: form.backend.chairOverrideDriver }
            Column {
                Label {
                    height: 4 * Style.unit
                    topPadding: Style.unit - 1
                    text: attenuation.label
                    font.pixelSize: Style.smallText
                    color: Style.secondaryText
                }
                Choice {
                    id: attenuation
                    asButtons: true
                    label: qsTr("NOM Attenuation")
                    labels: [qsTr("3 dB"), qsTr("4.5 dB"), qsTr("6 dB")]
                    driver: form.backend.onAttenuationDriver
                }
            }
        }
    }
}
