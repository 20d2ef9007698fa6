import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// An insert of an input or a zone: the signal leaves by the send, and what comes back by the return takes its place.
BlockForm {
    id: form

    required property QtObject channel
    /// 0 is A, 1 an input's B.
    property int insertIndex: 0
    /// The echo canceller, where the insert can be given to it.
    property QtObject echoCanceller: null

    readonly property string prefix: insertIndex === 0 ? "insertA" : "insertB"
    readonly property bool isReturned: channel[prefix + "ReturnAssigned"]
    /// Either half of the channel goes to a socket or an echo canceller.
    readonly property bool isSent: [channel, channel.stereoRHSBackend]
        .some(half => half && half[prefix + "SendLabel"] !== qsTranslate("QObject", "Unassigned"))

    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        Box {
            title: qsTr("Send")

            Repeater {
                // A count, so that a button keeps the keyboard when the channel changes.
                model: form.channel.stereoRHSBackend ? 2 : 1

                PatchButton {
                    readonly property QtObject half: index === 1 && form.channel.stereoRHSBackend || form.channel

                    width: parent.width
                    label: !form.channel.isStereoLHS ? qsTr("Send to")
                                                     : index === 0 ? qsTr("Send Left to") : qsTr("Send Right to")
                    text: half[form.prefix + "SendLabel"]
                    onClicked: Shell.pick(half.createInsertSendGridSelection(form.insertIndex))
                }
            }
        }
        Box {
            title: qsTr("Return")

            PatchButton {
                width: parent.width
                label: qsTr("Return from")
                text: form.channel[form.prefix + "ReturnLabel"]
                onClicked: Shell.pick(form.channel.createInsertReturnGridSelection(form.insertIndex))
            }
            Remark {
                text: !form.isReturned ? ""
                    : !form.channel[form.prefix + "ReturnConnected"]
                      ? qsTr("The expander or card with this return is not connected.")
                    : !form.isSent ? qsTr("Nothing is sent: the return takes the place of the channel's signal.") : ""
            }
        }
    }
    Box {
        width: parent.width
        title: qsTr("Operating Level")

        Choice {
            asButtons: true
            label: qsTr("Operating Level")
            labels: [qsTr("Digital"), qsTr("Analogue"), qsTr("-10 dBV")]
            driver: form.channel[form.prefix + "OperatingLevelDriver"]
        }
    }
    Row {
        spacing: Style.smallSpacing

        Button {
            text: qsTr("Unassign...")
            enabled: form.isSent || form.isReturned
            onClicked: {
                const channel = form.channel, insert = form.insertIndex
                Shell.ask({ title: qsTr("Unassign this insert of %1?").arg(channel.numberedName),
                            accept: qsTr("Unassign"), reject: qsTr("Cancel"), destructive: true,
                            accepted: () => channel.unassignInsert(insert) })
            }
        }
        Button {
            readonly property bool isNearEnd: form.insertIndex === 0

            visible: form.echoCanceller !== null && !form.channel.isStereoLHS
            enabled: form.echoCanceller !== null && form.echoCanceller.hasAvailableUnasssigned
            text: isNearEnd ? qsTr("Assign AEC (Near End)") : qsTr("Assign AEC (Far End)")
            onClicked: Shell.pick(form.echoCanceller.createAssignAECSelectGrid(form.channel.channelNumber, isNearEnd))
        }
    }
}
