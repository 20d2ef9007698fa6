import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The connected unit itself: what it is, how it is, and how the network sees it.
ConfigureForm {
    id: page

    function rename() {
        Shell.ask({
            title: qsTr("Rename %1").arg(systemManager.connectedUnitName),
            text: systemManager.isRunningOffline ? qsTr("An offline unit forgets its name.") : "",
            accept: qsTr("Rename"), reject: qsTr("Cancel"), about: () => systemManager.connectedUnitName,
            fields: [{
                label: qsTr("Name"), text: systemManager.connectedUnitName, limits: Texts.unitName,
                error: name => name.trim() === "" ? qsTr("Type a name.") : ""
            }],
            accepted: systemManager.changeUnitName
        })
    }

    // Whoever may only look sees what the unit has.
    onMayConfigureChanged: network.revert()

    UnitHealth { id: health }
    Form {
        anchors.fill: parent

        GridLayout {
            width: parent.width
            columns: 2
            columnSpacing: Style.panelGap
            rowSpacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Identity")
                tools: Button {
                    enabled: page.mayConfigure
                    text: qsTr("Rename...")
                    onClicked: page.rename()
                }

                Column {
                    width: parent.width
                    spacing: Style.panelGap

                    Column {
                        width: parent.width
                        Repeater {
                            model: [
                                [qsTr("Name"), systemManager.connectedUnitName],
                                [qsTr("Firmware"), systemManager.connectedUnitFirmwareVersion],
                                [qsTr("LPC firmware"), systemManager.connectedUnitM4Version,
                                 systemManager.connectedUnitType !== ZemUnitType.ZEM_64_VARROW],
                                [qsTr("IP address in use"), systemManager.connectedUnitIPAddressActual],
                                [qsTr("MAC address"), systemManager.connectedUnitMACAddress]
                            ].filter(([name, value, isHidden]) => !isHidden)

                            Fact {
                                width: parent.width
                                label: modelData[0]
                                value: modelData[1]
                            }
                        }
                    }
                    Grid {
                        id: size
                        width: parent.width
                        columns: 3
                        spacing: Style.smallSpacing

                        Repeater {
                            model: [
                                [qsTr("inputs"), systemManager.unitNumberOfInputs],
                                [qsTr("mixes"), systemManager.unitNumberOfMixes],
                                [qsTr("mic preamps"), systemManager.unitNumberOfMicPres],
                                [qsTr("playback slots"), systemManager.unitNumberOfPlaybackSlots],
                                [qsTr("AEC channels"), systemManager.unitNumberOfAECChannels],
                                [qsTr("AEC SR returns"), systemManager.unitNumberOfExpanderReturns]
                            ]
                            Rectangle {
                                width: Math.floor((size.width + size.spacing) / size.columns) - size.spacing
                                height: 13 * Style.unit
                                radius: Style.radius
                                color: Style.background

                                Label {
                                    x: 2 * Style.unit
                                    y: 1.5 * Style.unit
                                    text: modelData[1]
                                    font.pixelSize: Style.titleText
                                }
                                Label {
                                    x: 2 * Style.unit
                                    y: 7.5 * Style.unit
                                    text: modelData[0]
                                    font.pixelSize: Style.smallText
                                    color: Style.secondaryText
                                }
                            }
                        }
                    }
                }
            }
            NetworkSettings {
                id: network
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                enabled: page.mayConfigure
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Health")

                Column {
                    width: parent.width

                    Repeater {
                        model: health.all

                        Fact {
                            width: parent.width
                            label: modelData.name
                            StatusItem {
                                good: modelData.isGood
                                unknown: health.isUnknown
                                text: modelData.state
                            }
                        }
                    }
                    Fact {
                        width: parent.width
                        label: qsTr("Clock source")
                        Choice {
                            enabled: page.mayConfigure
                            driver: systemManager.clockSourceSelectorDriver
                            labels: [0, 1, 2, 3].map(source => qsTr("Source %1").arg(source))
                            label: qsTr("Clock source")
                        }
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Maintenance")

                RestartButton {
                    enabled: page.mayConfigure && !systemManager.isRunningOffline
                    hasUnappliedChanges: network.isChanged
                }
            }
        }
    }
}
