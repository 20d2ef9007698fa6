import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// A channel as pages show many of side by side.
Rectangle {
    property string name: "Lectern"
    property string number: "1"
    property color colour: "#006396"
    property int level: 32768
    property bool muted: false
    property real signal: 0.55
    property bool stereo: false
    property QtObject marker: null
    property alias fader: fader
    property alias meter: meter
    readonly property bool isWide: width >= 20 * Style.unit

    width: 26 * Style.unit
    height: 144 * Style.unit
    radius: Style.radius
    color: Style.panel

    Rectangle {
        width: parent.width
        height: 10 * Style.unit
        radius: Style.radius
        color: parent.colour

        Text {
            x: 0
            y: 3
            width: parent.width
            text: number
            font.pixelSize: Style.smallText
            color: Style.text
            horizontalAlignment: Text.AlignHCenter
        }
        Text {
            y: 4 * Style.unit
            width: parent.width
            leftPadding: 2
            rightPadding: 2
            text: name
            font.family: isWide ? Qt.application.font.family : Style.narrowFamily
            font.pixelSize: isWide ? Style.bodyText : Style.smallText
            font.weight: Font.Medium
            color: Style.text
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
        }
    }
    Fader {
        id: fader
        anchors { left: parent.left; right: meter.left; top: parent.top; bottom: mute.top }
        anchors.topMargin: 12 * Style.unit
        anchors.bottomMargin: Style.unit
        driver: Driver { networkValue: level }
        markerDriver: marker
        label: name
    }
    LevelMeter {
        id: meter
        anchors { right: parent.right; top: fader.top; bottom: fader.bottom }
        anchors.rightMargin: isWide ? 3 * Style.unit : 2
        width: isWide ? implicitWidth : Style.unit
        driver: SwitchDriver { value: signal }
        rhsDriver: stereo ? driver : null
    }
    ToggleSwitch {
        id: mute
        anchors { left: parent.left; right: parent.right; bottom: value.top }
        anchors.leftMargin: isWide ? 2 * Style.unit : 2
        anchors.rightMargin: anchors.leftMargin
        horizontalPadding: 0
        text: "M"
        colour: Style.bad
        driver: SwitchDriver { value: muted }
    }
    ValueField {
        id: value
        anchors { left: mute.left; right: mute.right; bottom: parent.bottom }
        driver: fader.driver
        format: "dB"
    }
}
