import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// The controls of a controller, row by row as they lie on it, each with what it does. A click chooses one to configure,
/// another one on it goes on to its settings.
Rectangle {
    id: area

    required property QtObject manager
    readonly property bool isContinuousSelected: manager.continuousControlSettingBeingConfigured !== null
    readonly property string selectedName: {
        const row = rows.find(row => isSelected(row, manager.selectedIndex))
        return row ? nameOf(row, manager.selectedIndex) : ""
    }

    /// Each has the `name` of its controls, the `position` by which the manager knows it, and if they differ from the
    /// usual a `count`, a `shape`, a `sign`, and `isOutput`.
    readonly property var rows: {
        const upper = { name: qsTr("Upper key"), position: 0 }, lower = { name: qsTr("Lower key"), position: 1 }
        const rotaries = [{ name: qsTr("Level rotary"), position: 1, shape: "rotary" },
                          { name: qsTr("Select rotary"), position: 0, shape: "rotary" }]
        const utility = [{ name: qsTr("Layer key"), position: 2, count: 6 }, { name: qsTr("View key"), position: 3, count: 1 }]
        switch (manager.controllerType) {
        case SystemManagerControllers.REMO_6_TYPE:
            return [upper, lower, ...rotaries, ...utility]
        case SystemManagerControllers.REMO_8_TYPE:
            return [upper, lower, { name: qsTr("Fader"), position: 2, shape: "fader" }, ...utility]
        case SystemManagerControllers.REMO_1_TYPE:
            return rotaries
        case SystemManagerControllers.LEVEL_SENSING_TYPE:
            return [{ name: qsTr("Sensor"), position: 0 }]
        case SystemManagerControllers.FRONT_PANEL_TYPE:
            return [{ name: qsTr("Key"), position: 0 }]
        default:
            return [{ name: qsTr("Input"), position: 0, sign: "contact" },
                    { name: qsTr("Output"), position: 1, sign: "lamp", isOutput: true }]
        }
    }
    /// A single long row is folded. The view key stands beside the six layer keys.
    readonly property int columns: rows.length === 1 && manager.numberOfVisibleStrips > 5 ? manager.numberOfVisibleStrips / 2
                                   : Math.max(manager.numberOfVisibleStrips, rows.length > 2 ? 7 : 0)

    signal settingsWanted()

    function countOf(row) {
        return row.count || manager.numberOfVisibleStrips
    }
    function nameOf(row, index) {
        return countOf(row) > 1 ? row.name + " " + (index + 1) : row.name
    }
    function isSelected(row, index) {
        return index === manager.selectedIndex && row.position === manager.selectedPosition
               && Boolean(row.shape) === isContinuousSelected
    }

    implicitHeight: column.height + 2 * Style.smallSpacing
    radius: Style.radius + 2
    color: Style.well
    enabled: manager.settingsKnown

    MouseArea {
        anchors.fill: parent
        onClicked: area.manager.disableControlBeingConfigured()
    }
    Flow {
        id: column

        readonly property real cellWidth: Math.min((area.columns > 1 ? Infinity : 50) * Style.unit,
            Math.floor((area.width - 2 * Style.smallSpacing + spacing) / area.columns - spacing))

        anchors.centerIn: parent
        width: area.columns * (cellWidth + spacing) - spacing
        spacing: Style.unit

        Repeater {
            model: area.rows

            Grid {
                id: grid

                readonly property var row: modelData

                columns: Math.min(area.columns, area.countOf(row))
                spacing: column.spacing

                Repeater {
                    model: area.countOf(grid.row)

                    IPCControlWrapper {
                        readonly property QtObject texts: grid.row.shape ? area.manager.getCCItemDisplay(index, grid.row.position)
                                                                           : area.manager.getSwitchItemDisplay(index, grid.row.position)

                        width: column.cellWidth
                        height: (area.rows.length > 2 ? grid.row.shape ? 10 : 14 : area.columns === 2 ? 21 : 17) * Style.unit
                        text: area.nameOf(grid.row, index)
                        doing: grid.row.isOutput ? texts.altText : texts.text
                        shape: grid.row.shape || "key"
                        sign: grid.row.sign || ""
                        isSelected: area.isSelected(grid.row, index)
                        onClicked: {
                            if (isSelected)
                                area.settingsWanted()
                            else if (grid.row.shape)
                                area.manager.setContinuousControlBeingConfigured(index, grid.row.position)
                            else
                                area.manager.setSoftControlBeingConfigured(index, grid.row.position)
                        }
                    }
                }
            }
        }
    }
}
