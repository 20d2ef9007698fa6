import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Window 2.15

/// A dialog of a page: what is put inside stands in a column, which scrolls when the window is too small, above two
/// buttons. Enter accepts, Esc rejects. Like every pop-up it closes without an answer on `Shell.closePopups`.
Dialog {
    id: dialog

    default property alias content: column.data
    /// Names the act.
    property string acceptText: qsTr("OK")
    /// Empty when there is nothing to refuse.
    property string rejectText: qsTr("Cancel")
    /// False while an entry is refused.
    property bool acceptable: true
    /// What is accepted cannot be undone.
    property bool destructive: false
    /// An icon before the title: "warning" or "info".
    property string sign: ""
    /// What F1 opens while it shows, if not the place of its page.
    property string helpPlace: ""
    /// Further buttons, or a note, at the other end of the buttons' row.
    property alias leftOfButtons: others.data
    /// Where the keyboard begins, if not at the first control.
    property Item firstControl: null
    /// The keyboard is on "Cancel" because everything else still waits for the unit.
    property bool beganWithoutControls: false
    /// What the window leaves for the content.
    readonly property real mostContentHeight: (Overlay.overlay ? Overlay.overlay.height : 0) - 2 * margins - topPadding
                                              - bottomPadding - implicitHeaderHeight - implicitFooterHeight

    /// Gives a button the keyboard. A thoughtless Enter destroys nothing.
    function focusAnswer() {
        const rejects = rejectText !== "" && (destructive || !acceptable)
        const answer = rejects ? rejectButton : acceptButton
        answer.forceActiveFocus()
    }
    /// Unless one of its controls has the keyboard already.
    function focusFirst() {
        if (!visible || contentItem.Window.activeFocusItem !== contentItem.parent)
            return
        const first = firstControl || contentItem.nextItemInFocusChain()
        beganWithoutControls = !acceptable && first === rejectButton
        if (first === acceptButton || first === rejectButton)
            focusAnswer()
        else
            first.forceActiveFocus(Qt.TabFocusReason)
    }
    function answerKey(event) {
        if (event.key === Qt.Key_Escape)
            reject()
        else if (event.key !== Qt.Key_Return && event.key !== Qt.Key_Enter)
            return
        else if (acceptable)
            accept()
        event.accepted = true
    }

    width: 110 * Style.unit
    height: Math.min(implicitHeight, Overlay.overlay ? Overlay.overlay.height - 2 * margins : 0)
    contentHeight: column.height
    closePolicy: Popup.NoAutoClose
    onAboutToShow: {
        if (helpPlace !== "")
            Shell.dialogWithHelp = dialog
        Qt.callLater(focusFirst)
    }
    // What it needs from the unit has come.
    onAcceptableChanged: {
        if (acceptable && beganWithoutControls && rejectButton.activeFocus)
            rejectButton.focus = false
        beganWithoutControls = false
    }
    // Or the next opening would begin where this one has ended. Whatever had the keyboard loses it to the content.
    onAboutToHide: {
        contentItem.focus = true
        contentItem.focus = false
    }

    header: Label {
        visible: dialog.title !== ""
        text: dialog.title
        font.pixelSize: Style.titleText
        font.weight: Font.Medium
        // Names of files tell themselves apart at their ends.
        wrapMode: Text.Wrap
        padding: dialog.padding
        leftPadding: dialog.padding + (dialog.sign === "" ? 0 : 8 * Style.unit)
        bottomPadding: 0

        Icon {
            x: dialog.padding
            y: dialog.padding + (parent.contentHeight - height) / 2
            width: 5 * Style.unit
            visible: dialog.sign !== ""
            name: dialog.sign || "info"
            color: dialog.sign === "warning" ? Style.bad : Style.accent
        }
    }
    contentItem: Flickable {
        id: view
        contentHeight: column.height
        interactive: contentHeight > height + 1
        clip: interactive
        boundsBehavior: Flickable.StopAtBounds
        ScrollBar.vertical: ScrollBar { policy: view.interactive ? ScrollBar.AsNeeded : ScrollBar.AlwaysOff }
        Keys.onPressed: dialog.answerKey(event)
        // What follows a file dialog opens before the window has the keyboard back. And a control that can no longer be
        // used loses it.
        Window.onActiveChanged: Qt.callLater(dialog.focusFirst)
        Window.onActiveFocusItemChanged: Qt.callLater(dialog.focusFirst)

        Column {
            id: column
            width: parent.width
            spacing: Style.smallSpacing
        }
    }
    footer: Row {
        layoutDirection: Qt.RightToLeft
        spacing: Style.smallSpacing
        padding: dialog.padding
        topPadding: 0
        Keys.onPressed: dialog.answerKey(event)

        Button {
            id: acceptButton
            text: dialog.acceptText
            highlighted: true
            litColour: dialog.destructive ? Style.bad : Style.accent
            enabled: dialog.acceptable
            onClicked: dialog.accept()
            // A double click is one answer: the next question may have the same button.
            onDoubleClicked: { }
        }
        Button {
            id: rejectButton
            visible: text !== ""
            text: dialog.rejectText
            onClicked: dialog.reject()
            onDoubleClicked: { }
        }
        Item {
            width: dialog.availableWidth - acceptButton.width - parent.spacing
                   - (rejectButton.visible ? rejectButton.width + parent.spacing : 0)
            height: Style.touchSize
            visible: others.children.length > 0

            Row {
                id: others
                spacing: Style.smallSpacing
            }
        }
    }
}
