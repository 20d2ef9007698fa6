import QtQuick 2.15
import VarrowComponents 1.0

/// One zone. Its blocks stand in the order of the signal.
SelectedChannelForm {
    id: form

    Block {
        key: "sources"; name: qsTr("Sources"); meter: "meterPostExtInDriver"
        SourceSelector { selector: form.channel.sourceSelector }
    }
    Block {
        key: "mix"; name: qsTr("Mix"); meter: "meterPostMatrixDriver"
        CrosspointStrips { channel: form.channel; onMuteWanted: form.toggleMute(crosspoint, title) }
    }
    Block {
        key: "priority"; name: qsTr("Priority")
        PriorityInputsForm { channel: form.channel }
    }
    Block {
        key: "insert"; name: qsTr("Insert")
        bypass: form.channel.insertAReturnAssigned ? form.channel.insertABypassDriver : null
        InsertForm { channel: form.channel }
    }
    Block {
        key: "peq"; name: qsTr("PEQ"); meter: "meterPostPEQDriver"; backend: form.channel.bandDriverInterface
        PEQForm { driver: form.channel.bandDriverInterface }
    }
    Block {
        key: "geq"; name: qsTr("GEQ"); meter: "meterPostGEQDriver"; backend: form.channel.geqFormBackend
        GEQForm { backend: form.channel.geqFormBackend }
    }
    Block {
        key: "comp"; name: qsTr("Comp"); meter: "meterPostCompDriver"; backend: form.channel.compressorBackend
        CompressorForm { backend: form.channel.compressorBackend }
    }
    Block {
        key: "ambient"; name: qsTr("Ambient"); backend: form.channel.ambientCompensatorBackend
        meter: "meterPostFaderDriver"
        AmbientCompensation { backend: form.channel.ambientCompensatorBackend }
    }
    Block {
        key: "delay"; name: qsTr("Delay"); backend: form.channel.delayBackend
        DelayForm { backend: form.channel.delayBackend; unitDriver: systemManager.delaySettingsUnitZoneDriver }
    }
    Block {
        key: "crossover"; name: qsTr("Crossover")
        bypass: form.channel.numberOfXOvers > 0 ? form.channel.bypassXOversDriver : null

        function harmOfBypass() {
            return form.channel.crossover.feedsOutputs()
                 ? qsTr("Each way of %1 then plays all frequencies, which can destroy its tweeters. Turn the amplifiers down first.")
                       .arg(form.channel.numberedName) : ""
        }
        XOvers { zone: form.channel }
    }
    Block {
        key: "limiter"; name: qsTr("Limiter"); meter: "meterPostLimiterDriver"
        backend: form.channel.limiterBackend
        LimiterForm { backend: form.channel.limiterBackend }
    }
    Block {
        key: "outputs"; name: qsTr("Outputs")
        ZoneOutputs { channel: form.channel }
    }
}
