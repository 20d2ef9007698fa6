import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// A network audio card: Dante or Waves.
Form {
    id: form

    required property QtObject port
    required property bool mayConfigure

    Box {
        width: parent.width
        title: qsTr("%1 Option Card").arg(form.port.optionCardText)

        Fact {
            width: parent.width
            visible: value !== ""
            label: qsTr("Firmware")
            value: form.port.optionCardVersion
        }
        Fact {
            id: bridging
            width: parent.width
            label: qsTr("Network bridging")

            Choice {
                width: 32 * Style.unit
                enabled: form.mayConfigure
                asButtons: true
                label: bridging.label
                labels: [qsTr("Off"), qsTr("On")]
                value: form.port.bridgingActive ? 1 : 0
                onActivated: form.port.bridgingActive = value === 1
            }
        }
        Remark {
            text: qsTr("Leave it off when a cable joins the card's network with the unit's.")
        }
    }
}
