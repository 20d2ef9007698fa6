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
    /// From the picker of the number of zones.
    function gridItemChosen(type, number) {
        edit({ zones: number })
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

    Form {
        anchors.fill: parent
        anchors.bottomMargin: actions.height

        Panel {
            width: parent.width
            enabled: page.mayConfigure
            title: qsTr("Inputs")
            tools: Label {
                text: qsTr("Touch two inputs to make them a stereo pair.")
                color: Style.secondaryText
            }

            GridLayout {
                width: parent.width
                columns: 16
                columnSpacing: Style.smallSpacing
                rowSpacing: 0

                Repeater {
                    model: page.config.inputPairs.length
                    PairButton {
                        Layout.fillWidth: true
                        Layout.preferredWidth: 1
                        pair: index
                        checked: page.config.inputPairs[index]
                        onClicked: page.edit({ inputPairs: page.replaced(page.config.inputPairs, index, !checked) })
                    }
                }
            }
        }
        Panel {
            width: parent.width
            enabled: page.mayConfigure
            title: qsTr("Zones")
            tools: [
                Label {
                    anchors.verticalCenter: parent.verticalCenter
                    text: qsTr("%1 zones + %2 crossover ways = %3 of %4 mixes")
                          .arg(page.config.zones).arg(page.crossoverMixes).arg(page.usedMixes).arg(page.mixes)
                    color: page.usedMixes > page.mixes ? Style.bad : Style.secondaryText
                },
                Button {
                    text: qsTr("Number of zones: %1").arg(page.config.zones)
                    onClicked: Shell.pick(systemManager.createGenericNumberedGridSelection(
                        page, qsTr("Number of zones"), 0, 1, page.mixes, 8, page.config.zones, false, 200))
                }
            ]

            Grid {
                id: zoneGrid
                width: parent.width
                columns: 3
                columnSpacing: 2 * Style.panelGap

                Repeater {
                    model: Math.ceil(page.config.zones / 2)

                    Row {
                        id: pair

                        readonly property int first: 2 * index
                        readonly property bool isStereo: page.config.zonePairs[index]

                        width: Math.floor((zoneGrid.width + zoneGrid.columnSpacing) / zoneGrid.columns) - zoneGrid.columnSpacing
                        spacing: Style.unit

                        PairButton {
                            width: 17 * Style.unit
                            enabled: pair.first + 1 < page.config.zones
                            pair: index
                            checked: pair.isStereo
                            onClicked: page.edit({ zonePairs: page.replaced(page.config.zonePairs, index, !checked) })
                        }
                        Repeater {
                            model: pair.isStereo || pair.first + 1 === page.config.zones ? 1 : 2

                            Choice {
                                readonly property int zone: pair.first + index

                                width: (pair.width - 18 * Style.unit - (pair.isStereo ? 0 : pair.spacing))
                                       / (pair.isStereo ? 1 : 2)
                                label: qsTr("Crossover of zone %1").arg(zone + 1)
                                labels: [qsTr("full range"), qsTr("2 ways"), qsTr("3 ways"), qsTr("4 ways")]
                                values: [0, 2, 3, 4]
                                value: page.config.ways[zone]
                                // Crossovers stand out.
                                opacity: value === 0 ? 0.7 : 1
                                onActivated: page.edit({ ways: page.replaced(page.config.ways, zone, value) })
                            }
                        }
                    }
                }
            }
        }
    }
    Row {
        id: actions
        anchors.bottom: parent.bottom
        anchors.right: parent.right
        anchors.rightMargin: Style.panelGap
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
