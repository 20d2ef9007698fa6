import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One socket of the patch matrix: what it is patched to, and the controls that it has.
PageDialog {
    id: popup

    required property QtObject grid

    component LowSwitch: ToggleSwitch { anchors.bottom: parent.bottom }

    title: grid.popupTitle
    acceptText: qsTr("Close")
    rejectText: ""
    onClosed: grid.popupClosed()

    Label {
        width: parent.width
        text: popup.grid.popupInfo
        wrapMode: Text.Wrap
    }
    Row {
        spacing: Style.smallSpacing

        ValueField {
            label: qsTr("Gain")
            format: "preamp"
            exponent: pad.on ? -5120 : 0
            driver: popup.grid.popupMicPreGainDriver
        }
        LowSwitch { id: pad; text: qsTr("Pad"); driver: popup.grid.popupMicPrePadDriver }
        LowSwitch { text: qsTr("48V"); colour: Style.warning; driver: popup.grid.popupMicPre48VDriver }
        LowSwitch { text: qsTr("SRC Bypass"); driver: popup.grid.popupSRCBypassDriver }
        LowSwitch { text: qsTr("Polarity"); driver: popup.grid.popupOutputPolarityDriver }
    }
    Choice {
        visible: driver !== null
        asButtons: true
        label: qsTr("Sample rate")
        labels: ["44.1kHz", "48kHz", "88.2kHz", "96kHz"]
        driver: popup.grid.popupOutputSampleRateDriver
    }
    Remark {
        visible: popup.grid.popupOutputSRCSharedPair
        text: qsTr("Sample rate shared with Output ") + ((popup.grid.popupChannel ^ 1) + 1)
    }
    Remark {
        visible: popup.grid.popupOutputSRCSharedPort
        text: qsTr("Sample rate shared with all Outputs for this IO Port")
    }
}
