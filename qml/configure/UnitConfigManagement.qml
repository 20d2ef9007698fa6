import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// Backups of the whole configuration: written to a file, restored from one, or from those that come with the program.
ConfigureForm {
    id: page

    // Bits of a backup's parts.
    readonly property int audio: 1
    readonly property int customController: 4
    readonly property int replaceAudio: 8

    readonly property string filter: qsTr("Configurations (*.cfg)")

    /// What a backup may have beside presets and settings, as far as it is among `available`. What the unit lacks is
    /// ticked: it has nothing to lose.
    function partsOf(available) {
        const ofUnit = systemManager.availableWriteConfigOptions()
        return [
            { bit: audio, label: qsTr("Audio files"), checked: !(ofUnit & audio) },
            { bit: customController, label: qsTr("Custom controllers"), checked: !(ofUnit & customController) }
        ].filter(part => available & part.bit)
    }
    function bitsOf(parts, chosen) {
        return parts.reduce((sum, part, place) => sum + (chosen[place] ? part.bit : 0), 0)
    }
    function write() {
        const available = systemManager.availableWriteConfigOptions(), parts = partsOf(available)
        const save = options => Shell.chooseFile({
            save: true, title: qsTr("Write a backup"), filter: filter, suffix: "cfg",
            name: systemManager.connectedUnitCaption + " " + Qt.formatDate(new Date(), "yyyy-MM-dd"),
            accepted: file => systemManager.writeConfig(file, options)
        })
        if (available === 0)
            return save(0)
        Shell.ask({
            title: qsTr("Write a backup"),
            text: (available & customController ? qsTr("Custom controllers may hold Admin passwords of other units.") + "\n" : "")
                  + qsTr("Besides presets and settings, include:"),
            accept: qsTr("Next..."), reject: qsTr("Cancel"), fields: parts, ofUnit: true,
            accepted: (...chosen) => save(bitsOf(parts, chosen))
        })
    }
    function askBeforeRestoring(source, accepted) {
        Shell.ask({
            title: qsTr("Restore %1?").arg(source),
            text: qsTr("This replaces all presets and settings of %1. Only a backup written before brings them back.").arg(systemManager.connectedUnitCaption),
            accept: qsTr("Restore"), reject: qsTr("Cancel"), destructive: true, ofUnit: true, accepted: accepted
        })
    }
    function restore(file) {
        askBeforeRestoring(systemManager.fileNameForQUrl(file).replace(/.*\//, ""), () => systemManager.restoreConfig(file))
    }

    /// The backup can be restored in more than one way.
    function askForParts() {
        const options = systemManager.configOptions(), parts = partsOf(options)
        const models = { 16: "Zem-16", 32: "Zem-32", 64: "Zem-64" }
        const model = Object.keys(models).find(bit => options & bit)
        if (parts.length === 0 && !model)
            return systemManager.continueRestoreConfig(0)
        const unit = systemManager.connectedUnitName
        const texts = [
            model ? qsTr("This is the backup of a %1: what %2 does not have is left out.").arg(models[model]).arg(unit) : "",
            options & audio && systemManager.availableWriteConfigOptions() & audio
            ? qsTr("Without the audio files, presets may play other tracks.") : "",
            parts.length > 0 ? qsTr("Besides presets and settings, replace all:") : ""
        ]
        Shell.ask({
            title: parts.length > 0 ? qsTr("Choose what to restore") : qsTr("Restore the backup of another model?"), text: texts.filter(text => text !== "").join("\n"), fields: parts,
            accept: qsTr("Restore"), reject: qsTr("Cancel"), destructive: true, ofUnit: true,
            accepted: (...chosen) => {
                const bits = bitsOf(parts, chosen)
                systemManager.continueRestoreConfig(bits & audio ? bits | replaceAudio : bits)
            },
            rejected: systemManager.cancelRestoreConfig
        })
    }

    Connections {
        target: systemManager
        function onShowRestoreConfigOptions() { page.askForParts() }
    }

    // What can be done, with its button at the foot.
    component Task: Panel {
        id: task

        property alias text: explanation.text
        property alias action: button.text
        default property alias details: detailColumn.data

        signal started()

        Layout.fillWidth: true
        Layout.fillHeight: true

        ColumnLayout {
            anchors.fill: parent
            spacing: Style.smallSpacing

            Label {
                id: explanation
                Layout.fillWidth: true
                color: Style.secondaryText
                wrapMode: Text.Wrap
            }
            Column {
                id: detailColumn
                Layout.fillWidth: true
                Layout.fillHeight: true
            }
            Button {
                id: button
                Layout.fillWidth: true
                Layout.preferredHeight: 14 * Style.unit
                onClicked: task.started()
            }
        }
    }

    RowLayout {
        x: Math.round((parent.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(parent.width)
        height: Math.min(parent.height - 2 * y, 150 * Style.unit)
        enabled: page.mayConfigure
        spacing: Style.panelGap

        ColumnLayout {
            Layout.preferredWidth: 1
            spacing: Style.panelGap

            Task {
                Layout.preferredHeight: 3
                title: qsTr("Back up")
                text: qsTr("All presets and settings but users, unit name, network, external control security and email password.")
                action: qsTr("Write...")
                onStarted: page.write()

                Repeater {
                    model: [
                        [qsTr("Unit"), systemManager.connectedUnitName],
                        [qsTr("Firmware"), systemManager.connectedUnitFirmwareVersion],
                        [qsTr("Inputs"), systemManager.unitNumberOfInputs],
                        [qsTr("Zones"), systemManager.numberOfZones]
                    ]
                    Fact {
                        width: parent.width
                        label: modelData[0]
                        value: modelData[1]
                    }
                }
            }
            Task {
                Layout.preferredHeight: 2
                title: qsTr("Restore")
                text: qsTr("Replaces all that backups hold.")
                action: qsTr("Choose a file...")
                onStarted: Shell.chooseFile({ title: qsTr("Restore a backup"), filter: page.filter, accepted: page.restore })
            }
        }
        ColumnLayout {
            Layout.preferredWidth: 1
            spacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredHeight: 3
                title: qsTr("Templates")

                ListView {
                    id: templates
                    anchors.fill: parent
                    clip: true
                    boundsBehavior: Flickable.StopAtBounds
                    model: systemManager.templateConfigList
                    ScrollBar.vertical: ScrollBar { }

                    delegate: RowLayout {
                        width: templates.width

                        Label {
                            Layout.fillWidth: true
                            text: modelData.replace(/\.cfg$/, "")
                            elide: Text.ElideRight
                        }
                        Button {
                            Layout.rightMargin: Style.panelGap
                            text: qsTr("Restore")
                            onClicked: page.askBeforeRestoring(modelData, () => systemManager.restoreTemplateConfig(index))
                        }
                    }
                }
                Label {
                    anchors.fill: parent
                    visible: templates.count === 0
                    text: qsTr("No templates are installed for this model.")
                    color: Style.secondaryText
                    wrapMode: Text.Wrap
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
            }
            Task {
                Layout.preferredHeight: 2
                title: qsTr("Notifications")
                text: qsTr("The unit can mail its event log.")
                action: qsTr("E-mail...")
                onStarted: email.edit()
            }
        }
    }
    EmailNotificationConfig {
        id: email
        settings: systemManager.emailNotificationBackend
    }
}
