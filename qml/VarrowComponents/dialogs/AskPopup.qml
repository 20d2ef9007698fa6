import QtQuick 2.15
import QtQuick.Controls 2.15

/// Asks one question at a time; the others wait. Give `ask` an object with
///   text, title           what is asked; the title may be missing
///   accept, reject        captions that name the act; without `reject` there is nothing to refuse
///   destructive           what is accepted cannot be undone
///   fields                what to enter: each with a label, and a text or whether it is checked. A text may have
///                         password, maximumLength, and error(text, all values), which says in a sentence why it
///                         cannot be taken.
///   accepted(...), rejected()     with the value of each field
Dialog {
    id: popup

    property var waiting: []
    readonly property var question: waiting.length > 0 ? waiting[0] : ({})
    readonly property var fields: question.fields || []
    property var values: []
    readonly property bool isAcceptable: values.every((value, place) => errorOf(place) === "")

    function errorOf(place) {
        const field = fields[place]
        return field && field.error ? field.error(values[place], values) : ""
    }
    function enter(place, value) {
        values = values.map((present, other) => other === place ? value : present)
    }

    function ask(question) {
        waiting = waiting.concat(question)
        if (!visible)
            show()
    }
    /// Forgets every question without an answer.
    function clear() {
        waiting = []
        close()
    }
    function show() {
        values = fields.map(field => field.checked === undefined ? field.text || "" : field.checked)
        open()
        // A thoughtless Enter destroys nothing.
        const first = entries.itemAt(0) || (question.destructive && question.reject ? rejectButton : acceptButton)
        first.forceActiveFocus()
    }
    function answer(isAccepted) {
        const answered = question, given = values
        waiting = waiting.slice(1)
        close()
        if (isAccepted && answered.accepted)
            answered.accepted(...given)
        else if (!isAccepted && answered.rejected)
            answered.rejected()
        if (waiting.length > 0 && !visible)
            show()
    }

    title: question.title || ""
    closePolicy: Popup.NoAutoClose
    width: 110 * Style.unit

    contentItem: Column {
        spacing: Style.smallSpacing
        Keys.onEscapePressed: popup.answer(false)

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
                        field.maximumLength: modelData.maximumLength || 32767
                        onEdited: {
                            isTouched = true
                            popup.enter(index, text)
                        }
                        onAccepted: {
                            if (popup.isAcceptable)
                                popup.answer(true)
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
    footer: Row {
        layoutDirection: Qt.RightToLeft
        spacing: Style.smallSpacing
        padding: 6 * Style.unit
        topPadding: 0

        Button {
            id: acceptButton
            text: popup.question.accept || qsTr("OK")
            highlighted: true
            litColour: popup.question.destructive ? Style.bad : Style.accent
            enabled: popup.isAcceptable
            Keys.onEscapePressed: popup.answer(false)
            onClicked: popup.answer(true)
        }
        Button {
            id: rejectButton
            visible: Boolean(popup.question.reject)
            text: popup.question.reject || ""
            Keys.onEscapePressed: popup.answer(false)
            onClicked: popup.answer(false)
        }
    }
}
