import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0

/// Which unit this window works with, and what ends that.
RowLayout {
    id: bar

    readonly property bool connected: systemManager.connectedToUnit
    readonly property Notice notice: noticeLine

    function disconnect() {
        const doubt = systemManager.disconnectFromUnitConfirm()
        if (doubt === "")
            systemManager.disconnectFromUnit()
        else
            Shell.ask({ title: qsTr("Disconnect now?"),
                        text: doubt, accept: qsTr("Disconnect"), reject: qsTr("Cancel"), destructive: true, ofUnit: true,
                        accepted: systemManager.disconnectFromUnit })
    }

    function changeUser() {
        Shell.ask({
            title: qsTr("Change user"), accept: qsTr("Log in"), reject: qsTr("Cancel"),
            fields: [{ label: qsTr("User"), error: name => name === "" ? qsTr("Type the name of a user.") : "" },
                     { label: qsTr("Password"), password: true }],
            accepted: systemManager.changeUser
        })
    }

    spacing: Style.smallSpacing

    Label {
        Layout.preferredWidth: 16 * Style.unit
        Layout.alignment: Qt.AlignBaseline
        text: "Zem"
        font.pixelSize: Style.titleText
        font.weight: Font.Medium
        horizontalAlignment: Text.AlignHCenter
    }
    Label {
        Layout.leftMargin: Style.panelGap - bar.spacing
        Layout.alignment: Qt.AlignBaseline
        text: bar.connected ? systemManager.connectedUnitCaption : qsTr("No unit connected")
        font.pixelSize: Style.valueText
        font.weight: Font.Medium
        color: bar.connected ? Style.text : Style.secondaryText
    }
    Label {
        readonly property string model: ["", "Zem-64", "Zem-32", "Zem-16", ""][systemManager.connectedUnitType]

        Layout.alignment: Qt.AlignBaseline
        visible: bar.connected && !systemManager.connectedUnitName.includes(model)
        text: model
        color: Style.secondaryText
    }
    Label {
        Layout.alignment: Qt.AlignBaseline
        visible: systemManager.isRunningOffline
        text: qsTr("runs in this program")
        color: Style.secondaryText
    }
    Button {
        readonly property QtObject presets: systemManager.sceneManager
        readonly property int scene: presets ? presets.lastSceneNumberRecalled : 0xFFFF
        readonly property QtObject preset: scene < 500 ? presets.sceneBackends.get(scene) : null

        Layout.leftMargin: Style.panelGap
        // Long names leave the buttons beside it their room.
        Layout.fillWidth: true
        Layout.maximumWidth: Math.ceil(implicitWidth)
        // It may have been deleted since. In a small window a notice needs its room.
        visible: bar.connected && preset !== null && preset.hasData && !(noticeLine.visible && bar.width < 300 * Style.unit)
        flat: true
        text: presets ? qsTr("Last Preset: ") + presets.sceneNameBackend.sceneLabelForIndex(scene) : ""
        onClicked: Shell.go("presets", "presets", scene)
    }
    Item { Layout.fillWidth: true }
    Notice {
        id: noticeLine
        // A long one leaves the buttons beside it their room.
        Layout.fillWidth: true
        Layout.maximumWidth: Math.min(160 * Style.unit, Math.ceil(implicitWidth))
    }
    Button {
        readonly property QtObject users: systemManager.userProfileManager

        visible: bar.connected
        // A click here leaves the keyboard with the page, as one on the rail does.
        focusPolicy: Qt.TabFocus
        flat: true
        text: users && users.currentUserProfile ? users.currentUserProfile.userName : ""
        Accessible.name: qsTr("Change user")
        Accessible.description: text
        ToolTip.visible: hovered
        ToolTip.text: qsTr("Change user")
        onClicked: bar.changeUser()
    }
    Button {
        focusPolicy: Qt.TabFocus
        flat: true
        text: qsTr("Help")
        ToolTip.visible: hovered
        ToolTip.text: qsTr("F1 opens the help for this page")
        onClicked: systemManager.showHelp()
    }
    IconButton {
        focusPolicy: Qt.TabFocus
        icon.name: "more"
        text: qsTr("More")
        onClicked: menu.popup(0, height)

        Menu {
            id: menu
            MenuItem {
                text: qsTr("New window")
                onTriggered: systemManager.launchAdditionalInstance()
            }
            MenuItem {
                text: qsTr("Event log")
                onTriggered: Shell.go("unit", "log")
            }
            MenuItem {
                text: qsTr("About Zem")
                onTriggered: Shell.ask({ title: "Zem", text: systemManager.version })
            }
        }
    }
    Button {
        Layout.rightMargin: Style.panelGap
        visible: bar.connected
        text: qsTr("Disconnect")
        onClicked: bar.disconnect()
    }
}
