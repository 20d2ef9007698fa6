import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// Whom the unit mails its event log, when, and through which server. All settings go to the unit at once.
PageDialog {
    id: dialog

    required property QtObject settings
    readonly property real half: (availableWidth - Style.panelGap) / 2

    function edit() {
        settings.revertSettings()
        settings.testEmailStatus = ""
        port.text = settings.smtpPort
        open()
    }

    width: 190 * Style.unit
    showsChannels: false
    helpPlace: "configure.htm#email"
    title: qsTr("Email Configuration")
    acceptable: port.isValid
    onAccepted: settings.applyUnitSettings()
    onRejected: {
        if (settings.settingsChanged())
            Shell.ask({
                title: qsTr("Discard changes?"), accept: qsTr("Discard"), reject: qsTr("Keep editing"), destructive: true,
                accepted: () => settings.revertSettings(), rejected: () => Qt.callLater(dialog.open)
            })
    }

    component Entry: TextEntry {
        required property string setting

        width: dialog.half
        text: dialog.settings[setting]
        limits: Texts.email
        longest: dialog.settings.maxEmailAddressStringLength
        onEdited: dialog.settings[setting] = text
    }
    component Choice: Column {
        id: choice

        required property string setting
        property alias label: caption.text
        property alias labels: box.model

        width: dialog.half

        Label {
            id: caption
            height: 4 * Style.unit
            font.pixelSize: Style.smallText
            color: Style.secondaryText
            verticalAlignment: Text.AlignVCenter
        }
        ComboBox {
            id: box
            width: parent.width
            currentIndex: dialog.settings[choice.setting]
            Accessible.name: choice.label
            onActivated: dialog.settings[choice.setting] = index
        }
    }

    Connections {
        target: dialog.settings
        function onSmtpPortChanged() {
            if (port.value !== dialog.settings.smtpPort)
                port.text = dialog.settings.smtpPort
        }
    }
    Grid {
        columns: 2
        columnSpacing: Style.panelGap

        Entry { label: qsTr("SMTP server"); setting: "smtpAddressString" }
        Row {
            spacing: Style.smallSpacing

            NumberEntry {
                id: port
                label: qsTr("Port")
                to: 65535
                onValueChanged: {
                    if (dialog.visible)
                        dialog.settings.smtpPort = value
                }
            }
            Choice {
                id: connection
                width: 28 * Style.unit
                label: qsTr("Connection")
                labels: [qsTr("TCP"), qsTr("SSL"), qsTr("TLS")]
                setting: "connectionType"
            }
            Choice {
                width: dialog.half - port.width - connection.width - 2 * parent.spacing
                label: qsTr("Authentication")
                labels: [qsTr("Auth Plain"), qsTr("Auth Login")]
                setting: "authType"
            }
        }
        Entry { label: qsTr("Login"); setting: "loginName" }
        Entry {
            label: qsTr("Password")
            setting: "password"
            enabled: !systemManager.isRunningOffline
            field.echoMode: TextInput.Password
            longest: dialog.settings.maxEmailPasswordStringLength
            Component.onCompleted: field.Keys.forwardTo = [noPasting]

            MouseArea {
                id: noPasting
                anchors.fill: parent
                acceptedButtons: Qt.MiddleButton
                cursorShape: Qt.IBeamCursor
                Keys.onPressed: event.accepted = event.matches(StandardKey.Paste)
            }
        }
        Entry { label: qsTr("Sender address"); setting: "senderEmail" }
        Entry { label: qsTr("Sender name"); setting: "senderName" }
        Entry { label: qsTr("Receiver address"); setting: "receiverEmail" }
        Entry { label: qsTr("Receiver name"); setting: "receiverName" }
    }
    Remark {
        text: qsTr("Emailing of logs is triggered when specific kinds of log entries occur, as specified in 'Triggers' below, and can also be scheduled using the Event system")
    }
    Row {
        spacing: Style.panelGap

        Choice {
            label: qsTr("Triggers")
            labels: [qsTr("None"), qsTr("Errors Only"), qsTr("Errors and Notifications"), qsTr("All")]
            setting: "loggingLevel"
        }
        Column {
            width: dialog.half
            topPadding: 4 * Style.unit

            Button {
                width: parent.width
                visible: !systemManager.isRunningOffline
                enabled: port.isValid
                text: qsTr("Send Test Email")
                onClicked: dialog.settings.sendTestEmail()
            }
            Label {
                width: parent.width
                height: Math.max(implicitHeight, Style.touchSize)
                text: systemManager.isRunningOffline ? qsTr("Note that emails are not sent when running an offline unit")
                                                     : dialog.settings.testEmailStatus
                color: systemManager.isRunningOffline ? Style.warning : Style.text
                wrapMode: Text.Wrap
                verticalAlignment: Text.AlignVCenter
            }
        }
    }
}
