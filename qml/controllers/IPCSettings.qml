import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// The settings of the control that is being configured. Every edit goes to the unit at once.
Panel {
    id: panel

    required property QtObject manager

    readonly property bool isSensor: manager.controllerType === SystemManagerControllers.LEVEL_SENSING_TYPE
    readonly property QtObject press: manager.softControlSettingBeingConfiguredPress
    readonly property var editors: ({
        press: press,
        release: press && press.showOnlyPress ? null : manager.softControlSettingBeingConfiguredRelease,
        led: press && press.showOnlyPress || isSensor ? null : manager.softControlSettingBeingConfiguredLED,
        continuous: manager.continuousControlSettingBeingConfigured
    })
    property string wantedTab: "press"
    readonly property string tab: [wantedTab, ...Object.keys(editors)].find(id => editors[id]) || ""

    onTitleChanged: wantedTab = "press"

    tools: Repeater {
        model: panel.manager.controllerType <= SystemManagerControllers.REMO_GPIO_TYPE
               ? [qsTr("Copy To..."), qsTr("Copy From...")] : []

        Button {
            text: modelData
            onClicked: Shell.pick(panel.manager.createIPSlotManagerGridSelection(index === 0))
        }
    }

    Column {
        width: parent.width
        spacing: Style.smallSpacing

        Label {
            width: parent.width
            height: 20 * Style.unit
            visible: panel.tab === ""
            text: !panel.manager.settingsKnown ? qsTr("Waiting for the unit...")
                : panel.manager.selectedIndex < 0 ? qsTr("Choose a control in the drawing")
                : qsTr("On while the input of the same number pages.")
            color: Style.secondaryText
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        Label {
            visible: sensing.visible
            text: qsTr("Level Sensing")
            font.weight: Font.Medium
        }
        IPCFunctionFields {
            id: sensing
            width: parent.width
            wanted: panel.isSensor ? panel.manager.softControlSettingBeingConfiguredLED : null
        }
        Tabs {
            width: parent.width
            visible: panel.press !== null
            tabs: [{ id: "press", name: panel.isSensor ? qsTr("On") : qsTr("Press") },
                   { id: "release", name: panel.isSensor ? qsTr("Off") : qsTr("Release") },
                   { id: "led", name: qsTr("LED") }].filter(tab => panel.editors[tab.id])
            current: panel.tab
            onChosen: panel.wantedTab = id
        }
        IPCFunctionFields {
            width: parent.width
            wanted: panel.editors[panel.tab] || null
        }
    }
}
