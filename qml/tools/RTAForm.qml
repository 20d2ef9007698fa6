import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The spectrum of the listen point, and the level of the listen bus.
Item {
    id: page

    readonly property QtObject analyser: systemManager.rtaBackend
    readonly property bool isListening: systemManager.monitorPoint.point > 0

    RowLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.panelGap

        Panel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            title: qsTr("RTA 31 Band \u2153 Octave Analyser")

            ColumnLayout {
                anchors.fill: parent
                spacing: Style.smallSpacing

                Spectrum { name: qsTr("Left"); meters: page.analyser.metersL; labels: page.analyser.bandLabels }
                Spectrum { name: qsTr("Right"); meters: page.analyser.metersR; labels: page.analyser.bandLabels }
            }
        }
        Panel {
            Layout.preferredWidth: 40 * Style.unit
            Layout.fillHeight: true
            title: qsTr("Monitor Point:")

            ColumnLayout {
                anchors.fill: parent
                spacing: Style.unit

                Label {
                    Layout.fillWidth: true
                    Layout.preferredHeight: 14 * Style.unit
                    text: page.isListening ? systemManager.monitorPointInfo : qsTr("Off. Press Listen on any block.")
                    color: page.isListening ? Style.listen : Style.secondaryText
                    wrapMode: Text.Wrap
                }
                Button {
                    Layout.fillWidth: true
                    enabled: page.isListening
                    text: qsTr("Off")
                    onClicked: systemManager.monitorClear()
                }
                Fader {
                    Layout.alignment: Qt.AlignHCenter
                    Layout.fillHeight: true
                    label: qsTr("Monitor level")
                    driver: page.analyser.levelDriver
                }
                ToggleSwitch {
                    Layout.fillWidth: true
                    text: qsTr("MUTE")
                    colour: Style.bad
                    driver: page.analyser.muteDriver
                }
                ValueField {
                    Layout.fillWidth: true
                    format: "dB"
                    driver: page.analyser.levelDriver
                    Accessible.name: qsTr("Monitor level in dB")
                }
            }
        }
    }
}
