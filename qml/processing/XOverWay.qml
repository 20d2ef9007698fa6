import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One way of a crossover: the slopes at its ends, and what follows them.
Rectangle {
    id: panel

    property QtObject zone
    property int way
    property string name
    property color colour
    readonly property BlockTools blocks: BlockTools { }

    /// One of the way's blocks is wanted: "geq", "delay" or "limiter".
    signal opened(string block)

    implicitHeight: column.implicitHeight + Style.unit
    color: Style.panel
    radius: Style.radius + 2

    component Listen: MenuItem {
        property Item owner
        property int point

        checkable: true
        checked: owner.blocks.isListening(owner.zone, owner.way, point)
        onTriggered: owner.blocks.toggleListening(owner.zone, owner.way, point)
    }

    IconButton {
        anchors.right: parent.right
        y: -Style.unit
        z: 1
        icon.name: "more"
        text: qsTr("More of %1").arg(panel.name)
        onClicked: menu.open()

        Menu {
            id: menu
            y: parent.height

            Listen { owner: panel; point: MonitorPointEnum.MONITOR_PEQ; text: qsTr("Listen after the filter") }
            Listen { owner: panel; point: MonitorPointEnum.MONITOR_FADER; text: qsTr("Listen after the level") }
            MenuItem { leftPadding: 8 * Style.unit; text: qsTr("Delay..."); onTriggered: panel.opened("delay") }
        }
    }
    ColumnLayout {
        id: column
        x: Style.smallSpacing
        width: parent.width - 2 * x
        spacing: 0

        Label {
            Layout.preferredHeight: 7 * Style.unit
            // The patch and pickers know it by its number.
            text: qsTr("X%1  %2").arg(panel.way + 1).arg(panel.name)
            font.weight: Font.Medium
            font.pixelSize: Style.valueText
            color: panel.colour
            verticalAlignment: Text.AlignVCenter
        }
        RowLayout {
            spacing: Style.unit

            Repeater {
                model: [{ name: qsTr("High-pass"), point: panel.way - 1, side: "HigherSlope" },
                        { name: qsTr("Low-pass"), point: panel.way, side: "LowerSlope" }]

                ColumnLayout {
                    readonly property string slope: "xover" + modelData.point + modelData.side
                    readonly property bool isThere: modelData.point >= 0 && modelData.point < panel.zone.numberOfXOvers - 1

                    Layout.preferredWidth: 1
                    visible: isThere
                    spacing: -2

                    Label {
                        text: modelData.name
                        font.pixelSize: Style.smallText
                        color: Style.secondaryText
                    }
                    Choice {
                        Layout.fillWidth: true
                        font { family: Style.narrowFamily; pixelSize: Style.bodyText }
                        label: qsTr("%1 of %2").arg(modelData.name).arg(panel.name)
                        labels: [qsTr("Butt 12"), qsTr("Butt 18"), qsTr("Butt 24"), qsTr("L-R 12"), qsTr("L-R 24"),
                                 qsTr("1st Order")]
                        value: isThere ? panel.zone[slope] : 0
                        onActivated: panel.zone[slope] = value
                    }
                }
            }
        }
        XOverStrip {
            zone: panel.zone
            way: panel.way
            name: panel.name
            onOpened: panel.opened(block)
        }
    }
}
