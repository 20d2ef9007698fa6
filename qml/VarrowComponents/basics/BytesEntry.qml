import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// A string of bytes, typed as numbers of a base or as characters.
FocusScope {
    id: entry

    property alias label: field.label
    /// What errors call it.
    property string noun
    property bool offersText: false
    property int longest
    /// 0 for characters.
    property int base: 16

    readonly property var bytes: Array.from(base === 0 ? systemManager.convertPlainStringToList(field.text)
                                                       : systemManager.convertCustomIPFromQString(field.text, base))
    readonly property int wrongPlace: base === 0 ? field.text.search(/[^\x00-\xff]/)
                                                 : systemManager.verifyPresetCustomIPMessageFromQString(field.text, base)
    readonly property alias error: field.error

    function show(list) {
        field.text = base === 0 ? systemManager.convertCustomIPToPlainQString(list)
                                : systemManager.convertMIDIOrCustomIPToQString(list, base)
    }

    implicitHeight: field.implicitHeight

    TextEntry {
        id: field
        width: parent.width - format.width - Style.smallSpacing
        focus: true
        unwanted: null
        field.placeholderText: qsTr("none")
        hint: entry.bytes.length > 0 ? (entry.base === 0 && /[^ -~\xa1-\xac\xae-\xff]/.test(field.text)
                                        ? qsTr("%1 of %2 bytes, some invisible") : qsTr("%1 of %2 bytes"))
                                       .arg(entry.bytes.length).arg(entry.longest)
            : entry.base === 0 ? ""
            : qsTr("Bytes between commas or spaces, such as %1").arg(entry.base === 16 ? "C0,0B" : "192,11")
        error: {
            const place = entry.wrongPlace + 1
            if (place > 0 && entry.base === 0)
                return qsTr("Character %1 cannot be sent as one byte.").arg(place)
            if (place > 0)
                return qsTr("Invalid %1 (near character %2): bytes go from 0 to %3")
                    .arg(entry.noun).arg(place).arg(entry.base === 16 ? "FF" : 255)
            if (entry.bytes.length > entry.longest)
                return qsTr("%1 exceeded maximum byte length of %2 by %3")
                    .arg(entry.noun).arg(entry.longest).arg(entry.bytes.length - entry.longest)
            return ""
        }
    }
    Choice {
        id: format
        anchors.right: parent.right
        y: 4 * Style.unit
        width: 34 * Style.unit
        label: qsTr("Format of %1").arg(entry.label)
        labels: [qsTr("Hexadecimal"), qsTr("Decimal"), qsTr("Plain text")].slice(0, entry.offersText ? 3 : 2)
        values: [16, 10, 0].slice(0, labels.length)
        value: entry.base
        onActivated: {
            // What is no string in the old format was probably meant in the new one.
            const typed = entry.wrongPlace < 0 ? entry.bytes : null
            entry.base = value
            if (typed)
                entry.show(typed)
        }
    }
}
