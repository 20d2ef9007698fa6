import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// Which channels are stereo pairs, how many zones there are, and which of them have crossovers. What the unit does not
/// have yet is marked until it is applied.
ConfigureForm {
    id: page

    readonly property QtObject draft: systemManager.mixerConfigDraft

    function apply() {
        const losses = draft.losses()
        if (losses === "")
            draft.apply()
        else
            Shell.ask({ title: qsTr("Apply these changes?"), text: losses, accept: qsTr("Apply"),
                        reject: qsTr("Cancel"), destructive: true, about: draft.losses,
                        accepted: draft.apply })
    }

    // Whoever may only look sees what the unit has.
    onMayConfigureChanged: systemManager.mixerConfigDraft.revert()

    component Pairs: Grid {
        id: grid

        property string kind
        property var pairs: []
        /// Where the keyboard was last: Tab comes back there, and arrow keys go on.
        property int current: 0
        readonly property int stop: current < pairs.length && pairs[current].names.length > 1 ? current : 0

        signal toggled(int pair)

        width: parent.width
        columns: 8
        columnSpacing: Style.smallSpacing

        Repeater {
            id: buttons
            // A count, so that a button keeps the keyboard while its pair changes.
            model: grid.pairs.length

            PairButton {
                width: Math.floor((grid.width + grid.columnSpacing) / grid.columns) - grid.columnSpacing
                kind: grid.kind
                number: index
                pair: grid.pairs[index] || { names: [] }
                focusPolicy: index === grid.stop ? Qt.StrongFocus : Qt.ClickFocus
                onActiveFocusChanged: {
                    if (activeFocus)
                        grid.current = index
                }
                onClicked: grid.toggled(index)
                Keys.onPressed: {
                    const step = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1,
                                   [Qt.Key_Up]: -grid.columns, [Qt.Key_Down]: grid.columns }[event.key]
                    event.accepted = step !== undefined
                    const next = step && buttons.itemAt(index + step)
                    if (next)
                        next.forceActiveFocus(Qt.TabFocusReason)
                }
            }
        }
    }

    Form {
        anchors { fill: parent; bottomMargin: footer.height + Style.smallSpacing }
        enabled: page.mayConfigure

        Panel {
            width: parent.width
            title: qsTr("Inputs")
            tools: Label {
                text: qsTr("A click makes a stereo pair.")
                color: Style.secondaryText
            }

            Pairs {
                kind: qsTr("Inputs")
                pairs: page.draft.inputPairs
                onToggled: page.draft.toggleInputPair(pair)
            }
        }
        Panel {
            width: parent.width
            title: qsTr("Zones")
            tools: Button {
                text: qsTr("Number of zones: %1").arg(page.draft.zones)
                onClicked: Shell.pick(page.draft.createZonesSelection())

                ChangeMark { visible: page.draft.zonesAreChanged }
            }

            Pairs {
                kind: qsTr("Zones")
                pairs: page.draft.zonePairs
                onToggled: page.draft.toggleZonePair(pair)
            }
        }
        Panel {
            width: parent.width
            title: qsTr("Crossovers")
            tools: Button {
                enabled: page.draft.hasRoomForCrossover
                text: qsTr("Add...")
                onClicked: Shell.pick(page.draft.createCrossoverSelection())
            }

            Flow {
                id: crossovers

                readonly property var all: page.draft.crossovers

                width: parent.width

                Repeater {
                    model: crossovers.all.length

                    Fact {
                        readonly property var crossover: crossovers.all[index] || { ways: 0 }

                        width: crossovers.width / 2
                        label: qsTr("Zone %1").arg(crossover.number)

                        Choice {
                            asButtons: true
                            label: qsTr("Crossover of zone %1").arg(crossover.number)
                            labels: [qsTr("None"), qsTr("2 ways"), qsTr("3 ways"), qsTr("4 ways")]
                            values: [0, 2, 3, 4]
                            value: crossover.ways
                            onActivated: page.draft.setWays(crossover.zone, value)

                            ChangeMark { visible: Boolean(crossover.isChanged) }
                        }
                    }
                }
                Label {
                    height: Style.touchSize
                    visible: crossovers.all.length === 0
                    text: page.draft.hasRoomForCrossover ? qsTr("No zone has a crossover.")
                                                         : qsTr("No free mixes: use fewer zones.")
                    color: Style.secondaryText
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }
    }
    RowLayout {
        id: footer
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }
        width: Style.pageWidthIn(parent.width)
        enabled: page.mayConfigure
        spacing: Style.smallSpacing

        Label {
            Layout.fillWidth: true
            Layout.leftMargin: Style.panelGap
            text: qsTr("%1 zones + %2 crossover ways = %3 of %4 mixes").arg(page.draft.zones)
                  .arg(page.draft.usedMixes - page.draft.zones).arg(page.draft.usedMixes).arg(systemManager.unitNumberOfMixes)
            color: page.draft.fits ? Style.secondaryText : Style.bad
        }
        Label {
            Layout.rightMargin: Style.smallSpacing
            visible: page.draft.isChanged
            text: page.draft.fits ? qsTr("The marked changes are not applied yet.") : qsTr("The unit has too few mixes for this.")
            color: page.draft.fits ? Style.warning : Style.bad
        }
        Button {
            text: qsTr("Revert")
            enabled: page.draft.isChanged
            onClicked: page.draft.revert()
        }
        Button {
            text: qsTr("Apply")
            highlighted: enabled
            enabled: page.draft.isChanged && page.draft.fits
            onClicked: page.apply()
        }
    }
}
