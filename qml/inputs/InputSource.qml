import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Where an input comes from, and its level up to the first block.
Row {
    id: form

    property QtObject channel

    spacing: Style.panelGap

    Panel {
        height: trim.height
        title: qsTr("Source")

        Column {
            spacing: Style.smallSpacing

            Button {
                width: 44 * Style.unit
                text: form.channel.sourceString
                Accessible.description: qsTr("Choose the source")
                onClicked: Shell.pick(form.channel.createSourceSelectGrid())
            }
            Row {
                visible: form.channel.micPreActive
                spacing: Style.smallSpacing

                Rotary {
                    label: qsTr("Gain")
                    format: "preamp"
                    exponent: form.channel.micPrePadDriver.value ? -5120 : 0
                    driver: form.channel.micPreGainDriver
                }
                Column {
                    ToggleSwitch {
                        text: qsTr("Pad")
                        driver: form.channel.micPrePadDriver
                    }
                    ToggleSwitch {
                        text: qsTr("48V")
                        colour: Style.warning
                        driver: form.channel.micPre48VDriver
                    }
                }
            }
        }
    }
    Panel {
        id: trim
        title: qsTr("Trim")

        Column {
            spacing: Style.smallSpacing

            Rotary {
                format: "dB"
                centre: 32768
                driver: form.channel.trimDriver
            }
            ToggleSwitch {
                text: qsTr("Invert")
                driver: form.channel.polarityDriver
            }
        }
    }
}
