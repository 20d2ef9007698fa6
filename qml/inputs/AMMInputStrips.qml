import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One mic mixer and its inputs.
ColumnLayout {
    id: mixer

    required property QtObject backend
    required property bool isNOM

    spacing: Style.smallSpacing

    Row {
        spacing: Style.smallSpacing

        Button {
            text: qsTr("Inputs...")
            onClicked: Shell.pick(mixer.backend.createAssignedInputsGridSelection())
        }
        ToggleSwitch {
            text: qsTr("Active")
            inverted: true
            driver: mixer.backend.bypassDriver
            ToolTip.visible: hovered
            ToolTip.text: qsTr("Without it all microphones of this mixer are open.")
        }
        ToggleSwitch {
            text: qsTr("Best Mic")
            driver: mixer.isNOM ? mixer.backend.bestMicDriver : null
        }
    }
    Item {
        Layout.fillWidth: true
        Layout.fillHeight: true

        StripsView {
            id: strips
            anchors.fill: parent
            channels: mixer.backend.inputBackends
            strip: Item {
                AMMInputStrip {
                    anchors { fill: parent; rightMargin: Style.unit }
                    backend: parent.parent.channel
                }
            }
            Accessible.name: qsTr("Inputs of the mic mixer")
        }
        Remark {
            anchors.centerIn: parent
            visible: strips.channels.length === 0
            text: qsTr("No inputs assigned")
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
