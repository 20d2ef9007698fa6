import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// The dialogs of a firmware update: what goes to which unit; the upload and its versions; the restart and its outcome.
Item {
    id: update

    readonly property QtObject updater: systemManager.updaterBackend
    readonly property bool mayChooseFile: systemManager.allowFirmwareSelection || !updater.hasPackagedFirmware
    readonly property int restartSeconds: 180
    readonly property string helpPlace: "unit.htm#firmware"
    readonly property alias typed: unitEntry.text
    /// The one that is meant by it.
    property string unit: ""
    property bool isSharedName: false
    /// Empty for the firmware that comes with the program.
    property string file: ""
    property bool isCheckingAddress: false

    /// Packages don't tell their model: the last unit's is not offered to the next.
    function start(unit) {
        file = ""
        unitEntry.text = unit
        choice.open()
    }
    function upload() {
        if (file === "")
            updater.uploadPackagedFirmware(update.unit, passwordEntry.text)
        else
            updater.uploadFirmware(update.unit, file, passwordEntry.text)
        passwordEntry.text = ""
    }
    function cancel() {
        isCheckingAddress = false
        passwordEntry.text = ""
        updater.cancelUpdate()
    }

    Component.onDestruction: updater.cancelUpdate()

    Connections {
        target: update.updater
        function onDottedAddressChecked(reachable) {
            if (reachable) {
                update.upload()
            } else {
                progress.close()
                choice.open()
                unitEntry.forceActiveFocus()
            }
            update.isCheckingAddress = false
        }
    }
    Connections {
        target: Shell
        function onClosePopups() { update.cancel() }
    }

    component Step: PageDialog {
        /// Esc rejects also while there is nothing to accept.
        function takeKeyboard() {
            if (visible && acceptable)
                focusAnswer()
            else if (visible)
                contentItem.forceActiveFocus()
        }

        helpPlace: update.helpPlace
        width: 130 * Style.unit
        onOpened: takeKeyboard()
        onAcceptableChanged: Qt.callLater(takeKeyboard)
    }
    component Status: Label {
        width: parent.width
        visible: text !== ""
        wrapMode: Text.Wrap
    }
    component Versions: Row {
        id: versions

        property var texts: []
        property color colour: Style.text

        width: parent.width

        Repeater {
            model: versions.texts

            Label {
                width: versions.width * (index === 0 ? 0.14 : 0.43)
                text: modelData
                color: index === 0 ? Style.secondaryText : versions.colour
                elide: Text.ElideRight
            }
        }
    }

    PageDialog {
        id: choice

        readonly property bool isAddress: systemManager.isMeantAsIPAddress(update.unit)

        helpPlace: update.helpPlace
        title: qsTr("Update firmware")
        acceptText: qsTr("Upload")
        acceptable: update.unit !== "" && unitEntry.error === "" && (update.file !== "" || updater.hasPackagedFirmware)
        onAboutToShow: {
            seen.model = systemManager.availableUnitsForConnection.toVarArray().map(unit => unit.target)
            const next = update.unit === "" || unitEntry.error !== "" ? unitEntry : passwordEntry
            next.forceActiveFocus()
        }
        onRejected: update.cancel()
        onAccepted: {
            update.isCheckingAddress = isAddress
            if (isAddress)
                updater.checkDottedAddress(update.unit)
            else
                update.upload()
            progress.open()
        }

        Row {
            spacing: Style.smallSpacing

            TextEntry {
                id: unitEntry
                width: choice.availableWidth - (seen.visible ? seen.width + parent.spacing : 0)
                label: qsTr("Unit to update")
                field.placeholderText: qsTr("Name or IP address")
                error: choice.isAddress && !systemManager.isIPAddressValid(update.unit) ? qsTr("This is no IP address.")
                    : update.isSharedName ? qsTr("Several units may be meant.") : ""
            }
            ComboBox {
                id: seen
                y: unitEntry.field.y
                visible: count > 0
                model: []
                displayText: qsTr("Units seen")
                onActivated: unitEntry.text = textAt(index)
            }
        }
        TextEntry {
            id: passwordEntry
            width: parent.width
            label: qsTr("Admin password")
            field.echoMode: TextInput.Password
        }
        Row {
            spacing: Style.smallSpacing

            Label {
                width: choice.availableWidth - (fileButton.visible ? fileButton.width + parent.spacing : 0)
                height: Style.touchSize
                text: update.file !== "" ? systemManager.fileNameForQUrl(update.file).replace(/.*\//, "")
                    : updater.hasPackagedFirmware ? qsTr("The firmware that comes with this program")
                    : qsTr("No firmware package chosen")
                color: update.file === "" ? Style.secondaryText : Style.text
                elide: Text.ElideMiddle
                verticalAlignment: Text.AlignVCenter
            }
            Button {
                id: fileButton
                visible: update.mayChooseFile
                text: qsTr("Choose a file...")
                onClicked: Shell.chooseFile({
                    title: qsTr("Firmware package"), filter: qsTr("Firmware packages (*.xz)"),
                    accepted: file => update.file = file
                })
            }
        }
    }
    Step {
        id: progress

        readonly property bool hasFailed: updater.updateFailed && !update.isCheckingAddress
        readonly property bool isRunning: update.isCheckingAddress || !updater.finishedUpload

        title: qsTr("Update %1").arg(update.unit)
               + (update.unit.includes(updater.unitTypeString) ? "" : " (%1)".arg(updater.unitTypeString))
        sign: hasFailed ? "warning" : ""
        acceptText: hasFailed ? qsTr("Try again") : qsTr("OK")
        acceptable: hasFailed || updater.readyToUpdate
        destructive: updater.readyToUpdate
        onRejected: update.cancel()
        onAccepted: {
            if (hasFailed)
                return choice.open()
            updater.confirmUpdate()
            restart.open()
        }

        Status { text: update.isCheckingAddress ? qsTr("Connecting to Unit...") : updater.updateStatus }
        ProgressBar {
            width: parent.width
            visible: progress.isRunning
            value: updater.uploadProgress
            indeterminate: value === 0 || value > 0.99
        }
        Status {
            text: progress.isRunning && updater.uploadNoProgressSeconds > 20 ? qsTr("The unit is not responding") : ""
            color: Style.warning
        }
        Column {
            width: parent.width
            visible: updater.readyToUpdate
            spacing: Style.smallSpacing

            Versions {
                texts: ["", qsTr("Now"), qsTr("New")]
                colour: Style.secondaryText
            }
            Versions { texts: [qsTr("Unit"), updater.currentUnitFirmwareVersion, updater.uploadedUnitFirmwareVersion] }
            Versions {
                visible: updater.unitBeingUpdatedType === 1
                texts: [qsTr("LPC"), updater.currentM4FirmwareVersion, updater.uploadedM4FirmwareVersion]
            }
            Remark {
                visible: updater.unitBeingUpdatedIsDevMode
                text: qsTr("The unit runs a development build.")
            }
            Remark { text: qsTr("The update silences all zones for up to 3 minutes.") }
            Remark { text: qsTr("Then only a Zem of the new version can connect.") }
            Banner {
                width: parent.width
                visible: updater.isDowngrade
                sign: "warning"
                colour: Style.warning
                text: qsTr("This firmware is older than the running version.")
            }
        }
    }
    Step {
        id: restart

        readonly property bool hasOutcome: updater.updateSuccessful || updater.updateFailed
        readonly property bool isWaiting: !hasOutcome && updater.updateProgressElapsed < update.restartSeconds

        title: qsTr("Update %1").arg(updater.unitName)
        sign: isWaiting || updater.updateSuccessful ? "" : "warning"
        acceptText: qsTr("Close")
        rejectText: isWaiting ? qsTr("Stop waiting") : ""
        acceptable: !isWaiting
        onAccepted: update.cancel()
        onRejected: update.cancel()

        Status {
            text: restart.isWaiting ? qsTr("Restarting... %1 s").arg(updater.updateProgressElapsed)
                : updater.updateFailed ? updater.updateStatus
                : !updater.updateSuccessful ? qsTr("The unit did not come back. Check its power, cable and address.")
                : qsTr("Updated to %1").arg(updater.currentUnitFirmwareVersion || updater.uploadedUnitFirmwareVersion)
        }
        ProgressBar {
            width: parent.width
            visible: restart.isWaiting
            value: updater.updateProgressElapsed / update.restartSeconds
        }
        Remark {
            visible: restart.isWaiting
            text: qsTr("This takes up to 3 minutes. Leave the unit switched on.")
        }
        Remark {
            visible: updater.updateFailed
            text: qsTr("Last seen running: %1").arg(updater.currentUnitFirmwareVersion)
        }
    }
}
