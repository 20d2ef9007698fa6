import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// How fast meters rise and fall, with one of them to watch.
Box {
    id: box

    readonly property QtObject ballistics: systemManager.meteringBallisticsBackend
    readonly property QtObject example: ballistics.exampleChannelBackend

    title: qsTr("Configure Metering Ballistics")
    tools: Button {
        text: qsTr("Reset to defaults")
        Accessible.name: qsTr("Reset ballistics to defaults")
        onClicked: Shell.ask({ title: qsTr("Reset attack, release and peak hold?"), accept: qsTr("Reset"),
                               reject: qsTr("Cancel"), destructive: true, accepted: box.ballistics.reset })
    }

    RowLayout {
        width: parent.width
        spacing: Style.panelGap

        ValueField { label: qsTr("Attack"); format: "t"; driver: box.ballistics.attackTimeDriver }
        ValueField { label: qsTr("Release"); format: "t"; driver: box.ballistics.decayTimeDriver }
        ValueField { label: qsTr("Peak Hold"); format: "hold"; driver: box.ballistics.peakHoldDriver }
        Button {
            Layout.alignment: Qt.AlignBottom
            text: qsTr("Clear Peak Hold")
            onClicked: box.ballistics.peakHoldReset()
        }
        Label {
            Layout.alignment: Qt.AlignBottom
            Layout.preferredHeight: Style.touchSize
            Layout.leftMargin: Style.panelGap
            text: qsTr("Displayed\nmeter source:")
            font.pixelSize: Style.smallText
            color: Style.secondaryText
            horizontalAlignment: Text.AlignRight
            verticalAlignment: Text.AlignVCenter
        }
        Button {
            Layout.alignment: Qt.AlignBottom
            Layout.preferredWidth: 32 * Style.unit
            text: box.example.numberedName
            Accessible.name: qsTr("Displayed meter source")
            Accessible.description: text
            onClicked: Shell.pick(box.ballistics.createMeterSourceSelection())
        }
        LevelMeter {
            Layout.alignment: Qt.AlignBottom
            Layout.fillWidth: true
            Layout.preferredWidth: 0
            Layout.preferredHeight: 4 * Style.unit
            Layout.bottomMargin: 3 * Style.unit
            orientation: Qt.Horizontal
            driver: box.example.meterDriver
        }
    }
}
