import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

ApplicationWindow {
    id: window

    title: systemManager.connectedUnitName === "" ? "Zem" : "Zem \u2013 " + systemManager.connectedUnitName
    width: 1440
    height: 900
    minimumWidth: 1024
    minimumHeight: 700
    visible: true

    onClosing: {
        const doubt = systemManager.disconnectFromUnitConfirm()
        close.accepted = doubt === ""
        if (doubt !== "")
            Shell.ask({ text: doubt, accept: qsTr("Quit"), reject: qsTr("Cancel"), destructive: true,
                        accepted: Qt.quit })
    }

    Loader {
        id: root
        anchors.fill: parent
        focus: true
        asynchronous: true
        source: "Root.qml"
    }
    Column {
        anchors.centerIn: parent
        visible: systemManager.showSplashScreen && root.status === Loader.Loading
        spacing: Style.smallSpacing

        Label {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "Zem"
            font.pixelSize: 2 * Style.titleText
        }
        Label {
            text: systemManager.version
            color: Style.secondaryText
        }
    }
}
