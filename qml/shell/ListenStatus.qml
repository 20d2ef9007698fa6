import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What the unit's listen bus carries, and while it does, how loud.
RowLayout {
    id: status

    readonly property bool isOn: systemManager.monitorPoint.point > 0
    readonly property QtObject bus: isOn ? systemManager.rtaBackend : null

    spacing: Style.unit

    Button {
        id: point
        Layout.fillWidth: true
        Layout.maximumWidth: Math.ceil(implicitWidth)
        flat: true
        font.weight: Font.Normal
        text: qsTr("Listen: %1").arg(systemManager.monitorPointInfo)
        onClicked: Shell.go("tools", "analyser", undefined)

        contentItem: Label {
            text: point.text
            color: status.isOn ? Style.listen : Style.secondaryText
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
    }
    ValueField {
        Layout.preferredWidth: 22 * Style.unit
        format: "dB"
        driver: status.bus ? status.bus.levelDriver : null
        Accessible.name: qsTr("Listen level")
    }
    ToggleSwitch {
        text: "M"
        colour: Style.bad
        driver: status.bus ? status.bus.muteDriver : null
        Accessible.name: qsTr("Mute listening")
    }
    Button {
        visible: status.isOn
        text: qsTr("Off")
        Accessible.name: qsTr("Stop listening")
        onClicked: systemManager.monitorClear()
    }
    Item { Layout.fillWidth: true }
}
