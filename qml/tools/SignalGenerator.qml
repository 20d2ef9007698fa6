import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The unit's test signals, one at a time.
Form {
    id: page

    readonly property QtObject generator: systemManager.signalGeneratorBackend

    Panel {
        width: parent.width
        title: qsTr("Configure Signal Generators")
        contentHeight: 96 * Style.unit
        tools: Choice {
            asButtons: true
            label: qsTr("Generator")
            labels: ["1", "2", "3", "4", "5", "6", "7", "8"]
            value: page.generator.index
            onActivated: page.generator.index = value
        }

        RowLayout {
            anchors.fill: parent
            spacing: Style.largeSpacing

            ColumnLayout {
                Layout.fillWidth: false
                Layout.preferredWidth: 28 * Style.unit
                spacing: 0

                RowLayout {
                    Layout.alignment: Qt.AlignHCenter
                    Layout.bottomMargin: Style.unit

                    Fader {
                        Layout.fillHeight: true
                        label: qsTr("Gain")
                        ticks: [18, 0, -18, -36, -54, -72]
                        driver: page.generator.gainDriver
                    }
                    LevelMeter {
                        Layout.fillHeight: true
                        Layout.preferredWidth: 3 * Style.unit
                        driver: page.generator.meterDriver
                    }
                }
                ToggleSwitch {
                    Layout.fillWidth: true
                    text: qsTr("Mute")
                    colour: Style.bad
                    driver: page.generator.muteDriver
                }
                ValueField {
                    Layout.fillWidth: true
                    format: "dB"
                    driver: page.generator.gainDriver
                    Accessible.name: qsTr("Gain in dB")
                }
            }
            Column {
                Layout.fillWidth: true
                Layout.alignment: Qt.AlignTop
                spacing: Style.panelGap

                Label {
                    text: qsTr("SigGen %1").arg(page.generator.index + 1)
                    font.pixelSize: Style.titleText
                }
                Remark { text: qsTr("Turn the gain down, then choose it as the source of a free input. A tie line under Routing takes an output from its zone and goes past crossover and limiter.") }
                Choice {
                    asButtons: true
                    label: qsTr("Signal")
                    labels: [qsTr("Sine"), qsTr("White Noise"), qsTr("Pink Noise"), qsTr("Band Pass")]
                    driver: page.generator.signalTypeDriver
                }
                ValueField {
                    width: 32 * Style.unit
                    visible: page.generator.hasFrequency
                    label: qsTr("Frequency")
                    format: "Hz"
                    driver: page.generator.frequencyDriver
                }
            }
        }
    }
}
