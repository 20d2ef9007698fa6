import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The sends of one channel, a strip each: of an input those into its zones, of a zone all that are mixed into it.
ColumnLayout {
    id: form

    required property QtObject channel
    readonly property var crosspoints: channel.activeCrosspoints

    /// M was pressed on its strip: it is not meant for all of the channel.
    signal muteWanted(QtObject crosspoint, string title)

    function sectionOf(crosspoint) {
        return crosspoint.isZoneExpanderCross ? qsTr("AEC SR Returns")
             : crosspoint.isZoneZoneCross || channel.isInputChannel ? qsTr("Zones") : qsTr("Inputs")
    }
    function otherEndOf(crosspoint) {
        return channel.isInputChannel ? crosspoint.zoneNumber
             : crosspoint.isZoneExpanderCross ? crosspoint.expanderNumber : crosspoint.channelNumber
    }
    function isMute(event) {
        return event.key === Qt.Key_M && !(event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
    }

    spacing: Style.unit

    RowLayout {
        spacing: Style.panelGap

        Button {
            text: qsTr("Channels...")
            onClicked: Shell.pick(form.channel.createMixRoutingGridSelection())
        }
        Label {
            Layout.fillWidth: true
            text: (form.channel.isInputChannel ? qsTr("%1: the zones it is sent into") : qsTr("%1: what is mixed into it"))
                  .arg(form.channel.name)
            color: Style.secondaryText
            elide: Text.ElideRight
        }
    }
    StripsView {
        id: strips
        Layout.fillWidth: true
        Layout.fillHeight: true
        channels: form.crosspoints
        // Of the next channel, the send that leads to the same place: M would mute all of that channel otherwise.
        replaces: (crosspoint, before) => form.sectionOf(crosspoint) === form.sectionOf(before)
                  && form.otherEndOf(crosspoint) === form.otherEndOf(before)
        Accessible.name: qsTr("Sends")
        // The strip that had the keyboard has gone, as the next channel has no such send.
        Keys.onPressed: event.accepted = form.isMute(event)

        strip: Item {
            id: strip

            readonly property QtObject crosspoint: parent.channel
            readonly property QtObject before: form.crosspoints[Array.from(form.crosspoints).indexOf(crosspoint) - 1] || null
            readonly property QtObject zone: systemManager.zoneChannelBackend(crosspoint.zoneNumber)
            readonly property string title: qsTr("%1 in ").arg(crosspoint.numberedName) + zone.numberedName

            function openOtherEnd() {
                if (form.channel.isInputChannel)
                    Shell.go("zones", "zones", { channel: crosspoint.zoneNumber, block: "mix" })
                else if (crosspoint.isZoneZoneCross)
                    Shell.go("zones", "zones", { channel: crosspoint.channelNumber, block: "mix" })
                else if (crosspoint.isZoneInputCross)
                    Shell.go("inputs", "channels", { channel: crosspoint.channelNumber, block: "zones" })
            }

            Keys.onPressed: {
                event.accepted = form.isMute(event)
                if (event.accepted)
                    form.muteWanted(crosspoint, title)
            }

            Label {
                id: section
                height: 5 * Style.unit
                visible: !strip.before || form.sectionOf(strip.before) !== text
                text: form.sectionOf(strip.crosspoint)
                font.pixelSize: Style.smallText
                color: Style.secondaryText
            }
            Control {
                anchors { fill: parent; topMargin: section.height; rightMargin: Style.unit }
                hoverEnabled: true
                background: Rectangle { radius: Style.radius; color: Style.panel }
                ToolTip.text: strip.crosspoint.groupGainSummary
                ToolTip.visible: strip.crosspoint.groupGainSummary !== "" && (hovered || head.isHeld)

                ChannelTitle {
                    id: head
                    property bool isHeld: false
                    width: parent.width
                    channel: form.channel.isInputChannel ? strip.zone : strip.crosspoint
                    onClicked: strip.openOtherEnd()
                    onPressAndHold: isHeld = true
                    onPressedChanged: isHeld = false
                }
                ChannelStrip {
                    anchors { fill: parent; topMargin: head.height + 2 * Style.unit; bottomMargin: Style.unit }
                    channel: strip.crosspoint
                    title: strip.title
                }
            }
        }

        Label {
            parent: strips
            anchors.centerIn: parent
            visible: form.crosspoints.length === 0
            text: form.channel.isInputChannel ? qsTr("This input is sent into no zone. Use Channels...")
                                              : qsTr("Nothing is mixed into this zone. Use Channels...")
            color: Style.secondaryText
        }
    }
}
