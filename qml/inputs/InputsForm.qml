import QtQuick 2.15
import VarrowComponents 1.0

/// The inputs; a stereo pair is one.
ChannelsForm {
    id: page

    name: qsTr("Inputs")
    channels: systemManager.inputChannelBackendsNoRHS
    number: systemManager.selectedInput
    strip: InputStrip { onOpened: page.show({ channel: channel.channelNumber, block: block }) }
    channelView: SelectedInputForm { channel: page.channel }
}
