import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Lets a zone's level follow the noise in its room.
BlockForm {
    id: form

    required property QtObject backend

    readonly property int pointType: backend.ambientPointTypeDriver.value
    readonly property bool hearsInput: backend.isInputPoint(pointType)

    // A level beside the settings that go by it, in their dB.
    component Level: Item {
        property alias label: caption.text
        property alias driver: meter.driver

        width: parent.width
        height: Style.touchSize - Style.unit

        Label {
            id: caption
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
        Label {
            anchors.right: parent.right
            text: meter.driver.value > 0 ? qsTr("%1 dB").arg(Math.round(meter.driver.networkValue / 256) + meter.headroom) : ""
            font.pixelSize: Style.smallText
        }
        LevelMeter {
            id: meter
            y: 5 * Style.unit
            width: parent.width
            height: 3 * Style.unit
            orientation: Qt.Horizontal
        }
    }

    Box {
        width: parent.width
        title: qsTr("Ambient Level")
        tools: Label {
            readonly property bool isSampling: form.backend.samplingActiveDriver.value

            text: qsTr("Ambient Level Sampling Active: ") + (isSampling ? qsTr("Yes") : qsTr("No"))
            color: isSampling ? Style.good : Style.secondaryText
        }

        RowLayout {
            width: parent.width
            spacing: Style.panelGap

            PatchButton {
                Layout.fillWidth: true
                label: qsTr("Channel")
                name: qsTr("Channel that hears the room")
                text: form.backend.pointChannelName
                onClicked: Shell.pick(form.backend.createAmbientPointGridSelection())
            }
            Column {
                Label {
                    height: 4 * Style.unit
                    topPadding: Style.unit - 1
                    text: point.label
                    font.pixelSize: Style.smallText
                    color: Style.secondaryText
                }
                Choice {
                    id: point
                    width: 48 * Style.unit
                    label: qsTr("Meter point")
                    labels: form.hearsInput ? form.backend.inputPointModel() : form.backend.zonePointModel()
                    values: [0, 1, 2].map(row => form.hearsInput ? form.backend.inputPointModelToMeter(row)
                                                                 : form.backend.zonePointModelToMeter(row))
                    driver: form.backend.ambientPointTypeDriver
                }
            }
            ValueField { label: qsTr("Gain Differential"); format: "dB"; driver: form.backend.ambientGainDriver }
        }
        Level { label: qsTr("Room"); driver: form.backend.ambientMeterDriver }
    }
    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        Box {
            title: qsTr("Gap Metering")

            Row {
                spacing: Style.panelGap

                ValueField { label: qsTr("Threshold"); format: "dB"; driver: form.backend.gapThresholdDriver }
                ValueField { label: qsTr("Time"); format: "s20"; driver: form.backend.gapTimeDriver }
            }
            Level { label: qsTr("Programme"); driver: form.backend.gapMeterDriver }
        }
        Box {
            title: qsTr("Controlled Gain")

            Row {
                spacing: Style.panelGap

                ValueField { label: qsTr("Min Gain"); format: "dB"; driver: form.backend.controlledElementMinDriver }
                ValueField { label: qsTr("Max Gain"); format: "dB"; driver: form.backend.controlledElementMaxDriver }
                ValueField { label: qsTr("Rate"); format: "dB/s"; driver: form.backend.controlledElementRateDriver }
            }
        }
    }
    Remark {
        text: qsTr("A quiet room lowers alarms, too. Set Min Gain so that they are heard.")
    }
    Remark {
        visible: form.backend.bypassDriver.value
        text: qsTr("Switching this in raises a lower fader to Min Gain at once: a zone that is off is heard.")
        color: Style.warning
    }
}
