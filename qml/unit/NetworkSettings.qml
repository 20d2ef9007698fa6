import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// How the connected unit takes part in the network. All settings go to the unit at once.
Panel {
    id: panel

    /// What the unit has, or has been told.
    property var unitSettings: [
        systemManager.connectedUnitDHCPEnabled, systemManager.connectedUnitIPAddress, systemManager.connectedUnitSubnet,
        systemManager.connectedUnitGateway, systemManager.connectedUnitDNS1, systemManager.connectedUnitDNS2
    ]
    /// What the user has changed, by place. The rest follows the unit, which others may change.
    property var edits: ({})
    readonly property var settings: unitSettings.map((value, place) => edits[place] ?? value)
    readonly property bool isShown: visible
    readonly property bool isChanged: settings.some((value, place) => value !== unitSettings[place])
    readonly property bool isValid: settings.every((value, place) => place === 0 || errorOf(place) === "")

    /// What the unit has is no fault, and it can do without DNS.
    function errorOf(place) {
        const typed = settings[place], mayBeEmpty = place > 3
        if (typed === unitSettings[place] || mayBeEmpty && typed === "")
            return ""
        if (place === 2 && !systemManager.isSubnetMaskValid(typed))
            return qsTr("Type a mask such as 255.255.255.0.")
        if (place !== 2 && !systemManager.isIPAddressValid(typed))
            return mayBeEmpty ? qsTr("Type an address or nothing.") : qsTr("Type an address such as 192.168.1.70.")
        // A unit with the address of a whole network, or with none, is out of reach for good.
        return place < 3 && systemManager.isWholeNetwork(settings[1], settings[2])
               ? qsTr("No device can have this address.") : ""
    }
    function change(place, value) {
        edits = Object.assign({}, edits, { [place]: value })
    }
    /// With DHCP the unit keeps its fixed addresses, whatever is typed.
    function useDHCP(isUsed) {
        if (isUsed)
            revert()
        change(0, isUsed)
    }
    function revert() {
        edits = {}
    }
    /// The unit takes them only with its next start: whoever is wrong can still put them back.
    function consequences() {
        const [usesDHCP, address, mask, gateway] = settings
        const restart = qsTr("%1 uses them from its next restart. The connection may be lost then.").arg(systemManager.connectedUnitName)
        if (usesDHCP)
            return restart + "\n"
                   + qsTr("Where no router gives %1 an address, nobody will reach it.").arg(systemManager.connectedUnitName)
        return systemManager.isGatewayInNetwork(gateway, address, mask) ? restart
             : restart + "\n" + qsTr("The gateway is in another network: nobody behind a router will reach the unit.")
    }
    function apply() {
        // Before the question is answered, what others have changed is here.
        systemManager.askForNetworkSettings()
        Shell.ask({
            title: qsTr("Change the network settings?"),
            text: systemManager.isRunningOffline
                  ? qsTr("An offline unit forgets these: set them in the rack.")
                  : consequences(),
            accept: qsTr("Change"), reject: qsTr("Cancel"), destructive: true,
            accepted: () => {
                systemManager.changeNetworkConfig(...settings)
                revert()
            }
        })
    }

    title: qsTr("Network")
    onIsShownChanged: {
        if (isShown)
            systemManager.askForNetworkSettings()
    }

    Column {
        width: parent.width

        CheckBox {
            text: qsTr("Addresses from the network (DHCP)")
            checked: panel.settings[0]
            onToggled: panel.useDHCP(checked)
        }
        Grid {
            id: grid
            width: parent.width
            columns: 2
            columnSpacing: Style.panelGap

            Repeater {
                model: [qsTr("Fixed IP address"), qsTr("Subnet mask"), qsTr("Gateway"), qsTr("DNS 1"), qsTr("DNS 2")]

                TextEntry {
                    width: (grid.width - grid.columnSpacing) / 2
                    enabled: !panel.settings[0]
                    label: modelData
                    text: panel.settings[index + 1]
                    error: enabled ? panel.errorOf(index + 1) : ""
                    onEdited: panel.change(index + 1, text.trim())
                    onAccepted: {
                        if (applyButton.enabled)
                            panel.apply()
                    }
                }
            }
        }
        Row {
            anchors.right: parent.right
            spacing: Style.smallSpacing

            Button {
                text: qsTr("Revert")
                enabled: panel.isChanged
                onClicked: panel.revert()
            }
            Button {
                id: applyButton
                text: qsTr("Apply")
                highlighted: enabled
                enabled: panel.isChanged && panel.isValid
                onClicked: panel.apply()
            }
        }
    }
}
