import QtQuick 2.15
import VarrowComponents 1.0

/// How far its mic mixer has opened an input. Empty while none works on it.
Rectangle {
    id: bar

    required property QtObject backend
    property color barColour: Style.good
    readonly property bool isUpright: height > width
    readonly property real gain: visible && !backend.bypassed ? backend.outputGainZeroToOne : 0

    color: Style.well

    Rectangle {
        anchors.bottom: parent.bottom
        width: bar.isUpright ? bar.width : Math.round(bar.gain * bar.width)
        height: bar.isUpright ? Math.round(bar.gain * bar.height) : bar.height
        color: bar.barColour
    }
}
