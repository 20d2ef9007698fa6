import QtQuick 2.15
import QtQuick.Controls 2.15

/// A text field under its name. Below it is room for what is wrong with the text, so that nothing moves when that shows.
FocusScope {
    id: entry

    property string label: ""
    /// In a sentence, why the text cannot be taken.
    property string error: ""
    /// Stands in the error's place while there is none. By default it tells where a short text ends, while one types.
    property string hint: field.activeFocus && field.maximumLength <= 64
                          ? qsTr("Up to %1 characters").arg(field.maximumLength) : ""
    property alias text: field.text
    property alias field: field

    signal accepted()
    signal edited()

    implicitWidth: field.implicitWidth
    implicitHeight: field.height + 7 * Style.unit

    Label {
        height: 4 * Style.unit
        text: entry.label
        font.pixelSize: Style.smallText
        color: entry.enabled ? Style.secondaryText : Style.disabledText
        verticalAlignment: Text.AlignVCenter
    }
    TextField {
        id: field
        y: 4 * Style.unit
        width: parent.width
        focus: true
        refused: entry.error !== ""
        Accessible.name: entry.label
        Accessible.description: entry.error
        onAccepted: entry.accepted()
        onTextEdited: entry.edited()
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
