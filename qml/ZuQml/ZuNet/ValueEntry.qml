import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Takes a typed value for the control that made it, and goes away with it. Enter, Tab, a click elsewhere and the key of
/// another area set the value, Esc leaves it. What is no value stays, in red, and says why.
Popup {
    id: entry

    required property Item control
    /// Has the keyboard again afterwards: the control, or what opened the entry from elsewhere.
    required property Item opener
    /// The control's raw value when it opened.
    required property int valueBefore
    property alias text: field.text
    /// The text that was offered is rounded: by itself it sets nothing.
    property bool isEdited: false
    property string refusal: ""

    function selectAll() {
        field.selectAll()
    }
    /// False when the text is refused.
    function take() {
        // What an input method still composes is part of the text.
        Qt.inputMethod.commit()
        refusal = isEdited ? control.refusal(text) : ""
        if (refusal !== "")
            return false
        if (isEdited)
            control.enter(text)
        close()
        return true
    }
    /// For who is elsewhere already: a text that is refused goes, and a line in the window's head says so. So does one that
    /// was left here while a preset or somebody else has set the value.
    function takeOrTell() {
        if (isEdited && control.raw !== valueBefore)
            refusal = qsTr("The value has changed meanwhile.")
        else if (take())
            return
        Shell.tell(qsTr("Not set. %1").arg(refusal), "warning")
        close()
    }
    /// What a click elsewhere lands on: the control's dialog, which keeps clicks from all below it, or the whole window.
    function surface() {
        const overlay = control.Overlay.overlay
        let item = control
        while (item && item.parent !== overlay)
            item = item.parent
        return item || overlay
    }
    function takeAndGoOn(isForward) {
        if (take())
            opener.nextItemInFocusChain(isForward).forceActiveFocus(isForward ? Qt.TabFocusReason : Qt.BacktabFocusReason)
    }

    parent: control.entryPlace
    x: (parent.width - width) / 2
    y: (parent.height - height) / 2
    width: Math.max(20 * Style.unit, parent.width)
    height: Style.touchSize
    padding: 0
    focus: true
    background: null
    closePolicy: Popup.NoAutoClose
    // The hand is still on the strip beneath, which stays there as long.
    Component.onCompleted: contentItem.parent.hoverEnabled = field.hoverEnabled = false
    onClosed: {
        opener.forceActiveFocus(Qt.MouseFocusReason)
        destroy()
    }

    Connections {
        target: entry.control
        enabled: entry.visible
        // It is out of view, such as a strip that the wheel has moved away.
        function onVisibleChanged() { entry.takeOrTell() }
        function onDriverChanged() { entry.close() }
    }
    MouseArea {
        // Sees the click elsewhere, and lets it through.
        parent: entry.surface()
        anchors.fill: parent
        z: parent === entry.control.Overlay.overlay ? -1 : 1
        enabled: entry.visible
        acceptedButtons: Qt.AllButtons
        onPressed: {
            mouse.accepted = false
            entry.takeOrTell()
        }
    }
    Connections {
        target: Shell
        function onLeaving() { entry.takeOrTell() }
        function onDropEntry() { entry.close() }
    }
    Timer {
        id: opening
        interval: Qt.styleHints.mouseDoubleClickInterval
        running: true
    }
    TextField {
        id: field
        anchors.fill: parent
        focus: true
        refused: entry.refusal !== ""
        font.pixelSize: Style.valueText
        horizontalAlignment: TextInput.AlignHCenter
        inputMethodHints: Qt.ImhPreferNumbers
        Accessible.name: entry.control.Accessible.name
        Accessible.description: entry.refusal
        // The third click of a triple one, which selects all as in any field.
        onReleased: {
            if (opening.running)
                Qt.callLater(selectAll)
        }
        onTextEdited: {
            entry.isEdited = true
            entry.refusal = ""
        }
        // Or the dialog around it would close instead.
        Keys.onShortcutOverride: event.accepted = event.key === Qt.Key_Escape
        Keys.onEscapePressed: entry.close()
        Keys.onReturnPressed: entry.take()
        Keys.onEnterPressed: entry.take()
        Keys.onTabPressed: entry.takeAndGoOn(true)
        Keys.onBacktabPressed: entry.takeAndGoOn(false)

        ToolTip {
            visible: field.refused && entry.visible
            delay: 0
            closePolicy: Popup.NoAutoClose
            text: entry.refusal
        }
    }
}
