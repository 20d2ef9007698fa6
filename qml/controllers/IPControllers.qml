import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0

/// What keys, contacts and LEDs do: a list of what has some, the drawing of the chosen one, and the settings of the
/// control that is chosen in the drawing.
Item {
    id: page

    readonly property QtObject manager: systemManager.internalGPIOManager
    readonly property var ownControls: [
        { type: SystemManagerControllers.INTERNAL_GPIO_TYPE, name: qsTr("GPIO"), note: qsTr("Contacts and outputs") },
        { type: SystemManagerControllers.LEVEL_SENSING_TYPE, name: qsTr("Level sensing"), note: qsTr("Switched by sound") },
        { type: SystemManagerControllers.FRONT_PANEL_TYPE, name: qsTr("Front panel"), note: qsTr("Keys and screen") }
    ].slice(0, systemManager.numberOfFrontPanelSwitchesAndLEDs() > 0 ? 3 : 2)

    FrontPanel { id: frontPanel }

    RowLayout {
        x: Math.round((parent.width - width) / 2)
        width: Math.min(parent.width - Style.panelGap, 350 * Style.unit)
        height: parent.height
        spacing: 0

        Panel {
            Layout.preferredWidth: 46 * Style.unit
            Layout.alignment: Qt.AlignTop
            Layout.topMargin: Style.panelGap
            Layout.leftMargin: Style.unit
            title: qsTr("Unit")

            Column {
                width: parent.width

                Repeater {
                    model: page.ownControls

                    ItemDelegate {
                        width: parent.width
                        height: 13 * Style.unit
                        topPadding: 2.5 * Style.unit
                        focusPolicy: Qt.StrongFocus
                        text: modelData.name
                        highlighted: page.manager.controllerType === modelData.type
                        onClicked: page.manager.selectedSlotChanged(modelData.type, 0)

                        FocusRing { visible: parent.visualFocus }
                        contentItem: Column {
                            Label { text: modelData.name }
                            Label {
                                text: modelData.note
                                font.pixelSize: Style.smallText
                                color: Style.secondaryText
                            }
                        }
                    }
                }
            }
        }
        Form {
            Layout.fillWidth: true
            Layout.fillHeight: true

            IPCLayouts {
                id: layouts
                width: parent.width
                manager: page.manager
                title: page.ownControls.find(controls => controls.type === manager.controllerType).name
                canSimulate: manager.controllerType === SystemManagerControllers.FRONT_PANEL_TYPE
                onSimulationWanted: frontPanel.open()
            }
            IPCSettings {
                width: parent.width
                manager: page.manager
                title: layouts.selectedName
            }
        }
    }
}
