import QtQuick 2.15

/// A whole number that is typed, or stepped with the arrows; outside its range it says what would do.
TextEntry {
    property int from: 0
    required property int to
    /// Enter goes on there: an hour without its minute is no time yet.
    property Item next: null
    readonly property int value: Number(text)
    readonly property bool isValid: /^\d+$/.test(text) && value >= from && value <= to

    /// With at least two digits, as on a clock.
    function show(number) {
        text = String(number).padStart(2, "0")
    }
    function step(by) {
        const count = to - from + 1
        show(isValid ? from + (value - from + by + count) % count : from)
    }

    width: 18 * Style.unit
    error: isValid ? "" : qsTr("%1 to %2").arg(from).arg(to)
    hint: ""
    unwanted: /\s/g
    field.horizontalAlignment: Text.AlignHCenter
    field.inputMethodHints: Qt.ImhDigitsOnly
    field.onActiveFocusChanged: Qt.callLater(field.activeFocus ? field.selectAll : field.deselect)
    // With the cursor between its digits another number would be typed into the old one.
    field.onReleased: {
        if (field.selectedText === "")
            Qt.callLater(field.selectAll)
    }
    Keys.onUpPressed: step(1)
    Keys.onDownPressed: step(-1)
    Keys.onReturnPressed: next ? next.forceActiveFocus(Qt.TabFocusReason) : event.accepted = false
    Keys.onEnterPressed: Keys.returnPressed(event)
}
