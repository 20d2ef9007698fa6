pragma Singleton
import QtQuick 2.15

/// What pages ask of the window around them. There is one of each thing there, so that none covers another.
QtObject {
    /// A question, as AskPopup takes it. It waits until those before it are answered.
    signal ask(var question)
    /// What to tell instead of doing what was about something that somebody else has changed meanwhile.
    readonly property var outdated: ({
        title: qsTr("Nothing was changed"), sign: "warning",
        text: qsTr("What this is about has just changed. Look at it again first.")
    })
    /// For whoever is about to set the unit's clock.
    readonly property string aboutClock: qsTr("Setting the clock forward recalls the last scheduled preset that it skips.")
    /// A line in the window's head that goes away by itself. Its sign is "check" for what has succeeded, or "warning".
    signal tell(string text, string sign)
    /// Whether a text that was typed may replace the present one of `place`. If that is none of the `known` ones, somebody
    /// else has written there since, or has put another thing there: then the user is told.
    function mayReplace(present, typed, known, place) {
        if (typed === present || known.includes(present))
            return true
        tell(qsTr("Somebody else has changed %1. What you typed was not taken.").arg(place), "warning")
        return false
    }
    /// What a backend's create...Selection returned, to choose from. The answer goes to that backend.
    signal pick(QtObject model)
    /// There is something else to choose from: while a picker of that backend is open, it shows what `create` returns.
    signal pickAgain(QtObject backend, var create)
    /// A file on the user's computer, to open or to `save`. With the dialog's `title`, a `filter` such as
    /// "Text files (*.txt)", for saving a proposed `name` and its `suffix`, accepted(url) and, if needed, rejected().
    /// With `several` it is accepted(urls).
    signal chooseFile(var choice)
    /// The library of a block or a channel; -1 for what its place is not.
    signal openLibrary(int input, int zone, int way, int type, bool isPrimaryPEQ)
    /// Another page: the names of its area and tab, and what to show there. Without a tab the area stays where it was.
    function go(area, tab, subject) { pageWanted(area, tab || "", subject) }
    signal pageWanted(string area, string tab, var subject)
    /// A key is about to open another area: what a click there would finish first is finished now.
    signal leaving()
    /// What was being asked or chosen may be gone: every dialog, pop-up and menu closes by itself, without an answer. Where
    /// only channels have come, gone or been paired, dialogs that show none stay open, and so does a channel's name.
    signal closePopups(bool forOtherChannels)
    /// Comes before it: a value that is being typed, perhaps in one of those dialogs, is not set.
    signal dropEntry()
    /// The dialog that was opened last, of those that have a place of their own in the help.
    property QtObject dialogWithHelp: null
}
