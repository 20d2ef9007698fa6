import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What a block of an input, a zone or a crossover way can do as a whole.
Row {
    id: tools

    required property QtObject channel
    required property Block block
    property int way: -1

    readonly property BlockTools blocks: BlockTools { }
    readonly property var offered: systemManager.blockTools(block.key)
    readonly property int libraryType: blocks.libraryOf(block, channel)
    readonly property bool canCopy: offered.copy >= 0

    /// The library is about to open.
    signal leaving()

    /// Switches the block in or out. Where that could do harm, it asks first.
    function toggleBlock() {
        const bypass = block.bypass, harm = bypass.value ? "" : block.harmOfBypass()
        if (harm === "")
            bypass.value = !bypass.value
        else
            Shell.ask({ title: qsTr("Switch %1 out?").arg(block.name), text: harm,
                        accept: qsTr("Switch out"), reject: qsTr("Cancel"), destructive: true,
                        accepted: () => bypass.value = true })
    }
    function listen() {
        if (offered.listen)
            blocks.toggleListening(channel, way, offered.listen)
    }
    /// Of three functions of the backend the one for this kind of place, for the block that is open now.
    function copier(ofInput, ofZone, ofWay) {
        const name = channel.isInputChannel ? ofInput : way < 0 ? ofZone : ofWay
        const given = [channel.channelNumber].concat(way < 0 ? [] : [way], offered.copy)
        return () => systemManager.copyResetBackend[name](...given)
    }

    visible: Boolean(block.bypass || offered.listen) || canCopy || libraryType >= 0
    spacing: Style.smallSpacing

    component Listen: Button {
        property Item tools
        property int point

        visible: point > 0
        litColour: Style.listen
        highlighted: tools.blocks.isListening(tools.channel, tools.way, point)
        Spoken.role: Accessible.CheckBox
        Spoken.checked: highlighted
        onClicked: tools.blocks.toggleListening(tools.channel, tools.way, point)
    }

    ToggleSwitch {
        text: qsTr("In")
        inverted: true
        driver: tools.block.bypass || null

        function flip() { tools.toggleBlock() }
    }
    Listen { tools: parent; point: parent.offered.listen; text: qsTr("Listen") }
    Listen {
        tools: parent
        point: parent.block.hasSecondPoint ? parent.offered.alsoListen : 0
        text: parent.offered.alsoListenText
    }
    Button {
        visible: tools.canCopy
        text: qsTr("Reset...")
        onClicked: Shell.ask({
            title: (tools.way < 0 ? qsTr("Reset %1 of %2?") : qsTr("Reset %1 of this way of %2?"))
                   .arg(tools.block.name).arg(tools.channel.numberedName),
            accept: qsTr("Reset"), reject: qsTr("Cancel"), destructive: true, about: () => tools.channel.numberedName,
            accepted: tools.copier("resetInputElement", "resetZoneElement", "resetWayElement")
        })
    }
    Button {
        visible: tools.canCopy
        text: qsTr("Copy To...")
        onClicked: Shell.pick(tools.copier("createInputCopyToGridSelection", "createZoneCopyToGridSelection",
                                           "createZoneWayCopyToGridSelection")())
    }
    Button {
        visible: tools.canCopy
        text: qsTr("Copy From...")
        onClicked: Shell.pick(tools.copier("createInputCopyFromGridSelection", "createZoneCopyFromGridSelection",
                                           "createZoneWayCopyFromGridSelection")())
    }
    Button {
        visible: tools.libraryType >= 0
        text: qsTr("Library...")
        onClicked: {
            const isInput = tools.channel.isInputChannel, number = tools.channel.channelNumber
            tools.leaving()
            Shell.openLibrary(isInput ? number : -1, isInput ? -1 : number, tools.way, tools.libraryType,
                              tools.block.key === "peq")
        }
    }
}
