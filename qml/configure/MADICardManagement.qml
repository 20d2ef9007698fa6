import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The MADI card: its settings above its two links.
Form {
    id: form

    required property QtObject card
    required property bool mayConfigure

    Box {
        width: parent.width
        title: qsTr("MADI Option Card")

        GridLayout {
            width: parent.width
            enabled: form.mayConfigure
            columns: 2
            rowSpacing: 0
            columnSpacing: 3 * Style.panelGap

            Setting {
                id: rate
                label: qsTr("Sample rate")

                Choice {
                    asButtons: true
                    label: rate.label
                    labels: [qsTr("48kHz"), qsTr("96k SMUX"), qsTr("96k HiS")]
                    values: [0, 2, 1]
                    driver: form.card.rxMode
                }
            }
            Setting {
                label: qsTr("Redundancy")

                ToggleSwitch {
                    text: qsTr("ON")
                    Accessible.name: qsTr("Redundancy on")
                    driver: form.card.redundant
                }
            }
            Setting {
                id: sync
                label: qsTr("Sync source")

                Choice {
                    asButtons: true
                    label: sync.label
                    labels: [qsTr("Link 1"), qsTr("Link 2"), qsTr("Word Clock")]
                    driver: form.card.syncSourceLinkNumber
                }
            }
            Setting {
                label: qsTr("Word clock socket")

                ToggleSwitch {
                    text: qsTr("IN")
                    Accessible.name: qsTr("Word clock in")
                    inverted: true
                    driver: form.card.wordClockOut
                }
            }
        }
    }
    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        Repeater {
            model: form.card.madiLinkBackends
            MADILinkStatus { link: modelData; mayConfigure: form.mayConfigure }
        }
    }

    component Setting: Fact {
        Layout.fillWidth: true
        Layout.preferredWidth: 1
    }
}
