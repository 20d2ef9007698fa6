import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// One input: its level, and its blocks in the order of the signal.
FocusScope {
    id: form

    required property QtObject channel
    /// The drivers and functions that the tools around a block take from it.
    readonly property var blocks: [
        { id: "source", name: qsTr("Source"), form: source, meter: channel.meterPostDigitalAttenDriver },
        { id: "peq", name: qsTr("PEQ"), form: equaliser, meter: channel.meterPostPEQDriver,
          bypass: channel.bandDriverInterface.bypassDriver, reset: channel.bandDriverInterface.reset }
    ]
    property string blockId: "peq"
    readonly property var block: blocks.find(block => block.id === blockId) || blocks[0]

    /// To the channel so many places further.
    signal stepped(int channels)

    Keys.onPressed: {
        const step = event.key === Qt.Key_Left ? -1 : event.key === Qt.Key_Right ? 1 : 0
        if (step && event.modifiers & Qt.ControlModifier)
            path.step(step)
        else if (step)
            stepped(step)
        else if (event.key === Qt.Key_M)
            channel.muteSwitchDriver.value = !channel.muteSwitchDriver.value
        else if (event.key === Qt.Key_B && block.bypass)
            block.bypass.value = !block.bypass.value
        else
            return
        event.accepted = true
    }

    RowLayout {
        anchors.fill: parent
        spacing: Style.panelGap

        LevelForm {
            Layout.fillHeight: true
            channel: form.channel
        }
        ColumnLayout {
            spacing: Style.smallSpacing

            PathBar {
                id: path
                Layout.fillWidth: true
                blocks: form.blocks
                current: form.block.id
                onChosen: form.blockId = id
            }
            ProcessTools {
                Layout.fillWidth: true
                block: form.block
            }
            Loader {
                Layout.fillWidth: true
                Layout.fillHeight: true
                focus: true
                sourceComponent: form.block.form
            }
        }
    }

    Component {
        id: source
        InputSource { channel: form.channel }
    }
    Component {
        id: equaliser
        PEQForm { driver: form.channel.bandDriverInterface }
    }
}
