import QtQuick 2.15
import QtQuick.Controls 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// Fader, meters and mute of any channel or crosspoint.
Item {
    id: strip

    property QtObject channel
    /// What a screen reader calls it.
    property string title: channel.numberedName
    readonly property bool isWide: width >= 16 * Style.unit
    readonly property real margin: isWide ? 2 * Style.unit : 1

    implicitHeight: 79 * Style.unit

    Fader {
        id: fader
        anchors { left: parent.left; right: meter.left; top: parent.top; bottom: mute.top }
        anchors.bottomMargin: Style.unit
        driver: strip.channel.faderDriver
        markerDriver: strip.channel.groupGainSummary ? strip.channel.totalGainDriver : null
        label: qsTr("Level of %1").arg(strip.title)
    }
    LevelMeter {
        id: meter
        anchors { right: parent.right; top: fader.top; bottom: fader.bottom }
        anchors.rightMargin: strip.isWide ? 3 * Style.unit : 2
        width: strip.isWide ? implicitWidth + Style.unit : rhsDriver ? 7 : 6
        driver: strip.channel.meterDriver || null
        rhsDriver: strip.channel.rhsMeterDriver || null
    }
    ToggleSwitch {
        id: mute
        anchors { left: parent.left; right: parent.right; bottom: level.top }
        anchors.leftMargin: strip.margin
        anchors.rightMargin: strip.margin
        horizontalPadding: 0
        text: "M"
        Accessible.name: qsTr("Mute %1").arg(strip.title)
        // In a low window the head is out of view.
        ToolTip.visible: hovered
        ToolTip.text: Accessible.name
        colour: Style.bad
        driver: strip.channel.muteSwitchDriver
    }
    ValueField {
        id: level
        anchors { left: mute.left; right: mute.right; bottom: parent.bottom }
        driver: fader.driver
        Accessible.name: qsTr("Level of %1 in dB").arg(strip.title)
        format: "dB"
    }
}
