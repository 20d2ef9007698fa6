import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Who may control the unit with MIDI over the network.
ConfigureForm {
    id: page

    readonly property QtObject backend: systemManager.sslMIDIBackend
    readonly property var levels: [qsTr("No Security"), qsTr("SSL"), qsTr("Disable External Control")]
    readonly property var meanings: [qsTr("anybody can send MIDI to TCP port 51325"),
                                     qsTr("controllers log in as users, on TCP port 51327"),
                                     qsTr("no MIDI from the network")]
    readonly property bool hasCredentials: backend.hasActiveCredentials || backend.hasPendingCredentials
    readonly property var offeredLevels: hasCredentials || backend.securityLevel === 1 ? [0, 1, 2] : [0, 2]

    function describe(level) {
        return level in levels ? qsTr("%1: %2").arg(levels[level]).arg(meanings[level]) : qsTr("Unknown")
    }
    function tell(title, text) {
        Shell.ask({ title: title, text: text, accept: qsTr("OK") })
    }

    component FileRow: Fact {
        id: row

        property string file: ""
        property string title
        property string filter
        property string refusal
        property var isValid

        function take(url) {
            if (isValid(url))
                file = url
            else
                page.tell(refusal, qsTr("The unit takes files of up to 10,000 bytes."))
        }

        width: parent.width

        RowLayout {
            width: parent.width
            spacing: Style.panelGap

            Button {
                text: qsTr("Choose...")
                Accessible.name: row.title
                onClicked: Shell.chooseFile({ title: row.title, filter: row.filter, accepted: row.take })
            }
            Label {
                Layout.fillWidth: true
                text: row.file ? decodeURIComponent(row.file.split("/").pop()) : qsTr("No file chosen")
                color: row.file ? Style.text : Style.secondaryText
                elide: Text.ElideMiddle
            }
        }
    }

    Connections {
        target: page.backend
        function onUploadResultSignal(text) { page.tell(qsTr("Certificate and key"), text) }
    }

    Form {
        anchors.fill: parent

        Box {
            width: parent.width
            title: qsTr("External Control Security Configuration")

            Choice {
                enabled: page.mayConfigure
                label: qsTr("Security")
                asButtons: true
                values: page.offeredLevels
                labels: page.offeredLevels.map(level => page.levels[level])
                value: page.backend.securityLevel
                onActivated: page.backend.securityLevel = value
            }
            Remark {
                visible: !page.hasCredentials
                text: qsTr("The option to use SSL Security is unavailable unless valid security credentials are uploaded")
            }
            Fact {
                width: parent.width
                label: qsTr("Active now")
                value: page.describe(page.backend.activeSecurityLevel)
            }
            Fact {
                width: parent.width
                visible: page.backend.securityLevel !== page.backend.activeSecurityLevel
                label: qsTr("After a restart")
                value: systemManager.isRunningOffline ? qsTr("An offline unit always starts with No Security")
                                                      : page.describe(page.backend.securityLevel)
            }
        }
        Box {
            width: parent.width
            title: qsTr("Credentials")

            Fact {
                width: parent.width
                label: qsTr("On the unit")
                value: page.backend.hasPendingCredentials ? qsTr("Uploaded, active after a restart")
                     : page.backend.hasActiveCredentials ? qsTr("In use") : qsTr("None")
            }
            FileRow {
                id: certificate
                enabled: page.mayConfigure && !page.backend.uploading
                label: qsTr("Certificate")
                title: qsTr("Select SSL certificate file")
                filter: qsTr("Certificates (*.pem)")
                refusal: qsTr("Invalid Certificate File")
                isValid: url => page.backend.validateCertificate(url)
            }
            FileRow {
                id: key
                enabled: certificate.enabled
                label: qsTr("Key")
                title: qsTr("Select SSL key file")
                filter: qsTr("Keys (*.key)")
                refusal: qsTr("Invalid Key File")
                isValid: url => page.backend.validateKey(url)
            }
            RowLayout {
                spacing: Style.panelGap

                Button {
                    enabled: certificate.enabled && certificate.file !== "" && key.file !== ""
                    text: qsTr("Upload to Unit")
                    onClicked: page.backend.uploadCertificate(certificate.file, key.file)
                }
                ProgressBar {
                    visible: page.backend.uploading
                    value: page.backend.uploadProgress
                }
                Label {
                    visible: page.backend.uploading
                    text: qsTr("%1 %").arg(Math.round(100 * page.backend.uploadProgress))
                }
                Button {
                    visible: page.backend.displayCancelUpload
                    text: qsTr("Cancel")
                    onClicked: page.backend.cancelUpload()
                }
            }
        }
        Box {
            width: parent.width
            title: qsTr("Restart")

            Remark { text: qsTr("Changes count after a restart.") }
            RestartButton { enabled: page.mayConfigure && !systemManager.isRunningOffline }
        }
    }
}
