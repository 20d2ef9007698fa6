import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// The expanders on a Tether link: the unit's own, or that of a card.
Item {
    id: page

    property QtObject backend: systemManager.coilStatusBackendUnit
    property string title: qsTr("Tether")

    readonly property var devices: backend ? backend.deviceBackends : []
    property int chosenSlot: -1
    /// The first one while the chosen one is away.
    readonly property var device: devices.find(device => device.slot === chosenSlot) || devices[0] || null

    Form {
        anchors.fill: parent
        visible: !nothing.visible

        Row {
            leftPadding: Style.panelGap
            spacing: Style.panelGap

            Label { text: page.title; font.pixelSize: Style.titleText }
            StatusItem {
                anchors.verticalCenter: parent.verticalCenter
                good: page.backend !== null && page.backend.connectionsStatusGood
                text: good || !page.backend ? ""
                    : page.backend.missingSockets !== "" ? qsTr("Missing: %1").arg(page.backend.missingSockets)
                    : page.devices.some(device => device.updateState !== "") ? qsTr("A device gets new firmware")
                    : qsTr("A device has no audio sync")
            }
        }
        Remark {
            visible: page.device === null
            leftPadding: Style.panelGap
            text: qsTr("Another unit is on this link.")
        }
        Tabs {
            width: parent.width
            visible: page.device !== null
            tabs: page.devices.map(device => ({
                id: String(device.slot),
                name: device.deviceType === "" ? device.productType : device.productType + " · " + device.deviceType,
                isGood: device.isGood
            }))
            current: page.device ? String(page.device.slot) : ""
            onChosen: page.chosenSlot = Number(id)

            decoration: Item {
                visible: parent.tab.isGood === false

                Icon { anchors.right: parent.right; width: 3 * Style.unit; name: "warning"; color: Style.bad }
            }
        }
        Loader {
            width: parent.width
            active: page.device !== null
            sourceComponent: ExpanderFacts { device: page.device }
        }
    }
    Label {
        id: nothing
        anchors.centerIn: parent
        visible: page.backend === null || !page.backend.hasConnections
        text: qsTr("No devices present")
        color: Style.secondaryText
    }
    StatusItem {
        anchors { horizontalCenter: parent.horizontalCenter; top: nothing.bottom; topMargin: Style.smallSpacing }
        visible: nothing.visible && page.backend !== null && page.backend.missingSockets !== ""
                 && !systemManager.isRunningOffline
        text: page.backend ? qsTr("Missing: %1").arg(page.backend.missingSockets) : ""
    }
}
