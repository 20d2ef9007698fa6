import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0

/// A text field under its name. Below it is room for what is wrong with the text, so that nothing moves when that shows.
FocusScope {
    id: entry

    property string label: ""
    /// What the unit can keep here: one of Texts. A text that it would not keep as it is never counts as edited or
    /// finished; whoever leaves it finds the last one that it would.
    property var limits: null
    /// In a sentence, why the text cannot be taken.
    property string error: limits ? limits.fault(text) : ""
    /// Stands in the error's place while there is none. By default it tells where a short text ends, while one types.
    property string hint: field.activeFocus && longest <= 64 ? qsTr("Up to %1 characters").arg(longest) : ""
    /// Letters beyond that many are left out.
    property int longest: limits ? limits.bytes : field.maximumLength
    property alias text: field.text
    /// What stands elsewhere and can change at any time, for the entry to show. What the user edits is the user's until it
    /// is finished, or given up by Esc. Without it the page sets the `text`.
    property var kept
    /// What stood there before the user began to edit.
    property var keptBefore
    property bool isEdited: false
    /// Letters that go at once, if any. Nobody sees the tab or the end of the line with which a text was copied, and it
    /// makes another password.
    property var unwanted: /[\0-\x1f]/g
    property alias field: field

    /// The user has pressed Enter, and nothing is wrong with the text.
    signal accepted()
    signal edited()
    /// The user has left the field, or pressed Enter.
    signal finished()

    /// Gives up what is being edited.
    function showKept() {
        const wasEmpty = text === ""
        isEdited = false
        if (kept !== undefined)
            text = keptBefore = kept
        // Who was about to write into the empty field still does.
        if (wasEmpty && field.activeFocus)
            field.selectAll()
    }
    function finish() {
        finished()
        showKept()
    }

    implicitWidth: field.implicitWidth
    implicitHeight: field.height + 7 * Style.unit

    onKeptChanged: {
        if (!isEdited)
            showKept()
    }
    Keys.onEscapePressed: {
        if (isEdited && kept !== undefined) {
            // Somebody else may have written there since.
            if (kept === field.taken) {
                text = keptBefore
                edited()
            }
            showKept()
        }
        // What it stands in may close.
        event.accepted = false
    }

    Label {
        height: 4 * Style.unit
        text: entry.label
        font.pixelSize: Style.smallText
        color: entry.enabled ? Style.secondaryText : Style.disabledText
        verticalAlignment: Text.AlignVCenter
    }
    TextField {
        id: field

        property string taken: ""
        property bool isTidying: false

        /// Leaves of what was typed what is wanted and fits. The rest goes at once: each step is another edit, and a table
        /// that was pasted by mistake has thousands of such letters.
        function tidy() {
            const typed = text.slice(0, cursorPosition)
            const wanted = entry.unwanted ? typed.replace(entry.unwanted, "") : typed
            // The field itself would count unwanted letters, too, and cut a password that was pasted with one before it.
            const fitting = wanted.slice(0, Math.max(0, entry.longest - length + cursorPosition))
            if (fitting === typed)
                return
            let same = 0
            while (same < fitting.length && fitting[same] === typed[same])
                ++same
            isTidying = true
            remove(same, cursorPosition)
            insert(same, fitting.slice(same))
            isTidying = false
        }

        y: 4 * Style.unit
        width: parent.width
        focus: true
        refused: entry.error !== ""
        Accessible.name: entry.label
        Spoken.name: entry.label
        Accessible.description: entry.error
        onAccepted: {
            if (!refused)
                entry.accepted()
        }
        onTextChanged: {
            // The unit joins a letter and its accent.
            if (!isTidying && entry.limits && entry.limits.fault(text) === "")
                taken = entry.limits.kept(text)
        }
        onTextEdited: {
            if (isTidying)
                return
            tidy()
            entry.isEdited = true
            // This signal comes before all that follows from the text, the error too.
            if (!entry.limits || entry.limits.fault(text) === "")
                entry.edited()
        }
        onEditingFinished: {
            if (!refused)
                entry.finish()
        }
        onActiveFocusChanged: {
            if (activeFocus || !entry.limits || !refused)
                return
            const last = taken
            remove(0, length)
            insert(0, last)
            entry.finish()
        }
    }
    Label {
        anchors.top: field.bottom
        width: parent.width
        height: 3 * Style.unit
        text: entry.error || entry.hint
        font.pixelSize: Style.smallText
        color: entry.error !== "" ? Style.bad : Style.secondaryText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
}
