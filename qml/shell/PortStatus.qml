import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// Whether what hangs on a port is complete and works, while there are expanders or a patched socket is missing.
Button {
    id: status

    /// The tab of Configure that shows the port.
    required property string tab
    /// Its expanders; null where it has none.
    required property QtObject link
    required property string missingSockets
    readonly property bool isIncomplete: missingSockets !== "" && !systemManager.isRunningOffline

    visible: isIncomplete || (link !== null && link.hasConnections)
    flat: true
    font.weight: Font.Normal
    Accessible.name: qsTr("%1 status").arg(text)
    onClicked: Shell.go("configure", tab)

    contentItem: StatusItem {
        text: status.text
        good: !status.isIncomplete && (status.link === null || status.link.connectionsStatusGood)
    }
}
