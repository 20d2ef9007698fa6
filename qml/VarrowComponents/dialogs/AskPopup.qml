import QtQuick 2.15
import QtQuick.Controls 2.15

/// Asks one question at a time; the others wait. Give `ask` an object with
///   text, title           what is asked; the title may be missing
///   accept, reject        captions that name the act; without `reject` there is nothing to refuse
///   destructive           what is accepted cannot be undone
///   sign                  "warning" for what has gone wrong, "info" for what is only good to know
///   stays                 it is still true when pop-ups close, and waits until the user has seen it
///   ofUnit                the same, but only as long as the unit is connected
///   fields                what to enter: each with a label, and a text or whether it is checked. A text may have
///                         password, limits, which are one of Texts, or else maximumLength, and error(text, all
///                         values), which says in a sentence why it cannot be taken. One that isAddress is taken
///                         without the blanks with which it was copied.
///   accepted(...), rejected()     with the value of each field
///   about()               what the question names, as it is now: once somebody else has changed that, accepting does
///                         nothing, and the user is told
PageDialog {
    id: popup

    property var waiting: []
    readonly property var question: waiting.length > 0 ? waiting[0] : ({})
    readonly property var fields: question.fields || []
    property var values: []
    /// The question that they belong to: one that has to make room for a moment keeps them.
    property var asked: null

    function errorOf(place) {
        const field = fields[place]
        if (!field || asked !== question)
            return ""
        return field.limits && field.limits.fault(values[place]) || field.error && field.error(values[place], values) || ""
    }
    function enter(place, value) {
        values = values.map((present, other) => other === place ? value : present)
    }

    function ask(question) {
        if (question.about)
            question.named = question.about()
        waiting = waiting.concat(question)
        showNext()
    }
    /// Forgets the other questions, without an answer.
    function keep(filter) {
        waiting = waiting.filter(filter)
        // While one closes for a moment, what is being typed would go to the page, such as into a password.
        if (question !== asked)
            close()
        // Only after all pop-ups have closed.
        Qt.callLater(showNext)
    }
    /// Answers those of the unit with no.
    function refuseOfUnit() {
        const refused = waiting.filter(question => question.ofUnit)
        keep(question => !question.ofUnit)
        refused.filter(question => question.rejected).forEach(question => question.rejected())
    }
    function showNext() {
        if (waiting.length > 0 && !visible)
            show()
    }
    function show() {
        if (asked !== question)
            values = fields.map(field => field.checked === undefined ? field.text || "" : field.checked)
        asked = question
        open()
        if (entries.count > 0)
            entries.itemAt(0).forceActiveFocus(Qt.TabFocusReason)
        else
            focusAnswer()
    }
    function answer(isAccepted) {
        // Somebody else may have taken a name since it was typed.
        if (isAccepted && values.some((value, place) => errorOf(place) !== "")) {
            values = values.slice()
            return show()
        }
        const answered = question, given = values
        waiting = waiting.slice(1)
        if (isAccepted && answered.about && answered.about() !== answered.named)
            ask(Shell.outdated)
        else if (isAccepted && answered.accepted)
            answered.accepted(...given)
        else if (!isAccepted && answered.rejected)
            answered.rejected()
        showNext()
    }

    title: question.title || ""
    acceptText: question.accept || qsTr("OK")
    rejectText: question.reject || ""
    destructive: Boolean(question.destructive)
    sign: question.sign || ""
    acceptable: values.every((value, place) => errorOf(place) === "")
    onAccepted: answer(true)
    onRejected: answer(false)

    Connections {
        target: Shell
        function onClosePopups() { popup.keep(question => question.stays || question.ofUnit) }
    }
    Label {
        width: parent.width
        visible: text !== ""
        text: popup.question.text || ""
        wrapMode: Text.Wrap
        lineHeight: 1.3
    }
    Item {
        width: 1
        height: Style.unit
        visible: entries.count > 0
    }
    Repeater {
        id: entries
        model: popup.fields

        Loader {
            width: parent.width
            sourceComponent: modelData.checked === undefined ? textField : checkBox

            Component {
                id: textField
                TextEntry {
                    // What is missing is no fault before somebody has begun.
                    property bool isTouched: popup.values[index] !== ""

                    focus: true
                    label: modelData.label || ""
                    text: modelData.text || ""
                    error: isTouched ? popup.errorOf(index) : ""
                    field.echoMode: modelData.password ? TextInput.Password : TextInput.Normal
                    longest: modelData.limits ? modelData.limits.bytes : modelData.maximumLength || 32767
                    onEdited: {
                        isTouched = true
                        popup.enter(index, modelData.isAddress ? text.trim() : text)
                    }
                }
            }
            Component {
                id: checkBox
                CheckBox {
                    focus: true
                    text: modelData.label
                    checked: modelData.checked
                    onToggled: popup.enter(index, checked)
                }
            }
        }
    }
}
