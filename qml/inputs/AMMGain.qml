import QtQuick 2.15
import VarrowComponents 1.0

/// How far its mic mixer has opened an input. One that none works on is open all the time: grey, at 0 dB.
Rectangle {
    id: bar

    required property QtObject backend
    property color barColour: Style.good
    readonly property bool isUpright: height > width
    /// Of 0 dB, where the bar goes from -60 to +10 dB.
    readonly property real placeOfZero: 60 / 70
    readonly property real gain: !visible ? 0 : backend.bypassed ? placeOfZero : backend.outputGainZeroToOne

    color: Style.well

    Rectangle {
        anchors.bottom: parent.bottom
        width: bar.isUpright ? bar.width : Math.round(bar.gain * bar.width)
        height: bar.isUpright ? Math.round(bar.gain * bar.height) : bar.height
        color: bar.backend.bypassed ? Style.secondaryText : bar.barColour
    }
}
