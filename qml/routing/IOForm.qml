import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The patch bay as a matrix, one kind of sockets at a time.
FocusScope {
    id: page

    readonly property QtObject grid: systemManager.ioGrid

    enum Mode { Inputs, Zones, DirectOuts, Listen, TieLines }
    property int mode: IOForm.Inputs
    /// Places in the grid's lists of inputs and of outputs.
    property int from: 0
    property int to: 0
    /// For the mode, `from` and `to`.
    readonly property var matrix: [
        { rows: qsTr("Inputs"), columns: grid.inputTopTitles[from], set: "setForInput", types: [grid.inputSourceTypes[from]] },
        { rows: qsTr("Zones"), columns: grid.zoneTopTitles[to], set: "setForZone", types: [grid.zoneTargetTypes[to]] },
        { rows: qsTr("Input direct outs"), columns: grid.directOutTopTitles[to], set: "setForDirectOut",
          types: [grid.directOutTargetTypes[to]] },
        { rows: qsTr("Listen"), columns: grid.listenTopTitles[to], set: "setForListenOut", types: [grid.listenTargetTypes[to]] },
        { rows: grid.zoneTopTitles[to], columns: grid.inputTopTitles[from], set: "setForTieLine",
          types: [grid.inputSourceTypes[from], grid.zoneTargetTypes[to]] },
    ][mode]

    /// The name of a mode.
    function show(subject) {
        mode = IOForm[subject]
    }

    onMatrixChanged: grid[matrix.set](...matrix.types)

    component Sockets: Row {
        id: sockets

        property alias label: caption.text
        property alias titles: choice.labels
        property alias place: choice.value

        signal chosen(int value)

        spacing: Style.smallSpacing

        Label {
            id: caption
            anchors.verticalCenter: parent.verticalCenter
            color: Style.secondaryText
        }
        Choice {
            id: choice
            width: 38 * Style.unit
            label: caption.text
            onActivated: sockets.chosen(value)
        }
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.smallSpacing

        RowLayout {
            spacing: Style.panelGap

            Flow {
                Layout.fillWidth: true
                spacing: Style.panelGap

                Choice {
                    asButtons: true
                    label: qsTr("View")
                    labels: [qsTr("Inputs"), qsTr("Zones"), qsTr("Input direct outs"), qsTr("Listen"), qsTr("Tie lines")]
                    value: page.mode
                    onActivated: page.mode = value
                }
                Row {
                    spacing: Style.panelGap

                    Sockets {
                        visible: page.mode === IOForm.Inputs || page.mode === IOForm.TieLines
                        label: qsTr("From")
                        titles: page.grid.inputTopTitles
                        place: page.from
                        onChosen: page.from = value
                    }
                    Sockets {
                        visible: page.mode !== IOForm.Inputs
                        label: qsTr("To")
                        titles: page.grid.zoneTopTitles
                        place: page.to
                        onChosen: page.to = value
                    }
                }
            }
            Button {
                Layout.alignment: Qt.AlignTop
                text: qsTr("Output polarities...")
                onClicked: Shell.pick(systemManager.createOutputPolaritySelection())
            }
        }
        GridControl {
            Layout.fillWidth: true
            Layout.fillHeight: true
            grid: page.grid
            rowTitle: page.matrix.rows
            columnTitle: page.matrix.columns
            columnsHaveNames: false
            displaces: true
            columnsFeedRows: page.mode === IOForm.Inputs || page.mode === IOForm.TieLines
            onHeaderClicked: {
                if (grid.preparePopup(header.audioSourceType, header.audioSourceChannel, header.patchType, header.patchChannel))
                    details.open()
            }
        }
    }
    IOPopup {
        id: details
        grid: page.grid
    }
}
