import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import VarrowEnums 1.0

/// The zones; a stereo pair is one.
ChannelsForm {
    id: page

    name: qsTr("Zones")
    channels: systemManager.zoneChannelBackendsNoRHS
    number: systemManager.selectedZone
    emptyText: qsTr("No zones yet")
    strip: ZoneStrip { onOpened: page.show({ channel: channel.channelNumber, block: block }) }
    channelView: SelectedZoneForm { channel: page.channel }
    tools: Item {
        width: configure.width
        height: configure.height
        ToolTip.visible: (pointer.hovered || finger.active) && (!configure.enabled || configure.isShort)
        ToolTip.text: configure.enabled ? configure.Accessible.name : qsTr("Needs the permission Unit configuration")

        HoverHandler { id: pointer }
        PointHandler { id: finger }
        Button {
            id: configure

            /// Many channels need the room.
            readonly property bool isShort: systemManager.numberOfZones * 6 * Style.unit > page.width - 110 * Style.unit

            enabled: systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION)
            text: isShort ? qsTr("Zones...") : Accessible.name
            Accessible.name: qsTr("Zones and stereo pairs...")
            onClicked: systemManager.jumpToZonesConfig()
        }
    }
}
