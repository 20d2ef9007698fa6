import QtQuick 2.15
import QtQuick.Controls 2.15

/// Asks one question at a time; the others wait. Give `ask` an object with
///   text, title           what is asked; the title may be missing
///   accept, reject        captions that name the act; without `reject` there is nothing to refuse
///   destructive           what is accepted cannot be undone
///   field                 a text to enter: label, text, password, maximumLength, and error(text), which says in a
///                         sentence why a text cannot be taken
///   accepted(text), rejected()
Dialog {
    id: popup

    property var waiting: []
    readonly property var question: waiting.length > 0 ? waiting[0] : ({})
    readonly property var entry: question.field || null
    readonly property string error: entry && entry.error ? entry.error(input.text) : ""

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
        input.text = entry && entry.text || ""
        open()
        if (entry)
            input.forceActiveFocus()
        else
            acceptButton.forceActiveFocus()
    }
    function answer(isAccepted) {
        const answered = question, text = input.text
        waiting = waiting.slice(1)
        close()
        if (isAccepted && answered.accepted)
            answered.accepted(text)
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
            text: popup.question.text || ""
            wrapMode: Text.Wrap
            lineHeight: 1.3
        }
        Label {
            visible: popup.entry !== null
            topPadding: Style.smallSpacing
            text: popup.entry && popup.entry.label || ""
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
        TextField {
            id: input
            visible: popup.entry !== null
            width: parent.width
            echoMode: popup.entry && popup.entry.password ? TextInput.Password : TextInput.Normal
            maximumLength: popup.entry && popup.entry.maximumLength || 32767
            refused: popup.error !== ""
            Accessible.name: popup.entry && popup.entry.label || ""
            onAccepted: {
                if (popup.error === "")
                    popup.answer(true)
            }
        }
        Label {
            visible: popup.error !== ""
            width: parent.width
            text: popup.error
            color: Style.bad
            wrapMode: Text.Wrap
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
            enabled: popup.error === ""
            Keys.onReturnPressed: clicked()
            Keys.onEscapePressed: popup.answer(false)
            onClicked: popup.answer(true)
        }
        Button {
            visible: Boolean(popup.question.reject)
            text: popup.question.reject || ""
            Keys.onReturnPressed: clicked()
            Keys.onEscapePressed: popup.answer(false)
            onClicked: popup.answer(false)
        }
    }
}
