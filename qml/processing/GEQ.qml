import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The faders of a graphic equaliser, each under its band in the graph.
Item {
    id: bank

    required property QtObject backend
    /// A GEQGraph.
    required property Item graph
    /// The band whose fader was touched last.
    property int current: 15
    readonly property var drivers: backend.faderDrivers

    component Figure: PlainText {
        anchors.horizontalCenter: parent.horizontalCenter
        font { family: Style.narrowFamily; pixelSize: Style.smallText }
    }

    Repeater {
        model: bank.graph.bandLabels

        Item {
            x: Math.round((bank.graph.places[index] || 0) - width / 2)
            width: Math.floor((bank.graph.places[1] - bank.graph.places[0]) || 0)
            height: bank.height

            Figure {
                // Narrow faders have room for every second label, counted from the current one.
                visible: parent.width >= 7 * Style.unit || index % 2 === bank.current % 2
                         || index + bank.graph.geqRTABandOffset === bank.graph.rtaPeak
                text: modelData
                color: index + bank.graph.geqRTABandOffset === bank.graph.rtaPeak ? Style.bad
                     : index === bank.current ? Style.accent : Style.secondaryText
            }
            Fader {
                id: fader
                anchors { fill: parent; topMargin: 4 * Style.unit; bottomMargin: 4 * Style.unit }
                label: modelData
                ticks: [12, 6, 0, -6, -12]
                showScale: false
                driver: bank.drivers[index]
                onActiveFocusChanged: {
                    if (activeFocus)
                        bank.current = index
                }
            }
            Figure {
                anchors.bottom: parent.bottom
                visible: Number(text) !== 0
                // Narrow faders have room for three signs and a point.
                text: parent.width < 8 * Style.unit && fader.texts[0].length > 4
                      ? fader.texts[0][0] + Math.round(fader.texts[0].slice(1)) : fader.texts[0]
                color: Style.text
            }
        }
    }
}
