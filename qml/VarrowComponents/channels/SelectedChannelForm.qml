import QtQuick 2.15
import QtQuick.Layouts 1.15

/// One input or zone: its level, and its blocks in the order of the signal.
FocusScope {
    id: form

    required property QtObject channel
    default property list<Block> blocks
    property string blockKey: "peq"
    readonly property Block block: Array.from(blocks).find(block => block.key === blockKey) || blocks[0]
    readonly property string helpAnchor: blockLoader.item && blockLoader.item.helpAnchor || block.key

    /// The channel so many places further is wanted.
    signal stepped(int channels)

    /// Mutes or unmutes the channel, or one of its sends.
    function toggleMute(of, title) {
        const mute = of.muteSwitchDriver
        mute.value = !mute.value
        say(title + ": " + (mute.value ? qsTr("muted") : qsTr("not muted")))
    }

    /// Has a screen reader say it: most controls don't tell whose they are.
    function say(text) {
        word.visible = false
        word.Accessible.name = text
        word.visible = true
    }

    focus: true
    // What was said would be said again when the page comes back.
    onVisibleChanged: {
        if (!visible)
            word.visible = false
    }
    Keys.onPressed: {
        const step = event.key === Qt.Key_Left ? -1 : event.key === Qt.Key_Right ? 1 : 0
        if (step && event.modifiers & Qt.ControlModifier) {
            path.step(step)
            say(block.name)
        } else if (event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
            return
        else if (step) {
            stepped(step)
            if (!level.activeFocus)
                say(channel.numberedName)
        } else if (event.key === Qt.Key_M)
            toggleMute(channel, channel.numberedName)
        else if (event.key === Qt.Key_L)
            tools.listen()
        else if (event.key === Qt.Key_B && block.bypass) {
            tools.toggleBlock()
            say(block.name + ": " + (block.bypass.value ? qsTr("switched out") : qsTr("switched in")))
        } else
            return
        event.accepted = true
    }

    Item {
        id: word
        visible: false
        Accessible.role: Accessible.Notification

        // What was said may soon be untrue.
        Timer {
            interval: 2000
            running: word.visible
            onTriggered: word.visible = false
        }
    }
    RowLayout {
        anchors.fill: parent
        spacing: Style.panelGap

        LevelForm {
            id: level
            Layout.fillHeight: true
            channel: form.channel
        }
        ColumnLayout {
            spacing: Style.smallSpacing

            PathBar {
                id: path
                Layout.fillWidth: true
                channel: form.channel
                blocks: Array.from(form.blocks)
                current: form.block.key
                view: blockLoader
                onChosen: form.blockKey = id
            }
            ProcessTools {
                id: tools
                Layout.fillWidth: true
                channel: form.channel
                block: form.block
            }
            Loader {
                id: blockLoader
                Layout.fillWidth: true
                Layout.fillHeight: true
                sourceComponent: form.block.form
            }
        }
    }
}
