import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One side of the analyser: a meter for each band, beside a scale in dB.
Item {
    id: spectrum

    property string name
    property var meters
    property var labels
    readonly property real step: bars.width / labels.length

    Layout.fillWidth: true
    Layout.fillHeight: true
    Accessible.role: Accessible.Chart
    Accessible.name: name

    Label {
        x: bars.x
        text: spectrum.name
        color: Style.secondaryText
    }
    Item {
        id: bars
        anchors { fill: parent; leftMargin: 7 * Style.unit; topMargin: 6 * Style.unit; bottomMargin: 5 * Style.unit }

        Repeater {
            model: [0, -12, -24, -36, -48]

            Label {
                x: -width - Style.unit
                y: Math.round(bars.height * modelData / -48 - height / 2)
                text: modelData
                font.pixelSize: Style.smallText
                color: Style.secondaryText
            }
        }
        Repeater {
            model: spectrum.labels

            LevelMeter {
                x: Math.round(index * spectrum.step)
                width: Math.floor(spectrum.step) - 2
                height: bars.height
                driver: spectrum.meters[index]

                Label {
                    anchors { top: parent.bottom; topMargin: Style.unit; horizontalCenter: parent.horizontalCenter }
                    text: modelData
                    font.family: Style.narrowFamily
                    font.pixelSize: Style.smallText - (spectrum.step < 7 * Style.unit ? 1 : 0)
                    color: Style.secondaryText
                }
            }
        }
    }
}
