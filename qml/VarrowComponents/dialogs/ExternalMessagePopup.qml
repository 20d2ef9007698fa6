import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import "qrc:/qml/ZuQml/ZuNet"

/// Edits a MIDI string and a message for a host in the network, or one of them. It waits until `fill` gives it what
/// there is; `entered` tells what the user has made of it. Strings are lists of bytes, and an empty one means none.
PageDialog {
    id: dialog

    property bool hasMIDI: true
    property bool hasIP: true
    /// In bytes. Those of a soft control.
    property int longestMIDI: 50
    property int longestMessage: 50
    /// What errors call a string.
    property string noun: qsTr("External Control String")
    property bool isReadOnly: false
    property bool isFilled: false
    /// What `entered` tells, as it is in the fields, and as `fill` has shown it.
    readonly property var values: [midi.bytes, address.text.trim(), protocol.value === 0, Number(port.text), message.bytes]
    property var shown: []

    signal entered(var midi, string address, bool isTCP, int port, var message)

    function fill(midiBytes, addressText, isTCP, portNumber, messageBytes) {
        midi.show(midiBytes)
        address.text = addressText
        protocol.value = isTCP ? 0 : 1
        port.text = addressText === "" && portNumber === 0 ? "" : portNumber
        message.show(messageBytes)
        shown = values
        isFilled = true
        if (!isReadOnly)
            (hasMIDI ? midi : address).forceActiveFocus()
    }

    width: 150 * Style.unit
    showsChannels: false
    acceptable: isFilled && !isReadOnly && [midi, address, port, message].every(entry => entry.error === "")
    onAccepted: entered(...values)

    Column {
        width: parent.width
        spacing: Style.smallSpacing
        enabled: dialog.isFilled && !dialog.isReadOnly

        BytesEntry {
            id: midi
            width: parent.width
            visible: dialog.hasMIDI
            label: qsTr("MIDI string")
            noun: dialog.noun
            longest: dialog.longestMIDI
        }
        Rectangle {
            width: parent.width
            height: 1
            visible: dialog.hasMIDI && dialog.hasIP
            color: Style.border
        }
        RowLayout {
            width: parent.width
            visible: dialog.hasIP
            spacing: Style.smallSpacing

            TextEntry {
                id: address
                Layout.fillWidth: true
                label: qsTr("IP address")
                error: {
                    // It may go to all devices of a network at once: that is how computers are woken.
                    const target = text.trim(), oneDevice = target.replace(/\.255$/, ".1")
                    return message.bytes.length === 0 ? ""
                         : !systemManager.isIPAddressValid(oneDevice) ? qsTr("Where to? Four numbers, such as 10.0.0.20.")
                         : target !== oneDevice && protocol.value === 0 ? qsTr("Only UDP reaches a whole network.") : ""
                }
            }
            TextEntry {
                id: port
                Layout.preferredWidth: 42 * Style.unit
                label: qsTr("Port")
                error: text === "" && message.bytes.length === 0 || /^\s*\d+\s*$/.test(text) && Number(text) <= 65535
                       ? "" : qsTr("Port must be from 0 to 65535")
            }
            Choice {
                id: protocol
                Layout.preferredWidth: 34 * Style.unit
                Layout.topMargin: Style.unit
                asButtons: true
                label: qsTr("Protocol")
                labels: ["TCP", "UDP"]
                onActivated: protocol.value = value
            }
        }
        BytesEntry {
            id: message
            width: parent.width
            visible: dialog.hasIP
            label: qsTr("IP message")
            offersText: true
            noun: dialog.noun
            longest: dialog.longestMessage
        }
    }
}
