import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import VarrowComponents 1.0
import ZuDrivers 1.0
import "qrc:/qml/ZuQml/Units.js" as Units

/// In an input's strip: the first zones that it is sent into, and how loud.
T.AbstractButton {
    id: zones

    required property QtObject channel
    readonly property var crosspoints: channel.activeCrosspoints
    property int lines: 3

    implicitHeight: (4 * lines + 2) * Style.unit
    Accessible.name: qsTr("Zones of %1").arg(channel.numberedName)

    contentItem: Item {
        PlainText {
            anchors.centerIn: parent
            visible: zones.crosspoints.length === 0
            text: qsTr("In no zone")
            font { family: Style.narrowFamily; pixelSize: Style.smallText }
            color: Style.secondaryText
        }
        Repeater {
            model: Array.from(zones.crosspoints).slice(0, zones.lines)

            Item {
                id: line

                readonly property int others: index === zones.lines - 1 ? zones.crosspoints.length - zones.lines : 0
                readonly property bool isMuted: modelData.muteSwitchDriver.value

                x: Style.unit
                y: Style.unit + index * height
                width: parent.width - 2 * x
                height: 4 * Style.unit

                ZuCCFormat { id: interpreter }
                Rectangle {
                    y: 2
                    width: 3
                    height: parent.height - 2 * y
                    color: modelData.zoneColour
                }
                PlainText {
                    anchors { left: parent.left; leftMargin: 6; right: level.left; verticalCenter: parent.verticalCenter }
                    text: (line.isMuted ? "M  " : "") + modelData.zoneName
                    font: level.font
                    color: line.isMuted ? Style.bad : Style.text
                    elide: Text.ElideRight
                }
                PlainText {
                    id: level
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    text: line.others > 0 ? qsTr("& %1").arg(line.others)
                        : Units.texts(interpreter, "dB", modelData.totalGainDriver.networkValue, 0)[0]
                    font { family: Style.narrowFamily; pixelSize: Style.smallText }
                    color: Style.secondaryText
                }
            }
        }
    }
    background: Rectangle {
        radius: Style.radius
        color: Style.well
        border.color: zones.hovered ? Style.strongBorder : Style.border

        FocusRing { target: zones }
    }
}
