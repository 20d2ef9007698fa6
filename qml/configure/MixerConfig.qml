import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Which channels are stereo pairs, how many zones there are, and which of them have crossovers. Nothing changes before
/// it is applied.
ConfigureForm {
    id: page

    readonly property int mixes: systemManager.unitNumberOfMixes
    /// As the unit has it, and as it is on this page.
    property var present: unitConfig()
    property var config: present
    readonly property bool isChanged: JSON.stringify(config) !== JSON.stringify(present)
    readonly property int crossoverMixes: config.ways.slice(0, config.zones).reduce((sum, count) => sum + count, 0)
    readonly property int usedMixes: config.zones + crossoverMixes

    function unitConfig() {
        return {
            inputPairs: systemManager.inputsStereoConfig(), zones: systemManager.numberOfZones,
            zonePairs: systemManager.zonesStereoConfig(), ways: systemManager.zonesXOverConfig()
        }
    }
    function revert() {
        present = unitConfig()
        config = present
    }
    function edit(changes) {
        const edited = Object.assign({}, config, changes)
        // Half a pair is none, and both zones of a pair have the same crossover.
        edited.zonePairs = edited.zonePairs.map((isStereo, pair) => isStereo && 2 * pair + 1 !== edited.zones)
        edited.ways = edited.ways.map((count, zone) => edited.zonePairs[zone >> 1] ? edited.ways[zone & ~1] : count)
        config = edited
    }
    function replaced(list, place, value) {
        return list.map((present, other) => other === place ? value : present)
    }
    function setWays(zone, count) {
        edit({ ways: replaced(config.ways, zone, count) })
    }

    readonly property int zonesPicker: 0
    readonly property int crossoverPicker: 1
    function pickNumber(picker, title, highest, current) {
        Shell.pick(systemManager.createGenericNumberedGridSelection(page, title, picker, 1, highest, 8, current, false, 200))
    }
    /// The answer.
    function gridItemChosen(picker, number) {
        if (picker === zonesPicker)
            edit({ zones: number })
        else if (config.ways[number - 1] === 0)
            setWays(number - 1, 2)
    }
    function apply() {
        const losesSomething = config.zones < present.zones
            || present.ways.some((count, zone) => zone < config.zones && config.ways[zone] < count)
        if (losesSomething)
            Shell.ask({
                title: qsTr("Take zones or crossover ways away?"),
                text: qsTr("What they are set to is lost."),
                accept: qsTr("Apply"), reject: qsTr("Cancel"), destructive: true, accepted: send
            })
        else
            send()
    }
    function send() {
        systemManager.setInputsStereoConfig(config.inputPairs)
        systemManager.setZonesConfig(config.zones, config.zonePairs, config.ways)
    }

    Connections {
        target: systemManager
        function onNumberOfZonesChanged() { page.revert() }
        function onZoneStereosChanged() { page.revert() }
        function onInputStereosChanged() { page.revert() }
        function onNumberOfSpareChannelsChanged() { page.revert() }
    }

    component Pairs: GridLayout {
        id: grid

        property string kind
        property int count
        property var stereo: []
        property var names: []
        signal toggled(int pair)

        width: parent.width
        columnSpacing: Style.smallSpacing
        rowSpacing: 0

        Repeater {
            model: Math.ceil(grid.count / 2)
            PairButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                pair: index
                names: grid.names.slice(2 * index, 2 * index + 2)
                kind: grid.kind
                isAlone: 2 * index + 1 === grid.count
                isStereo: grid.stereo[index]
                onClicked: grid.toggled(index)
            }
        }
        // The others keep their size when there are few.
        Repeater {
            model: Math.max(0, grid.columns - Math.ceil(grid.count / 2))
            Item {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
            }
        }
    }

    Form {
        anchors.fill: parent
        enabled: page.mayConfigure

        Panel {
            width: parent.width
            title: qsTr("Inputs")
            tools: Label {
                text: qsTr("Touch two channels to make them a stereo pair.")
                color: Style.secondaryText
            }

            Pairs {
                kind: qsTr("Inputs")
                columns: 8
                count: 2 * page.config.inputPairs.length
                stereo: page.config.inputPairs
                names: Array.from({ length: count }, (none, input) => systemManager.inputChannelBackend(input).name)
                onToggled: page.edit({ inputPairs: page.replaced(stereo, pair, !stereo[pair]) })
            }
        }
        Panel {
            width: parent.width
            title: qsTr("Zones")
            tools: Button {
                text: qsTr("Number of zones: %1").arg(page.config.zones)
                onClicked: page.pickNumber(page.zonesPicker, qsTr("Number of zones"), page.mixes, page.config.zones)
            }

            Pairs {
                kind: qsTr("Zones")
                columns: 16
                count: page.config.zones
                stereo: page.config.zonePairs
                onToggled: page.edit({ zonePairs: page.replaced(stereo, pair, !stereo[pair]) })
            }
        }
        Panel {
            width: parent.width
            title: qsTr("Crossovers")
            tools: [
                Label {
                    anchors.verticalCenter: parent.verticalCenter
                    text: qsTr("%1 zones + %2 ways = %3 of %4 mixes")
                          .arg(page.config.zones).arg(page.crossoverMixes).arg(page.usedMixes).arg(page.mixes)
                    color: page.usedMixes > page.mixes ? Style.bad : Style.secondaryText
                },
                Button {
                    enabled: page.usedMixes + 2 <= page.mixes
                    text: qsTr("Add...")
                    onClicked: page.pickNumber(page.crossoverPicker, qsTr("Crossover for zone"), page.config.zones, 0)
                }
            ]

            Grid {
                id: crossovers
                width: parent.width
                columns: 3
                columnSpacing: Style.panelGap

                Repeater {
                    model: page.config.ways.map((count, zone) => zone)
                               .filter(zone => zone < page.config.zones && page.config.ways[zone] > 0
                                               && !(zone % 2 && page.config.zonePairs[zone >> 1]))

                    RowLayout {
                        readonly property int zone: modelData
                        readonly property string name: page.config.zonePairs[zone >> 1] ? (zone + 1) + "/" + (zone + 2)
                                                                                       : zone + 1

                        width: (crossovers.width + crossovers.columnSpacing) / crossovers.columns - crossovers.columnSpacing
                        spacing: Style.unit

                        Label {
                            Layout.preferredWidth: 20 * Style.unit
                            text: qsTr("Zone %1").arg(name)
                        }
                        Choice {
                            asButtons: true
                            label: qsTr("Crossover of zone %1").arg(name)
                            labels: [qsTr("2 ways"), qsTr("3 ways"), qsTr("4 ways")]
                            values: [2, 3, 4]
                            value: page.config.ways[zone]
                            onActivated: page.setWays(zone, value)
                        }
                        IconButton {
                            icon.name: "close"
                            text: qsTr("Remove the crossover of zone %1").arg(name)
                            onClicked: page.setWays(zone, 0)
                        }
                        Item { Layout.fillWidth: true }
                    }
                }
                Label {
                    width: crossovers.width
                    height: Style.touchSize
                    visible: page.crossoverMixes === 0
                    text: page.usedMixes < page.mixes ? qsTr("Every zone is full range.")
                                                      : qsTr("Every mix is a zone. With fewer zones there is room for crossovers.")
                    color: Style.secondaryText
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }
        Row {
            anchors.right: parent.right
            spacing: Style.smallSpacing

            Button {
                text: qsTr("Revert")
                enabled: page.isChanged
                onClicked: page.revert()
            }
            Button {
                text: qsTr("Apply")
                highlighted: enabled
                enabled: page.isChanged && page.usedMixes <= page.mixes
                onClicked: page.apply()
            }
        }
    }
}
