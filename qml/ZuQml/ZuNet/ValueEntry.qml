import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Takes a typed value for the control that made it, and goes away with it. What is no value stays, in red.
Popup {
    id: entry

    property Item control
    /// Has the keyboard again afterwards: the control, or what opened the entry from elsewhere.
    property Item opener
    property alias text: field.text

    function selectAll() {
        field.selectAll()
    }

    parent: control.entryPlace
    x: (parent.width - width) / 2
    y: (parent.height - height) / 2
    width: Math.max(20 * Style.unit, parent.width)
    height: Style.touchSize
    padding: 0
    focus: true
    background: null
    onClosed: {
        opener.forceActiveFocus()
        destroy()
    }

    TextField {
        id: field
        anchors.fill: parent
        focus: true
        font.pixelSize: Style.valueText
        horizontalAlignment: TextInput.AlignHCenter
        inputMethodHints: Qt.ImhPreferNumbers
        Accessible.name: control.label
        onTextEdited: refused = false
        onAccepted: {
            refused = !control.enter(text)
            if (!refused)
                entry.close()
        }
    }
}
