import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// Which device the selected slot has, and that device's own name and addresses.
Panel {
    id: panel

    required property QtObject hub
    /// The selected slot's row.
    required property QtObject slot
    readonly property QtObject manager: hub.selectedUnitManager
    /// Why the slot's device is not connected, where that is known.
    readonly property string obstacle:
        slot.unitError ? qsTr("This device needs a slot on its own model's tab.")
      : !slot.unitAssigned || slot.unitState > 0 ? ""
      : hub.connectionsInhibited ? qsTr("Clear \"Connections Inhibited\" to let the unit connect.")
      : hub.unitIsFull ? qsTr("A unit serves %1 controllers at a time. Free another slot.").arg(hub.mostConnected) : ""

    function addressField(label, text, isOwn) {
        return { label, text, isAddress: true,
                 error: (typed, [usesDHCP, , mask]) => !systemManager.isIPAddressValid(typed)
                                                       ? qsTr("Type an address such as 192.168.1.70.")
                      : isOwn && !mayStay(typed, text, usesDHCP) ? errorOfNetwork(typed, mask) : "" }
    }
    function errorOfMask(mask, [usesDHCP, address]) {
        return mayStay(mask, manager.assignedUnitSubnet, usesDHCP) ? ""
             : systemManager.isSubnetMaskValid(mask) ? errorOfNetwork(address, mask)
             : qsTr("Type a mask such as 255.255.255.0.")
    }
    /// A device with the address of a whole network, or with none, is out of reach for good.
    function errorOfNetwork(address, mask) {
        return systemManager.isWholeNetwork(address, mask) ? qsTr("No device can have this address.") : ""
    }
    /// What the device has is no fault. With DHCP it may have none.
    function mayStay(typed, present, usesDHCP) {
        return typed === present && (usesDHCP || present !== "0.0.0.0")
    }
    function askForAddress() {
        Shell.ask({
            title: qsTr("Connect by IP Address"), accept: qsTr("Connect"), reject: qsTr("Cancel"),
            text: qsTr("Then give it a fixed address under Network: another controller may get this one, and work in its place."),
            fields: [addressField(qsTr("IP address"), systemManager.isIPAddressValid(slot.unitName) ? slot.unitName : "")],
            about: () => slot.unitName, accepted: address => hub.setDevice(address)
        })
    }
    function askForName() {
        // Also 192.168.1.020 is an address for the unit.
        const error = name => name.trim() === "" ? qsTr("Type a name.")
                            : systemManager.isMeantAsIPAddress(name) ? qsTr("Type a name, not an IP address.")
                            : hub.isIPControllerNameCurrentlyInUse(name) ? qsTr("Name already in use.") : ""
        Shell.ask({
            title: qsTr("Rename the controller"),
            accept: qsTr("Rename"), reject: qsTr("Cancel"), about: () => slot.unitName,
            fields: [{ label: qsTr("Name"), text: manager.assignedUnitName, limits: Texts.unitName, error }],
            accepted: name => whileConnected(() => manager.updateUnitName(name))
        })
    }
    function askForNetwork() {
        const present = () => [slot.unitName, manager.assignedUnitDHCPEnabled, manager.assignedUnitIPAddress,
                               manager.assignedUnitSubnet, manager.assignedUnitGateway, manager.assignedUnitHTTPEnabled].join()
        Shell.ask({
            title: qsTr("Network settings of %1").arg(manager.assignedUnitName),
            text: qsTr("Slots that use its IP address need the new one."),
            accept: qsTr("Change"), reject: qsTr("Cancel"), about: present,
            fields: [{ label: qsTr("Addresses from the network (DHCP)"), checked: manager.assignedUnitDHCPEnabled },
                     addressField(qsTr("Fixed IP address"), manager.assignedUnitIPAddress, true),
                     { label: qsTr("Subnet mask"), text: manager.assignedUnitSubnet, isAddress: true, error: errorOfMask },
                     addressField(qsTr("Gateway"), manager.assignedUnitGateway),
                     { label: qsTr("Web page (HTTP)"), checked: manager.assignedUnitHTTPEnabled }],
            accepted: (...settings) => whileConnected(() => manager.updateUnitConfig(...settings))
        })
    }
    function whileConnected(change) {
        if (slot.unitConnected)
            change()
        else
            Shell.tell(qsTr("The controller is no longer connected. Nothing was changed."), "warning")
    }

    title: qsTr("Device")

    Connections {
        target: panel.hub
        function onUpdateIPCUnitListSignal() { Shell.pickAgain(hub, () => hub.createIpcAvailableDevicesGrid(true)) }
        function onIpcAlreadyConnected() {
            Shell.ask({
                title: qsTr("Reassign the controller?"),
                text: qsTr("This IP Controller has already been assigned.\nClick ok to reassign it."), reject: qsTr("Cancel"),
                // Whoever presses Enter twice to choose it has not read that another slot loses it.
                destructive: true, about: () => slot.unitName,
                accepted: () => hub.reassignIPControllerAccepted(true),
                rejected: () => hub.reassignIPControllerAccepted(false)
            })
        }
    }
    Column {
        width: parent.width

        Label {
            width: parent.width
            visible: text !== ""
            bottomPadding: Style.smallSpacing
            text: panel.obstacle
            font.pixelSize: Style.smallText
            color: Style.warning
            wrapMode: Text.Wrap
        }
        Button {
            width: parent.width
            text: panel.slot.unitName || qsTr("Choose a device...")
            Accessible.name: qsTr("Device")
            Accessible.description: text
            onClicked: Shell.pick(panel.hub.createIpcAvailableDevicesGrid())
        }
        Button {
            width: parent.width
            text: qsTr("Connect by IP Address")
            onClicked: panel.askForAddress()
        }
        Row {
            enabled: panel.slot.unitConnected && panel.manager.settingsKnown
            spacing: Style.smallSpacing

            Button {
                id: rename
                width: (panel.availableWidth - parent.spacing) / 2
                text: qsTr("Rename")
                onClicked: panel.askForName()
            }
            Button {
                width: rename.width
                text: qsTr("Network")
                onClicked: panel.askForNetwork()
            }
        }
    }
}
