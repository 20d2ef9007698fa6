import QtQuick 2.15
import VarrowComponents 1.0

/// One input. Its blocks stand in the order of the signal.
SelectedChannelForm {
    id: form

    Block {
        key: "source"; name: qsTr("Source"); meter: "meterPostDigitalAttenDriver"
        hasSecondPoint: form.channel.micPreActive || Boolean(form.channel.stereoRHSBackend && form.channel.stereoRHSBackend.micPreActive)
        InputSource { channel: form.channel }
    }
    Block {
        key: "gate"; name: qsTr("Gate"); backend: form.channel.gateBackend
        GateForm { backend: form.channel.gateBackend }
    }
    Block {
        key: "insertA"; name: qsTr("Insert A")
        bypass: form.channel.insertAReturnAssigned ? form.channel.insertABypassDriver : null
        InputInsert { channel: form.channel }
    }
    Block {
        key: "peq"; name: qsTr("PEQ"); meter: "meterPostPEQDriver"; backend: form.channel.bandDriverInterface
        PEQForm { driver: form.channel.bandDriverInterface }
    }
    Block {
        key: "comp"; name: qsTr("Comp"); meter: "meterPostCompDriver"; backend: form.channel.compressorBackend
        CompressorForm { backend: form.channel.compressorBackend }
    }
    Block {
        key: "insertB"; name: qsTr("Insert B")
        bypass: form.channel.insertBReturnAssigned ? form.channel.insertBBypassDriver : null
        InputInsert { channel: form.channel; insertIndex: 1 }
    }
    Block {
        key: "delay"; name: qsTr("Delay"); meter: "meterPostDelayDriver"; backend: form.channel.delayBackend
        DelayForm { backend: form.channel.delayBackend; unitDriver: systemManager.delaySettingsUnitInputDriver }
    }
    Block {
        key: "mixer"; name: qsTr("Mixer")
        AMMOfInput { backend: form.channel.ammInputBackend }
    }
    Block {
        key: "priority"; name: qsTr("Priority")
        BlockForm {
            Box {
                width: parent.width
                title: qsTr("As Priority Input")
                ConfigurePriorityInputForm { width: parent.width; channel: form.channel }
            }
        }
    }
    Block {
        key: "zones"; name: qsTr("Zones"); meter: "meterPostFaderDriver"
        CrosspointStrips { channel: form.channel; onMuteWanted: form.toggleMute(crosspoint, title) }
    }
}
