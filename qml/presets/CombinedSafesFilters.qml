import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// Which settings the recall of a preset changes: the categories, and the grid of one of them.
PageDialog {
    id: dialog

    property QtObject presets
    property QtObject preset

    readonly property QtObject scope: presets.combinedSafesFiltersBackend
    property int category: 0
    /// When the dialog opened.
    property int zones: 0

    // A box for all of it, and its name.
    component Category: ItemDelegate {
        id: entry

        property int status

        signal ticked()

        leftPadding: box.width
        focusPolicy: Qt.TabFocus

        FocusRing { target: entry; anchors.margins: 0 }

        AbstractButton {
            id: box

            width: Style.touchSize
            height: parent.height
            Spoken.role: Accessible.CheckBox
            Accessible.name: qsTr("Recall %1").arg(entry.text)
            Accessible.description: entry.status === 2 ? qsTr("partly ticked") : ""
            Spoken.checked: entry.status === 0
            onClicked: entry.ticked()

            TriStateBox {
                anchors.centerIn: parent
                status: entry.status

                FocusRing { target: box }
            }
        }
    }

    width: Overlay.overlay ? Math.min(Overlay.overlay.width - 2 * margins, 400 * Style.unit) : 0
    // The grids follow new pairs and crossovers. New zones the unit puts into the scopes itself.
    showsChannels: zones !== systemManager.numberOfZones
    helpPlace: "presets.htm#scope"
    title: qsTr("Recall Scope for %1: ").arg(preset.sceneNumber + 1) + preset.name
    acceptable: scope !== null
    // Who double-clicks a preset and types its new name would tick or clear all of it with the blank.
    firstControl: grids.count > 0 ? grids.itemAt(0) : null
    onAboutToShow: {
        zones = systemManager.numberOfZones
        presets.setSafesFiltersFromScene(preset.sceneNumber)
    }
    onAccepted: presets.applySafesFiltersToScene(preset.sceneNumber)
    leftOfButtons: [
        Button {
            text: qsTr("Copy To...")
            enabled: dialog.scope !== null
            onClicked: Shell.pick(dialog.presets.createFilterCopyToGridSelection())
        },
        Button {
            text: qsTr("Copy From...")
            onClicked: Shell.pick(dialog.presets.createFilterCopyFromGridSelection())
        },
        Label {
            height: Style.touchSize
            leftPadding: Style.smallSpacing
            text: grid.item ? grid.item.hint : ""
            color: Style.secondaryText
            verticalAlignment: Text.AlignVCenter
        }
    ]

    Connections {
        target: dialog.presets
        function onFetchFailed() { dialog.close() }
    }
    Item {
        width: parent.width
        height: dialog.mostContentHeight

        ProgressBar {
            anchors.centerIn: parent
            visible: dialog.scope === null
            indeterminate: true
            Accessible.name: qsTr("Reading the recall scope")
        }
        Flickable {
            id: categories
            width: 54 * Style.unit
            height: parent.height
            contentHeight: list.height
            visible: dialog.scope !== null
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            ScrollBar.vertical: ScrollBar { }

            Column {
                id: list

                /// All fit into the smallest window that pages are laid out for. In a smaller one they scroll.
                readonly property real rowHeight: Math.max(6 * Style.unit, Math.min(Style.touchSize,
                                                                                    Math.floor(categories.height / (grids.count + 1))))

                Category {
                    width: categories.width
                    height: list.rowHeight
                    text: qsTr("All Items")
                    font.weight: Font.Medium
                    focusPolicy: Qt.NoFocus
                    status: dialog.scope ? dialog.scope.statusAll : 1
                    onTicked: dialog.scope.statusAllClick()
                    background: null
                }
                Repeater {
                    id: grids
                    model: dialog.scope ? dialog.scope.safesFiltersBackends : null

                    Category {
                        width: categories.width
                        height: list.rowHeight
                        text: label
                        status: rootCellStatus
                        highlighted: index === dialog.category
                        onClicked: dialog.category = index
                        onTicked: qtObject.clickAt(0, 0)
                    }
                }
            }
        }
        Rectangle {
            x: categories.width + Style.panelGap
            width: 1
            height: parent.height
            visible: dialog.scope !== null
            color: Style.border
        }
        Loader {
            id: grid

            readonly property QtObject wanted: dialog.scope ? dialog.scope.safesFiltersBackends.get(dialog.category) : null

            anchors.fill: parent
            anchors.leftMargin: categories.width + 2 * Style.panelGap
            anchors.bottomMargin: note.text === "" ? 0 : note.height
            onWantedChanged: setSource(wanted ? "SafesFilter.qml" : "", wanted ? { grid: wanted } : {})
        }
        Label {
            id: note
            anchors { left: grid.left; right: grid.right; bottom: parent.bottom }
            topPadding: Style.unit
            text: grid.wanted ? grid.wanted.note : ""
            color: Style.secondaryText
            wrapMode: Text.Wrap
        }
    }
}
