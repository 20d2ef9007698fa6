import QtQuick 2.15
import VarrowComponents 1.0

/// The mark of an input's insert, which names the echo canceller that is on it.
BlockMark {
    required property QtObject channel
    /// "A", for a near end, or "B".
    required property string letter
    readonly property QtObject aec: channel["aecChannelInsert" + letter]
    readonly property bool isNearEnd: letter === "A"

    key: "insert" + letter
    text: aec ? qsTr("AEC%1").arg(aec.channelNumber + 1) : "I" + letter
    note: !aec ? "" : aec.isMultiMic ? (isNearEnd ? qsTr("N multi") : qsTr("F multi")) : isNearEnd ? qsTr("Near") : qsTr("Far")
    name: !aec ? qsTr("Insert %1").arg(letter)
               : (isNearEnd ? qsTr("AEC %1 Near End") : qsTr("AEC %1 Far End")).arg(aec.channelNumber + 1)
                 + (aec.isMultiMic ? qsTr(", multi-mic") : "")
    bypass: channel[key + "ReturnAssigned"] ? channel[key + "BypassDriver"] : null
}
