import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// How long levels take to reach what a recalled preset holds: select some, and give them a time.
FocusScope {
    id: page

    readonly property QtObject backend: systemManager.sceneCrossfadeBackend
    /// Those with `rows` are matrices.
    readonly property var kinds: [
        { id: "inputs", name: qsTr("Input"), create: "createInputGrid", apply: qsTr("Apply to selected Inputs") },
        { id: "zones", name: qsTr("Zone"), create: "createZoneGrid", apply: qsTr("Apply to selected Zones") },
        { id: "groups", name: qsTr("Control Groups"), create: "createGroupGrid",
          apply: qsTr("Apply to selected Control Groups") },
        { id: "inputSends", name: qsTr("Input/Zone XPoint"), create: "createInputZoneGrid",
          apply: qsTr("Apply to selected Input/Zone XPoints"), rows: qsTr("Inputs"), columns: qsTr("Zones") },
        { id: "zoneSends", name: qsTr("Zone/Zone XPoint"), create: "createZoneZoneGrid",
          apply: qsTr("Apply to selected Zone/Zone XPoints"), rows: qsTr("From Zones"), columns: qsTr("To Zones") },
        { id: "returnSends", name: qsTr("AEC SR/Zone XPoint"), create: "createExpanderZoneGrid",
          apply: qsTr("Apply to selected AEC SR/Zone XPoints"), rows: qsTr("AEC SR Returns"), columns: qsTr("Zones") },
    ]
    property var kind: kinds[0]
    /// One of these two is up.
    property QtObject faders: null
    property QtObject matrix: null
    readonly property var selected: faders ? faders.items.toVarArray().filter(item => item.selected) : []

    function open(id) {
        faders = matrix = null
        kind = kinds.find(kind => kind.id === id)
        page[kind.rows ? "matrix" : "faders"] = backend[kind.create]()
    }
    function startAnew() {
        faders = matrix = null
        backend.clearAllGrids()
        open("inputs")
    }

    Component.onCompleted: startAnew()

    Connections {
        target: systemManager
        // The channels themselves have changed by then.
        function onInputChannelBackendsNoRHSChanged() { if (page.backend) page.startAnew() }
        function onZoneChannelBackendsNoRHSChanged() { if (page.backend) page.startAnew() }
        function onCompletedRestoringConfig() { page.startAnew() }
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.smallSpacing

        Tabs {
            Layout.fillWidth: true
            tabs: page.kinds.filter(kind => kind.id !== "returnSends" || systemManager.aecBackend)
            current: page.kind.id
            onChosen: page.open(id)
        }
        RowLayout {
            spacing: Style.smallSpacing

            Label {
                id: timeLabel
                text: qsTr("Crossfade time:")
            }
            ValueField {
                id: time
                format: "s20"
                rawMax: 1000
                driver: QtObject { property int networkValue: 0 }
                Accessible.name: timeLabel.text
            }
            Button {
                text: page.kind.apply
                highlighted: enabled
                enabled: page.matrix ? page.matrix.hasSelection : page.selected.length > 0
                onClicked: {
                    if (page.matrix)
                        page.matrix.setCrossfades(time.raw)
                    page.selected.forEach(item => page.backend.setCrossFadeTimeForItem(time.raw, item.param1))
                }
            }
            Item { Layout.fillWidth: true }
            Button {
                visible: page.matrix !== null
                text: qsTr("Select all")
                onClicked: page.matrix.selectAll()
            }
            Button {
                visible: page.matrix !== null
                text: qsTr("Deselect all")
                onClicked: page.matrix.deselectAll()
            }
        }
        Loader {
            Layout.fillWidth: true
            Layout.fillHeight: true
            sourceComponent: page.matrix ? crosspoints : page.faders ? levels : null
        }
        Label {
            visible: page.faders !== null
            text: qsTr("These settings are stored together with the level that they control in presets")
            color: Style.secondaryText
        }
    }

    Component {
        id: levels
        GridSelection {
            single: false
            Component.onCompleted: grid = page.faders
            Accessible.name: page.kind.name
        }
    }
    Component {
        id: crosspoints
        GridControl {
            grid: page.matrix
            cellWidth: 10 * Style.unit
            rowTitle: page.kind.rows || ""
            columnTitle: page.kind.columns || ""
        }
    }
}
