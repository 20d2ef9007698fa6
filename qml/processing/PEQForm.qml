import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// An equaliser: its response, and the values of the band that is chosen there.
ColumnLayout {
    id: form

    required property QtObject driver
    readonly property QtObject band: driver.bands[graph.currentHandle]
    // Places in the list of types
    readonly property bool isBell: band.peqTypeValue === 0 || band.peqTypeValue === 1
    readonly property bool isFilter: band.peqTypeValue === 4 || band.peqTypeValue === 5
    readonly property bool isNotch: band.peqTypeValue === 6

    spacing: Style.smallSpacing

    PEQVarrow {
        id: graph
        Layout.fillWidth: true
        Layout.fillHeight: true
        driver: form.driver
        currentPlace: [frequency, gain, bandWidth].filter(value => value.visible)
                                                  .map(value => (value === bandWidth ? value.label + " " : "") + value.texts.join(" "))
                                                  .join(", ")
        onStepped: {
            if (x)
                frequency.stepBy(x, fine)
            else if (gain.visible)
                gain.stepBy(y, fine)
        }
        // A sign begins a gain, a figure a frequency.
        onTyped: (/^[-+]/.test(text) && gain.visible ? gain : frequency).openEntry(text)
    }
    // In a small window the band's values stand in a line of their own.
    Flow {
        Layout.fillWidth: true
        spacing: Style.smallSpacing

        Row {
            topPadding: parent.width >= width + parent.spacing + values.width ? frequency.labelHeight : 0

            Repeater {
                // A count, so that a button keeps the keyboard when the channel changes.
                model: form.driver.bands.length

                Button {
                    readonly property QtObject band: form.driver.bands[index]

                    width: Style.touchSize
                    horizontalPadding: 0
                    text: index + 1
                    font.strikeout: band.bypassDriver.value
                    highlighted: graph.currentHandle === index
                    litColour: Style.bandColours[index]
                    Accessible.name: qsTr("Band %1").arg(text)
                    Spoken.role: Accessible.RadioButton
                    Spoken.checked: highlighted
                    onClicked: graph.currentHandle = index
                }
            }
            Item { width: Style.smallSpacing; height: 1 }
            ToggleSwitch {
                text: qsTr("Bypass band")
                colour: Style.warning
                driver: form.band.bypassDriver
            }
        }
        Row {
            id: values
            // The same for every type, so that the graph stands still.
            width: 108 * Style.unit + 3 * spacing
            spacing: Style.smallSpacing

            Choice {
                y: frequency.height - height
                width: 36 * Style.unit
                label: qsTr("Type")
                labels: [qsTr("Bell"), qsTr("Bell Const Q"), qsTr("LF Shelf"), qsTr("HF Shelf"), qsTr("LPass"),
                         qsTr("HPass"), qsTr("Notch")]
                value: form.band.peqTypeValue
                onActivated: form.band.peqTypeValue = value
            }
            ValueField {
                id: frequency
                label: qsTr("Frequency")
                format: "Hz"
                driver: form.band.frequencyDriver
            }
            ValueField {
                id: bandWidth
                visible: form.isBell || form.isNotch
                label: form.isNotch ? qsTr("Width") : qsTr("Q")
                format: form.isNotch ? "notch" : "Q"
                driver: form.band.widthDriver
            }
            ValueField {
                id: gain
                visible: !form.isFilter && !form.isNotch
                label: qsTr("Gain")
                format: "dB"
                driver: form.band.gainDriver
            }
        }
    }
}
