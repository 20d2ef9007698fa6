import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// One level as a bar, or the two of a stereo pair. A meter moves fifty times a second and there are many: all that moves
/// is the cover over colours that stand still.
MeterWatch {
    id: meter

    property int orientation: Qt.Vertical
    /// Shows a gain reduction, which grows from the top.
    property bool reduction: false

    /// So many dB below full scale lies what settings and graphs call 0 dB.
    readonly property int headroom: 18
    // In 1/256 dB
    readonly property int bottomLevel: driver && driver.bottomOfMeter !== undefined ? driver.bottomOfMeter
                                     : driver && driver.min < 0 ? driver.min : -48 * 256
    readonly property int topLevel: driver && driver.topOfMeter !== undefined ? driver.topOfMeter : 0

    function partBelow(level) {
        return topLevel > bottomLevel ? Math.max(0, Math.min(1, (256 * level - bottomLevel) / (topLevel - bottomLevel))) : 0
    }

    visible: driver !== null
    opacity: enabled ? 1 : 0.4
    implicitWidth: orientation === Qt.Vertical ? bars.count * (Style.unit + 1) + 1 : 50 * Style.unit
    implicitHeight: orientation === Qt.Vertical ? 50 * Style.unit : bars.count * (Style.unit + 1) + 1

    Rectangle {
        // Drawn upright, and laid down as a whole.
        id: body
        anchors.centerIn: parent
        anchors.alignWhenCentered: false
        width: meter.orientation === Qt.Vertical ? meter.width : meter.height
        height: meter.orientation === Qt.Vertical ? meter.height : meter.width
        rotation: meter.orientation === Qt.Vertical ? 0 : 90
        color: Style.well

        Repeater {
            id: bars
            model: meter.rhsDriver ? [meter.driver, meter.rhsDriver] : [meter.driver]

            Item {
                id: bar

                readonly property QtObject driver: modelData
                readonly property int yellow: Math.round(height * (1 - meter.partBelow(-meter.headroom)))
                readonly property int red: Math.round(height * (1 - meter.partBelow(-3)))

                x: 1 + index * (width + 1)
                y: 1
                width: Math.floor((body.width - 1) / bars.count) - 1
                height: body.height - 2

                Rectangle {
                    width: parent.width
                    height: meter.reduction ? parent.height : bar.red - 1
                    color: meter.reduction ? Style.warning : Style.bad
                }
                Rectangle {
                    visible: !meter.reduction
                    y: bar.red
                    width: parent.width
                    height: bar.yellow - bar.red - 1
                    color: Style.warning
                }
                Rectangle {
                    visible: !meter.reduction
                    y: bar.yellow
                    width: parent.width
                    height: parent.height - bar.yellow
                    color: Style.good
                }
                Rectangle {
                    // A hidden meter does not even listen.
                    readonly property int edge: visible && bar.driver ? Math.round(parent.height * (1 - bar.driver.value)) : 0
                    y: meter.reduction ? edge : 0
                    width: parent.width
                    height: meter.reduction ? parent.height - edge : edge
                    color: Style.well
                    opacity: 0.84
                }
            }
        }
    }
}
