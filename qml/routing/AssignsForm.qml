import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// All that is sent into zones, and all that follows a control group, as one matrix at a time.
FocusScope {
    id: page

    readonly property QtObject grid: systemManager.assignGrid
    /// In the order of the grid's modes.
    readonly property var modes: [
        { open: "setForInputToGroup", rows: qsTr("Inputs"), columns: qsTr("Control Groups") },
        { open: "setForZoneToGroup", rows: qsTr("Zones"), columns: qsTr("Control Groups") },
        { open: "setForInputToZone", rows: qsTr("Inputs"), columns: qsTr("Zones") },
        { open: "setForZoneToZone", rows: qsTr("From Zones"), columns: qsTr("To Zones") },
        { open: "setForCrosspointGroup", rows: qsTr("Crosspoints in groups"), columns: "" },
        { open: "setForExpanderToZone", rows: qsTr("AEC SR Returns"), columns: qsTr("Zones") },
    ]
    enum Mode { InputToGroup, ZoneToGroup, InputToZone, ZoneToZone, CrosspointGroup, ExpanderToZone }

    /// { crosspointGroup: number }
    function show(subject) {
        grid.setForCrosspointGroup()
        grid.gridItemChosen(0, subject.crosspointGroup, 0)
    }

    // The mix is what one comes here for.
    Component.onCompleted: grid.setForInputToZone()

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.smallSpacing

        Flow {
            Layout.fillWidth: true
            spacing: Style.smallSpacing

            Label {
                height: Style.touchSize
                text: qsTr("Mix")
                color: Style.secondaryText
                verticalAlignment: Text.AlignVCenter
            }
            Choice {
                asButtons: true
                label: qsTr("Mix")
                labels: [qsTr("Input/Zone"), qsTr("Zone/Zone")].concat(systemManager.aecBackend ? [qsTr("AEC SR Returns/Zone")] : [])
                values: [AssignsForm.InputToZone, AssignsForm.ZoneToZone, AssignsForm.ExpanderToZone].slice(0, labels.length)
                value: page.grid.mode
                onActivated: page.grid[page.modes[value].open]()
            }
            Label {
                height: Style.touchSize
                leftPadding: Style.panelGap
                text: qsTr("Control groups of")
                color: Style.secondaryText
                verticalAlignment: Text.AlignVCenter
            }
            Choice {
                asButtons: true
                label: qsTr("Control groups of")
                labels: [qsTr("Inputs"), qsTr("Zones"), qsTr("XPoints:")]
                values: [AssignsForm.InputToGroup, AssignsForm.ZoneToGroup, AssignsForm.CrosspointGroup]
                value: page.grid.mode
                onActivated: page.grid[page.modes[value].open]()
            }
            Button {
                text: page.grid.crosspointGroup < 0 ? qsTr("Combined") : qsTr("Control Group ") + (page.grid.crosspointGroup + 1)
                Accessible.description: qsTr("Control group shown")
                onClicked: Shell.pick(page.grid.createCrosspointGroupSelectionGrid())
            }
            CheckBox {
                id: controls
                visible: page.grid.allowControls
                text: qsTr("Show fader/mute")
            }
        }
        GridControl {
            id: matrix
            Layout.fillWidth: true
            Layout.fillHeight: true
            grid: page.grid
            showControls: controls.checked
            rowTitle: page.modes[page.grid.mode].rows
            columnTitle: page.modes[page.grid.mode].columns
            onPicker: Shell.pick(model)
            onMenuRequested: {
                if (!page.grid.allowControls || !page.grid.valueAt(row, column))
                    return
                menu.row = row
                menu.column = column
                menu.popup(matrix, below(row, column))
            }

            Menu {
                id: menu

                property int row
                property int column

                MenuItem { text: qsTr("Set to 0dB"); onTriggered: page.grid.set0dB(menu.row, menu.column) }
                MenuItem { text: qsTr("Set to -Inf"); onTriggered: page.grid.setMInfdB(menu.row, menu.column) }
                MenuItem { text: qsTr("Toggle Mute"); onTriggered: page.grid.toggleMute(menu.row, menu.column) }
                MenuItem { text: qsTr("Close Menu") }
            }
        }
        Remark {
            Layout.fillWidth: true
            visible: page.grid.mode === AssignsForm.ExpanderToZone
            text: qsTr("A return is heard even while its microphone is muted or its fader is down. Mute it here, too.")
        }
    }
}
