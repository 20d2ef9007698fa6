import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import QtQuick.Window 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// What keys, contacts and LEDs do: a list of what has some, the drawing of the chosen one, and the settings of the
/// control that is chosen in the drawing.
Item {
    id: page

    readonly property QtObject hub: systemManager.ipcHub
    /// By controller type.
    readonly property var models: [qsTr("Remo6"), qsTr("Remo8"), qsTr("Remo1"), qsTr("GPIO")]
    readonly property var ownControls: [
        { type: SystemManagerControllers.INTERNAL_GPIO_TYPE, name: qsTr("GPIO"), note: qsTr("Contacts and outputs"),
          explanation: qsTr("Closing a contact presses its input, opening it releases it.") },
        { type: SystemManagerControllers.LEVEL_SENSING_TYPE, name: qsTr("Level sensing"), note: qsTr("Switched by sound") },
        { type: SystemManagerControllers.FRONT_PANEL_TYPE, name: qsTr("Front panel"), note: qsTr("Keys and screen") }
    ].slice(0, systemManager.numberOfFrontPanelSwitchesAndLEDs() > 0 ? 3 : 2)

    property bool showsUnit: false
    readonly property string helpPlace: showsUnit ? "controllers.htm#own" : ""
    readonly property var shownOwnControls: ownControls.find(controls => controls.type === manager.controllerType)
    readonly property QtObject manager: showsUnit ? systemManager.internalGPIOManager : hub.selectedUnitManager
    readonly property QtObject slots: hub.ipcStatusManagerLists.get(hub.ipcSelectedType).managers
    readonly property QtObject slot: hub.ipcStatusManagerLists.get(hub.ipcSelectedType).managers.get(hub.ipcSelectedIndex)
    /// By controller type.
    readonly property var lastSlots: models.map(() => 0)
    /// The windows that are open.
    property var simulations: []

    function selectSlot(type, slot) {
        lastSlots[type] = slot
        hub.ipcManagerSelectionChanged(type, slot)
    }
    function stepSlot(slots) {
        const slot = Math.max(0, Math.min(slotList.count - 1, hub.ipcSelectedIndex + slots))
        selectSlot(hub.ipcSelectedType, slot)
        slotList.positionViewAtIndex(slot, ListView.Contain)
    }
    function openSimulation() {
        if (manager.controllerType === SystemManagerControllers.FRONT_PANEL_TYPE)
            return frontPanel.open()
        const simulator = systemManager.ipcPopoutManager.addIPSimulator(manager.slot, manager.controllerType)
        const modelName = showsUnit ? qsTr("Unit GPIO") : models[manager.controllerType]
        const title = showsUnit ? modelName : qsTr("%1, slot %2").arg(modelName).arg(manager.slot + 1)
        let window = simulations.find(open => open.simulator === simulator)
        if (!window) {
            window = simulation.createObject(page, { simulator, modelName, title, transientParent: page.Window.window })
            window.ended.connect(() => simulations = simulations.filter(open => open !== window))
            simulations.push(window)
        }
        window.open()
    }

    FrontPanel { id: frontPanel }
    Component {
        id: simulation
        IPCPopoutWindow { }
    }

    Tabs {
        id: tabs
        x: Style.panelGap
        width: parent.width - 2 * x
        leastTabWidth: 20 * Style.unit
        tabs: [...page.models.map((name, type) => ({ id: String(type), name })), { id: "unit", name: qsTr("Unit") }]
        current: page.showsUnit ? "unit" : String(page.hub.ipcSelectedType)
        onChosen: {
            page.showsUnit = id === "unit"
            if (!page.showsUnit)
                page.selectSlot(Number(id), page.lastSlots[Number(id)])
        }
    }
    CheckBox {
        anchors.right: tabs.right
        visible: systemManager.isRunningOffline || page.hub.connectionsInhibited
        text: qsTr("Connections Inhibited (Offline mode)")
        checked: page.hub.connectionsInhibited
        onToggled: page.hub.connectionsInhibited = checked
    }
    RowLayout {
        x: Math.round((parent.width - width) / 2)
        y: tabs.height
        width: Style.pageWidthIn(parent.width) + 2 * Style.panelGap
        height: parent.height - y
        spacing: 0

        ColumnLayout {
            Layout.fillWidth: false
            Layout.preferredWidth: 52 * Style.unit
            Layout.topMargin: Style.panelGap
            Layout.bottomMargin: Style.panelGap
            Layout.leftMargin: Style.panelGap
            Layout.alignment: Qt.AlignTop
            spacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                visible: page.showsUnit
                title: qsTr("Unit")

                Column {
                    width: parent.width

                    Repeater {
                        model: page.ownControls

                        IPCListRow {
                            width: parent.width
                            text: modelData.name
                            note: modelData.note
                            highlighted: page.manager.controllerType === modelData.type
                            onClicked: page.manager.selectedSlotChanged(modelData.type, 0)
                        }
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                visible: !page.showsUnit
                title: qsTr("Slots")

                ListView {
                    id: slotList
                    anchors.fill: parent
                    clip: true
                    boundsBehavior: Flickable.StopAtBounds
                    activeFocusOnTab: true
                    keyNavigationEnabled: false
                    Accessible.role: Accessible.List
                    Accessible.name: qsTr("Slots")
                    Accessible.description: qsTr("Slot %1").arg(page.hub.ipcSelectedIndex + 1) + " " + page.slot.unitName
                    model: page.slots
                    // The chosen row is the page's: no other gets the keyboard.
                    currentIndex: -1
                    ScrollBar.vertical: ScrollBar { }
                    Keys.onUpPressed: page.stepSlot(-1)
                    Keys.onDownPressed: page.stepSlot(1)

                    delegate: IPCListRow {
                        width: slotList.width - (slotList.contentHeight > slotList.height ? 3 * Style.unit : 0)
                        focusPolicy: Qt.NoFocus
                        number: index + 1
                        isVacant: !model.unitAssigned
                        text: isVacant ? qsTr("Not assigned") : model.unitName
                        note: isVacant ? "" : model.unitError ? qsTr("Error: another model")
                            : [qsTr("Not Connected"), qsTr("Connecting"), qsTr("Updating"), qsTr("Connected")][model.unitState] || ""
                        noteColour: model.unitError ? Style.bad : model.unitConnected ? Style.good
                                  : model.unitState > 0 ? Style.warning : Style.secondaryText
                        highlighted: index === page.hub.ipcSelectedIndex
                        onClicked: {
                            slotList.forceActiveFocus(Qt.MouseFocusReason)
                            page.selectSlot(page.hub.ipcSelectedType, index)
                        }

                        FocusRing {
                            // The list would cut one that lies outside.
                            anchors.margins: 0
                            radius: Style.radius
                            visible: parent.highlighted && slotList.activeFocus
                        }
                    }
                }
            }
            IPCDevice {
                Layout.fillWidth: true
                visible: !page.showsUnit
                hub: page.hub
                slot: page.slot
            }
        }
        Form {
            id: form
            Layout.fillWidth: true
            Layout.fillHeight: true

            IPCLayouts {
                id: layouts
                width: parent.width
                manager: page.manager
                title: page.shownOwnControls ? page.shownOwnControls.name
                                             : page.slot.unitName || qsTr("Slot %1").arg(manager.slot + 1)
                explanation: page.shownOwnControls && page.shownOwnControls.explanation || ""
                canSimulate: manager.controllerType !== SystemManagerControllers.LEVEL_SENSING_TYPE
                onSimulationWanted: page.openSimulation()
                onSettingsWanted: settings.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
            }
            IPCSettings {
                id: settings
                width: parent.width
                height: Math.max(implicitHeight, form.height - y - 2 * Style.panelGap)
                manager: page.manager
                title: layouts.selectedName
            }
        }
    }
}
