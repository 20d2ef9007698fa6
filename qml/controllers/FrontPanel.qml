import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// The unit's front panel in a window of its own: what is pressed here is pressed there.
SimulationWindow {
    id: window

    readonly property QtObject backend: systemManager.frontPanelBackend

    objectName: "frontPanel"
    title: qsTr("Front Panel")
    onVisibleChanged: visible ? systemManager.createFrontPanelBackend() : systemManager.clearFrontPanelBackend()

    Rectangle {
        width: parts.width + 2 * Style.largeSpacing
        height: parts.height + 2 * Style.largeSpacing
        radius: 2 * Style.radius
        color: Style.panel
        border.color: Style.border
        // A key that is held while the window closes would keep the pointer, and take the first click after the next opening.
        enabled: window.visible

        Row {
            id: parts
            anchors.centerIn: parent
            spacing: Style.largeSpacing

            Rectangle {
                width: screen.width + 2 * Style.smallSpacing
                height: screen.height + 2 * Style.smallSpacing
                radius: Style.radius
                color: "black"
                border.color: Style.strongBorder

                FrontPanelScreen {
                    id: screen
                    anchors.centerIn: parent
                    width: 2 * 160
                    height: 2 * 128
                    backend: window.backend
                    Accessible.role: Accessible.Graphic
                    Accessible.name: qsTr("Screen")
                }
            }
            Column {
                anchors.verticalCenter: parent.verticalCenter
                spacing: Style.panelGap
                rightPadding: Style.largeSpacing

                Repeater {
                    model: [{ text: qsTr("Up"), sign: "up", driver: "upSwitchDriver" },
                            { text: qsTr("Select"), sign: "", driver: "selectSwitchDriver" },
                            { text: qsTr("Down"), sign: "down", driver: "downSwitchDriver" }]

                    IPCtlrButton {
                        text: modelData.text
                        sign: modelData.sign
                        switchDriver: window.backend ? window.backend[modelData.driver] : null
                    }
                }
            }
            Grid {
                anchors.verticalCenter: parent.verticalCenter
                columns: 4
                spacing: Style.panelGap

                Repeater {
                    model: systemManager.numberOfFrontPanelSwitchesAndLEDs()

                    IPCtlrButton {
                        height: width
                        text: index + 1
                        switchDriver: window.backend ? window.backend.switches[index] : null
                        ledDriver: window.backend ? window.backend.leds[index] : null
                    }
                }
            }
        }
    }
}
