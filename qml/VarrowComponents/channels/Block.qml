import QtQuick 2.15

/// One block of a SelectedChannelForm. What stands in it is its form, which is made while the block is open.
QtObject {
    /// What strips and other pages open it by, and its row of BlockTools.
    required property string key
    required property string name
    /// The channel's property with the level behind it, if there is one.
    property string meter: ""
    /// Gives the tools around the form their `bypassDriver`, if it has one.
    property QtObject backend: null
    property QtObject bypass: backend && backend.bypassDriver || null
    /// The block's second point, if it has one, has something to listen to.
    property bool hasSecondPoint: true

    default property Component form

    /// What harm it does to switch the block out now, in a sentence.
    function harmOfBypass() { return "" }
}
