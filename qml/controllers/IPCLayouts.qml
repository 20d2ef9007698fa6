import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The drawing of a controller, with what holds for all of it.
Panel {
    id: panel

    required property QtObject manager
    property bool canSimulate: false
    /// How these controls work, in a sentence or two.
    property string explanation: ""
    readonly property alias selectedName: drawing.selectedName

    signal simulationWanted()
    signal settingsWanted()

    tools: [
        Label {
            anchors.verticalCenter: parent.verticalCenter
            visible: layers.visible
            text: layers.label
            color: Style.secondaryText
        },
        Choice {
            id: layers
            visible: panel.manager.totalLayers > 1
            label: qsTr("Layer")
            labels: Array.from({ length: panel.manager.totalLayers }, (none, layer) => String(layer + 1))
            asButtons: true
            value: panel.manager.layerBeingConfigured
            onActivated: {
                panel.manager.disableControlBeingConfigured()
                panel.manager.setLayerToConfigure(value)
            }
        },
        CheckBox {
            visible: panel.manager.controllerType <= SystemManagerControllers.REMO_1_TYPE
            text: qsTr("Auto Dim")
            checked: panel.manager.assignedUnitAutoDim
            onToggled: panel.manager.assignedUnitAutoDim = checked
        },
        Button {
            visible: panel.canSimulate
            text: qsTr("Open simulation")
            onClicked: panel.simulationWanted()
        }
    ]

    Column {
        width: parent.width
        spacing: Style.smallSpacing

        IPCSetupUnitArea {
            id: drawing
            width: parent.width
            manager: panel.manager
            onSettingsWanted: panel.settingsWanted()
        }
        Label {
            width: parent.width
            visible: text !== ""
            text: panel.explanation
            color: Style.secondaryText
            wrapMode: Text.Wrap
        }
        Row {
            visible: panel.manager.controllerType === SystemManagerControllers.FRONT_PANEL_TYPE
            spacing: Style.panelGap

            Repeater {
                model: [{ name: qsTr("Screen brightness"), driver: "frontPanelScreenBrightness" },
                        { name: qsTr("LED brightness"), driver: "frontPanelLEDBrightness" },
                        { name: qsTr("Key brightness"), driver: "frontPanelKeyBrightness" }]

                ValueField {
                    width: 30 * Style.unit
                    label: modelData.name
                    driver: systemManager.ipcHub[modelData.driver]
                    format: "word%"
                }
            }
        }
    }
}
