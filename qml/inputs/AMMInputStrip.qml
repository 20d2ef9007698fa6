import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One input of a mic mixer.
Rectangle {
    id: strip

    required property QtObject backend
    /// Chairs and solos count only in this mode, priorities only in the other.
    readonly property bool isNOM: systemManager.ammManagerBackend.modeDriver.value

    radius: Style.radius
    color: Style.panel

    ChannelTitle {
        id: title
        width: parent.width
        channel: strip.backend.inputChannelBackend
        onClicked: Shell.go("inputs", "channels", { channel: channel.channelNumber, block: "mixer" })
    }
    ColumnLayout {
        anchors { fill: parent; margins: Style.smallSpacing; topMargin: title.height + Style.unit; bottomMargin: Style.unit }
        spacing: 0

        ToggleSwitch {
            id: active
            Layout.fillWidth: true
            text: qsTr("On")
            driver: strip.backend.onDriver
            ToolTip.visible: hovered
            ToolTip.text: qsTr("Without it the microphone is open all the time. To silence it, mute the input.")
        }
        ToggleSwitch {
            Layout.fillWidth: true
            text: qsTr("Chair")
            enabled: strip.isNOM && active.on
            driver: strip.backend.chairDriver
        }
        ValueField {
            Layout.fillWidth: true
            label: qsTr("Priority")
            enabled: !strip.isNOM
            format: "dB"
            driver: strip.backend.priorityLevelDriver
        }
        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true
            Layout.topMargin: 3 * Style.unit
            Layout.bottomMargin: 3 * Style.unit

            AMMGain {
                id: gain
                x: parent.width / 2
                width: 3 * Style.unit
                height: parent.height
                backend: strip.backend
            }
            Repeater {
                model: [10, 0, -20, -40, -60]

                Label {
                    x: gain.x - width - Style.smallSpacing
                    y: gain.height * (10 - modelData) / 70 - height / 2
                    text: modelData > 0 ? "+" + modelData : modelData
                    font { family: Style.narrowFamily; pixelSize: Style.smallText }
                    color: Style.secondaryText
                }
            }
        }
        ToggleSwitch {
            Layout.fillWidth: true
            text: qsTr("Solo")
            colour: Style.warning
            enabled: strip.isNOM && active.on
            driver: strip.backend.soloDriver
            ToolTip.visible: hovered
            ToolTip.text: qsTr("The other microphones of this mixer fall silent for everybody.")
        }
    }
}
