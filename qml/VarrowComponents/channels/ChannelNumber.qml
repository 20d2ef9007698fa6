import QtQuick 2.15

/// The number of a channel, or both of a pair.
PlainText {
    property QtObject channel
    property bool isShort: false

    visible: !channel.isZoneExpanderCross
    text: channel.channelNumber + 1 + (channel.isStereoLHS && !isShort ? "/" + (channel.channelNumber + 2) : "")
    font.family: Style.narrowFamily
    font.pixelSize: Style.smallText
    color: systemManager.contrastColourForIndex(channel.colourIndex)
    horizontalAlignment: Text.AlignHCenter
}
