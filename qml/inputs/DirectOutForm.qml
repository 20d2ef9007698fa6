import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The direct outputs of all inputs: where they take their signal, what they follow, and the level of each.
Item {
    id: page

    readonly property QtObject backend: systemManager.directOutFormBackend

    ColumnLayout {
        anchors { fill: parent; margins: Style.panelGap }
        spacing: Style.panelGap

        Panel {
            Layout.fillWidth: true
            title: qsTr("Global I/P Direct Output Source")
            contentHeight: settings.height
            tools: Button {
                flat: true
                text: qsTr("Patch them to outputs...")
                onClicked: Shell.go("routing", "patch", "DirectOuts")
            }

            Flow {
                id: settings
                width: parent.width
                spacing: Style.smallSpacing

                Choice {
                    width: 40 * Style.unit
                    label: qsTr("Global I/P Direct Output Source")
                    labels: page.backend ? page.backend.sourcePoints : []
                    value: page.backend ? page.backend.sourceIndex : -1
                    onActivated: page.backend.sourceIndex = value
                }
                ToggleSwitch {
                    id: all
                    text: qsTr("Follow all (Ctrl Grp Fader/Mute, Ch Fader/Mute)")
                    driver: page.backend ? page.backend.followAllSwitch : null
                }
                ToggleSwitch {
                    text: qsTr("Follow Channel Fader")
                    driver: page.backend && !all.on ? page.backend.followChFader : null
                }
                ToggleSwitch {
                    text: qsTr("Follow Channel Mute")
                    driver: page.backend && !all.on ? page.backend.followChMute : null
                }
            }
        }
        StripsView {
            Layout.fillWidth: true
            Layout.fillHeight: true
            channels: systemManager.inputChannelBackendsNoRHS
            strip: DirectOutStrip { }
            Accessible.name: qsTr("Direct outputs")
        }
    }
}
