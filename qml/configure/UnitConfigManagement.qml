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

    /// What a backup may have beside presets and settings, as far as it is among `available`.
    function partsOf(available) {
        return [
            { bit: audio, label: qsTr("Audio files"), checked: false },
            { bit: customController, label: qsTr("Custom controllers"), checked: false }
        ].filter(part => available & part.bit)
    }
    function bitsOf(parts, chosen) {
        return parts.reduce((sum, part, place) => sum + (chosen[place] ? part.bit : 0), 0)
    }
    function write() {
        const available = systemManager.availableWriteConfigOptions(), parts = partsOf(available)
        const save = options => Shell.chooseFile({ save: true, filter: filter, suffix: "cfg",
                                                   accepted: file => systemManager.writeConfig(file, options) })
        if (available === 0)
            return save(0)
        Shell.ask({
            title: qsTr("Write a backup"), text: qsTr("Presets and settings are always in it. What else?"),
            accept: qsTr("Next..."), reject: qsTr("Cancel"), fields: parts,
            accepted: (...chosen) => save(bitsOf(parts, chosen))
        })
    }
    function askBeforeRestoring(source, accepted) {
        Shell.ask({
            title: qsTr("Restore %1?").arg(source),
            text: qsTr("This replaces every preset and setting of %1.").arg(systemManager.connectedUnitName),
            accept: qsTr("Restore"), reject: qsTr("Cancel"), destructive: true, accepted: accepted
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
        const texts = [
            model ? qsTr("This is the backup of a %1: what %2 does not have is left out.")
                    .arg(models[model]).arg(systemManager.connectedUnitName) : "",
            options & audio ? qsTr("Its audio files replace all those of the unit.") : ""
        ]
        Shell.ask({
            title: qsTr("Restore what?"), text: texts.filter(text => text !== "").join(" "), fields: parts,
            accept: qsTr("Restore"), reject: qsTr("Cancel"), destructive: true,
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
    Form {
        anchors.fill: parent

        RowLayout {
            width: parent.width
            spacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Back up")

                Column {
                    width: parent.width
                    spacing: Style.smallSpacing

                    Label {
                        width: parent.width
                        text: qsTr("Writes every preset and setting of this unit to one file.")
                        color: Style.secondaryText
                        wrapMode: Text.Wrap
                    }
                    Button {
                        enabled: page.mayConfigure
                        text: qsTr("Write...")
                        onClicked: page.write()
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Restore")

                Column {
                    width: parent.width
                    spacing: Style.smallSpacing

                    Label {
                        width: parent.width
                        text: qsTr("Gives this unit the presets and settings of a backup, also of another model.")
                        color: Style.secondaryText
                        wrapMode: Text.Wrap
                    }
                    Button {
                        enabled: page.mayConfigure
                        text: qsTr("Choose a file...")
                        onClicked: Shell.chooseFile({ filter: page.filter, accepted: page.restore })
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Templates")

                Column {
                    width: parent.width

                    Label {
                        width: parent.width
                        bottomPadding: Style.smallSpacing
                        text: templates.count === 0 ? qsTr("There are none for this model.")
                                                    : qsTr("Complete configurations to start from.")
                        color: Style.secondaryText
                        wrapMode: Text.Wrap
                    }
                    Repeater {
                        id: templates
                        model: systemManager.templateConfigList

                        RowLayout {
                            width: parent.width
                            Label {
                                Layout.fillWidth: true
                                text: modelData.replace(/\.cfg$/, "")
                                elide: Text.ElideRight
                            }
                            Button {
                                enabled: page.mayConfigure
                                text: qsTr("Restore")
                                onClicked: page.askBeforeRestoring(modelData, () => systemManager.restoreTemplateConfig(index))
                            }
                        }
                    }
                }
            }
        }
    }
}
