import QtQuick 2.15
import QtQuick.Controls 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// What every block of a channel can do as a whole.
Row {
    id: tools

    required property Block block

    visible: Boolean(block.bypass || block.reset)
    spacing: Style.smallSpacing

    ToggleSwitch {
        text: qsTr("In")
        inverted: true
        driver: tools.block.bypass || null
    }
    Button {
        visible: Boolean(tools.block.reset)
        text: qsTr("Reset...")
        onClicked: Shell.ask({ text: qsTr("Set %1 of this channel to its defaults?").arg(tools.block.name),
                               accept: qsTr("Reset"), reject: qsTr("Cancel"), destructive: true,
                               accepted: tools.block.reset })
    }
}
