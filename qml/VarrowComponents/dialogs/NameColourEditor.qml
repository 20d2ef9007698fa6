import QtQuick 2.15
import QtQuick.Controls 2.15

/// A channel's name and colour in a pop-up, and the tools of the whole channel. Esc takes back what is being typed.
Popup {
    id: editor

    required property QtObject channel

    padding: 4 * Style.unit
    focus: true
    // The press that closes it presses nothing else.
    modal: true
    dim: false
    closePolicy: Popup.CloseOnPressOutside
    // Whoever names a channel does so while others pair theirs.
    showsChannels: false
    onChannelChanged: {
        // The channel has gone, or into a pair. What is still being typed is for no other.
        if (visible)
            systemManager.forceCloseAllPopups(false)
    }
    onOpened: fields.editName()

    contentItem: NameColourFields {
        id: fields
        channel: editor.channel
        onAccepted: editor.close()
        Keys.onEscapePressed: editor.close()

        ProcessTools {
            topPadding: Style.smallSpacing
            channel: editor.channel
            block: Block { key: "channel"; name: editor.channel.numberedName }
            onLeaving: editor.close()
        }
    }
}
