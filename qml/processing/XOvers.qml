import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import VarrowEnums 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The crossover of a zone: how many ways it has, where they meet, and each of them.
ColumnLayout {
    id: form

    required property QtObject zone
    readonly property int ways: zone.numberOfXOvers

    function askForWays(count) {
        const asked = zone, missing = zone.crossover.missingMixes(count), feedsOutputs = zone.crossover.feedsOutputs()
        if (missing > 0) {
            Shell.ask({ title: qsTr("Too few mixes"), sign: "warning",
                        text: qsTr("%2 ways need %1 more mixes. Use fewer zones, or fewer ways elsewhere.").arg(missing).arg(count),
                        accept: qsTr("Zones and stereo pairs..."), reject: qsTr("Cancel"),
                        accepted: () => systemManager.jumpToZonesConfig() })
            return
        }
        const loss = ways === 0 ? qsTr("Zones with a crossover are silent for a moment.")
                                : qsTr("The filters, equalisers, delays and limiters of its present ways are lost.")
        const outputs = !feedsOutputs ? ""
                      : count === 0 ? qsTr("The outputs of its ways fall silent until the zone is split again.")
                      : ways === 0 ? qsTr("Outputs of an earlier crossover play again, perhaps with other frequencies. Turn the amplifiers down first.")
                      : qsTr("Their outputs stay patched but get other frequencies. Turn the amplifiers down first.")
        Shell.ask({ title: count === 0 ? qsTr("Remove the crossover of %1?").arg(zone.numberedName)
                                       : qsTr("Split %2 into %1 ways?").arg(count).arg(zone.numberedName),
                    text: (loss + "\n" + outputs).trim(),
                    accept: count === 0 ? qsTr("Remove") : qsTr("Split"), reject: qsTr("Cancel"),
                    destructive: ways > 0 || feedsOutputs,
                    accepted: () => asked.setXOversConfig(count) })
    }

    spacing: Style.smallSpacing

    component Frequency: BlockValue {
        property QtObject zone
        property int point

        label: qsTr("Frequency %1").arg(point + 1)
        format: "Hz"
        driver: point < zone.numberOfXOvers - 1 ? zone["xoverFreq" + point + "Driver"] : null
    }

    XOverGraph {
        id: graph
        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: form.ways > 0
        zone: form.zone.channelNumber
        bypassed: form.ways > 0 && form.zone.bypassXOversDriver.value
        fields: [first, second, third]
    }
    Label {
        Layout.fillWidth: true
        Layout.fillHeight: true
        visible: form.ways === 0
        text: qsTr("No crossover: the zone has one full-range output")
        color: Style.secondaryText
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
    RowLayout {
        Layout.fillHeight: false
        visible: form.ways > 0
        spacing: Style.smallSpacing

        Repeater {
            model: form.ways

            XOverWay {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                zone: form.zone
                way: index
                name: form.zone.crossover.wayNames[index] || ""
                colour: graph.colourOf(index)
                onOpened: popup.createObject(form, { zone: zone, way: way, wayName: name, blockKey: block }).open()
            }
        }
    }
    RowLayout {
        Layout.fillHeight: false
        spacing: Style.smallSpacing

        Frequency { id: first; zone: form.zone; point: 0 }
        Frequency { id: second; zone: form.zone; point: 1 }
        Frequency { id: third; zone: form.zone; point: 2 }
        Item { Layout.fillWidth: true }
        Label {
            Layout.alignment: Qt.AlignBottom
            Layout.preferredHeight: Style.touchSize
            text: count.label
            ToolTip.visible: !count.enabled && (pointer.hovered || finger.active)
            ToolTip.text: qsTr("Needs the permission Unit configuration")
            color: Style.secondaryText
            verticalAlignment: Text.AlignVCenter

            HoverHandler { id: pointer }
            PointHandler { id: finger }
        }
        Choice {
            id: count
            Layout.alignment: Qt.AlignBottom
            enabled: systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION)
            asButtons: true
            label: qsTr("Number of Ways")
            labels: [qsTr("None"), "2", "3", "4"]
            values: [0, 2, 3, 4]
            value: form.ways
            onActivated: form.askForWays(value)
        }
    }
    Component {
        id: popup
        WayPopup { }
    }
}
