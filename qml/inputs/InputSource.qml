import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Where an input comes from, and its level up to the first block: from left to right, as the signal goes.
RowLayout {
    id: form

    required property QtObject channel
    readonly property QtObject preamp: halfWith("micPreActive")
    readonly property QtObject converter: halfWith("isAES")

    /// The left half of a pair, unless only the right one has it.
    function halfWith(what) {
        const right = channel.stereoRHSBackend
        return right && right[what] && !channel[what] ? right : channel
    }

    spacing: Style.panelGap

    // A gain on a long fader, with its figure and its switches below.
    component Stage: ColumnLayout {
        id: stage

        property alias fader: fader
        property alias meter: meter.driver
        property alias remark: remark.text
        default property alias switches: switchRow.data

        anchors.fill: parent
        spacing: Style.unit

        Row {
            Layout.alignment: Qt.AlignHCenter
            Layout.fillHeight: true
            spacing: Style.smallSpacing

            Fader {
                id: fader
                width: 20 * Style.unit
                height: parent.height
            }
            LevelMeter {
                id: meter
                width: 3 * Style.unit
                height: parent.height
            }
        }
        ValueField {
            Layout.alignment: Qt.AlignHCenter
            Layout.preferredWidth: Math.min(32 * Style.unit, stage.parent.width - Style.smallSpacing)
            driver: fader.driver
            format: fader.format
            exponent: fader.exponent
            Accessible.name: qsTr("%1 in dB").arg(fader.label)
        }
        Row {
            id: switchRow
            // The row keeps its height without switches, so that all figures of the page stand in line.
            Layout.preferredHeight: Style.touchSize
            Layout.alignment: Qt.AlignHCenter
            spacing: Style.smallSpacing
        }
        Label {
            id: remark
            Layout.fillWidth: true
            visible: text !== ""
            color: Style.warning
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
    }
    component Section: Panel {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: 2
    }

    ColumnLayout {
        Layout.preferredWidth: 2
        spacing: form.spacing

        Section {
            title: qsTr("Source")

            Button {
                width: parent.width
                height: 16 * Style.unit
                // The sockets of a pair, if they are not side by side, have a line each.
                text: form.channel.sourceString.replace(", ", "\n")
                font.pixelSize: Style.valueText
                Accessible.description: qsTr("Choose the source")
                onClicked: Shell.pick(form.channel.createSourceSelectGrid())
            }
        }
        StereoImage {
            Layout.fillWidth: true
            visible: form.channel.isStereoLHS
            channel: form.channel
        }
    }
    Section {
        title: form.preamp.micPreActive || !form.converter.isAES ? qsTr("Preamp") : qsTr("Digital input")

        Stage {
            anchors.topMargin: digital.visible ? digital.height + Style.smallSpacing : 0
            visible: form.preamp.micPreActive
            fader {
                label: qsTr("Gain")
                format: "preamp"
                ticks: [60, 50, 40, 30, 20, 10, 0, -10]
                exponent: form.preamp.micPreActive && form.preamp.micPrePadDriver.value ? -5120 : 0
                driver: form.preamp.micPreGainDriver
            }
            ToggleSwitch {
                text: qsTr("Pad")
                driver: form.preamp.micPrePadDriver
            }
            ToggleSwitch {
                text: qsTr("48V")
                colour: Style.warning
                driver: form.preamp.micPre48VDriver
            }
            remark: form.channel.differingPreamp
        }
        Column {
            id: digital
            width: parent.width
            visible: form.converter.isAES

            ToggleSwitch {
                text: qsTr("SRC Bypass")
                driver: form.converter.srcBypassDriver
            }
            Remark { text: qsTr("Only for a source that runs on the unit's clock.") }
        }
        Label {
            anchors.fill: parent
            visible: !form.preamp.micPreActive && !form.converter.isAES
            text: !form.channel.hasSource ? qsTr("Choose a source first.")
                : form.channel.isSourceConnected ? qsTr("This source has no preamp.")
                : qsTr("The expander or card with this source is not connected.")
            color: Style.secondaryText
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
    Section {
        Layout.preferredWidth: form.channel.isStereoLHS ? 3 : 2
        title: form.channel.isStereoLHS ? qsTr("Trim, left and right") : qsTr("Trim")

        // Each half of a pair has its own.
        Repeater {
            id: halves
            model: form.channel.isStereoLHS ? 2 : 1

            Item {
                readonly property QtObject half: index === 1 && form.channel.stereoRHSBackend || form.channel

                x: index * width
                width: parent.width / halves.count
                height: parent.height

                Stage {
                    meter: half.meterPostDigitalAttenDriver
                    fader {
                        label: index === 0 ? qsTr("Trim") : qsTr("Right trim")
                        ticks: [18, 12, 0, -12, -24]
                        driver: half.trimDriver
                    }
                    ToggleSwitch {
                        text: qsTr("Invert")
                        Accessible.name: index === 0 ? text : qsTr("Invert right")
                        driver: half.polarityDriver
                    }
                }
            }
        }
    }
    Section {
        title: qsTr("Direct output")

        Stage {
            fader {
                label: qsTr("Direct output level")
                driver: form.channel.directOutLevelDriver
            }
        }
    }
}
