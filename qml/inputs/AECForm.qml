import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The echo canceller on an input's insert, or another member of its multi-mic group.
BlockForm {
    id: form

    required property QtObject assigned
    property int chosenMember: -1
    /// The members when Add microphone was pressed. The one that joins them is shown, for it still lacks its near end.
    property var membersBefore: null
    readonly property var members: Array.from(assigned.multiMicAECs)
    readonly property QtObject aec: members.includes(chosenMember) && systemManager.aecBackend
                                    ? systemManager.aecBackend.aecChannelBackend(chosenMember) : assigned
    /// Of another member. The page shows that input then, for In and Listen are those of the page's input.
    readonly property QtObject otherMicrophone: aec === assigned ? null : aec.nearEndInputChannel
    readonly property string warning: (aec.multiMicRoot || aec).warning

    function addMicrophone() {
        membersBefore = members.concat(aec.channelNumber)
        Shell.pick(aec.createAddMultiMicSelectGrid())
    }
    function showAddedMember() {
        const added = membersBefore ? members.filter(member => !membersBefore.includes(member)) : []
        if (added.length > 0) {
            membersBefore = null
            chosenMember = added[0]
        }
    }
    function askToUnassign(question, unassign) {
        const asked = aec
        Shell.ask({ title: question, accept: qsTr("Unassign"), reject: qsTr("Cancel"), destructive: true,
                    about: () => asked.nearEndInputChannel, accepted: unassign })
    }
    function goToOtherMicrophone() {
        if (otherMicrophone && visible)
            Shell.go("inputs", "channels", { channel: otherMicrophone.channelNumber, block: "insertA" })
    }

    onAssignedChanged: {
        membersBefore = null
        chosenMember = -1
    }
    onMembersChanged: showAddedMember()
    onOtherMicrophoneChanged: Qt.callLater(goToOtherMicrophone)

    component End: RowLayout {
        id: end

        property QtObject input
        property string name
        property string block

        signal picking()

        width: parent.width
        spacing: Style.unit

        PatchButton {
            Layout.fillWidth: true
            name: end.name
            text: end.input ? end.input.numberedName : qsTr("Unassigned")
            onClicked: end.picking()
        }
        Button {
            text: qsTr("Go to")
            enabled: end.input !== null
            Accessible.name: qsTr("Go to %1").arg(end.name)
            onClicked: Shell.go("inputs", "channels", { channel: end.input.channelNumber, block: end.block })
        }
    }
    component Stage: RowLayout {
        property alias text: toggle.text
        property alias toggleDriver: toggle.driver
        property alias levelDriver: level.driver

        width: parent.width
        spacing: Style.unit

        ToggleSwitch { id: toggle; Layout.fillWidth: true }
        ValueField { id: level; Accessible.name: qsTr("%1 level").arg(toggle.text) }
    }
    component Meter: RowLayout {
        property alias text: caption.text
        property alias driver: bar.driver

        width: parent.width

        Label { id: caption; Layout.preferredWidth: 12 * Style.unit; color: Style.secondaryText }
        LevelMeter { id: bar; Layout.fillWidth: true; Layout.preferredHeight: 2 * Style.unit; orientation: Qt.Horizontal }
    }

    Flow {
        width: parent.width
        spacing: Style.smallSpacing

        Label {
            height: Style.touchSize
            rightPadding: Style.smallSpacing
            text: qsTr("AEC %1").arg(form.aec.channelNumber + 1)
            font { pixelSize: Style.titleText; weight: Font.Medium }
            verticalAlignment: Text.AlignVCenter
        }
        Choice {
            visible: form.aec.isMultiMic
            asButtons: true
            label: qsTr("Members")
            values: form.members
            labels: form.members.map(member => String(member + 1))
            value: form.aec.channelNumber
            onActivated: form.chosenMember = value
        }
        Button {
            text: qsTr("Add microphone...")
            onClicked: form.aec.farEndInputChannel ? form.addMicrophone()
                                                   : Shell.ask({ title: qsTr("No far end yet"),
                                                                 text: qsTr("Far End must be assigned before multi-mic is available"),
                                                                 accept: qsTr("OK"), sign: "info" })
        }
        Button {
            text: qsTr("Unassign...")
            onClicked: form.askToUnassign(qsTr("Unassign AEC %1?").arg(form.aec.channelNumber + 1),
                                          form.aec.unassignNearFar)
        }
        Button {
            visible: form.aec.isMultiMic
            text: qsTr("Unassign all members...")
            onClicked: form.askToUnassign(qsTr("Unassign all %1 AECs?").arg(form.members.length),
                                          form.aec.unassignAllMultiMic)
        }
    }
    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        Box {
            title: qsTr("Near End")

            End {
                name: qsTr("Near End Input")
                input: form.aec.nearEndInputChannel
                block: "insertA"
                onPicking: Shell.pick(form.aec.createNearEndSelectGrid())
            }
            Stage { text: qsTr("Adaptive Filter"); toggleDriver: form.aec.adaptiveFilterToggleDriver; levelDriver: form.aec.adaptiveFilterLevelDriver }
            Stage { text: qsTr("Echo Reduction"); toggleDriver: form.aec.nlpToggleDriver; levelDriver: form.aec.nlpLevelDriver }
            Stage { text: qsTr("Noise Reduction"); toggleDriver: form.aec.noiseReductionToggleDriver; levelDriver: form.aec.noiseReductionLevelDriver }
            RowLayout {
                width: parent.width
                spacing: Style.unit

                ToggleSwitch {
                    Layout.fillWidth: true
                    Layout.alignment: Qt.AlignBottom
                    text: qsTr("Far-only Ducker")
                    driver: form.aec.gateToggleDriver
                }
                ValueField { label: qsTr("Comfort noise"); format: "dB"; driver: form.aec.comfortNoiseLevelDriver }
            }
        }
        ColumnLayout {
            Layout.preferredWidth: 1
            spacing: Style.panelGap

            Box {
                title: qsTr("Far End")

                End {
                    name: qsTr("Far End Input")
                    input: form.aec.farEndInputChannel
                    block: "insertB"
                    onPicking: Shell.pick(form.aec.createFarEndSelectGrid())
                }
                RowLayout {
                    width: parent.width
                    spacing: Style.unit

                    Choice {
                        Layout.fillWidth: true
                        Layout.alignment: Qt.AlignBottom
                        asButtons: true
                        label: qsTr("Far-end trim mode")
                        labels: [qsTr("Manual"), qsTr("Auto")]
                        driver: form.aec.agcToggleDriver
                        onActivated: form.aec.shareFarEndSettings()
                    }
                    ValueField {
                        label: qsTr("Far-end trim")
                        format: "dB"
                        enabled: !form.aec.agcToggleDriver.value
                        driver: form.aec.farEndTrimDriver
                        onMoved: form.aec.shareFarEndSettings()
                    }
                }
            }
            Box {
                title: qsTr("Meters")

                Meter { text: qsTr("Send"); driver: form.aec.meterSendDriver }
                Meter { text: qsTr("Return"); driver: form.aec.meterReturnDriver }
            }
        }
    }
    Banner {
        width: parent.width
        visible: form.warning !== ""
        text: form.warning
        sign: "warning"
        colour: Style.warning
    }
}
