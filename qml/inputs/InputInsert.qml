import QtQuick 2.15

/// An insert of an input: patched by hand, or given to the echo canceller.
Loader {
    id: insert

    required property QtObject channel
    /// 0 is A, 1 is B.
    property int insertIndex: 0
    readonly property QtObject aec: insertIndex === 0 ? channel.aecChannelInsertA : channel.aecChannelInsertB
    readonly property string helpAnchor: aec ? "aec" : ""
    /// Stays while the form goes.
    property QtObject lastAEC: null

    onAecChanged: lastAEC = aec || lastAEC
    sourceComponent: aec && lastAEC ? cancelled : byHand

    Component {
        id: byHand
        InsertForm { channel: insert.channel; insertIndex: insert.insertIndex; echoCanceller: systemManager.aecBackend }
    }
    Component {
        id: cancelled
        AECForm { assigned: insert.lastAEC }
    }
}
