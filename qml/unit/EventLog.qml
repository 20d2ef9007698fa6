import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What the program and the unit have reported, newest at the end.
Item {
    id: page

    readonly property var logs: ["eventLogCombined", "eventLogUnit", "eventLogLocal"]
    property int log: 0

    /// A row of the combined log.
    function show(row) {
        log = 0
        list.currentIndex = row
        list.positionViewAtIndex(row, ListView.Center)
    }
    function showNewest() {
        list.positionViewAtEnd()
    }

    Panel {
        anchors.fill: parent
        anchors.margins: Style.panelGap

        ColumnLayout {
            anchors.fill: parent
            anchors.topMargin: -Style.unit
            spacing: Style.smallSpacing

            RowLayout {
                spacing: Style.smallSpacing

                Choice {
                    asButtons: true
                    label: qsTr("Log")
                    labels: [qsTr("Combined"), qsTr("Unit"), qsTr("Program")]
                    value: page.log
                    onActivated: page.log = value
                }
                Item { Layout.fillWidth: true }
                Button {
                    text: qsTr("Export...")
                    onClicked: Shell.chooseFile({
                        save: true, title: qsTr("Export the event logs"), filter: qsTr("Text files (*.txt)"), suffix: "txt",
                        name: (systemManager.connectedToUnit ? systemManager.connectedUnitCaption + " " : "")
                              + qsTr("Event logs %1").arg(Qt.formatDate(new Date(), "yyyy-MM-dd")),
                        accepted: file => {
                            if (systemManager.writeEventLogs(file))
                                Shell.tell(qsTr("The event logs are exported."), "check")
                        }
                    })
                }
                Button {
                    text: qsTr("Clear logs")
                    onClicked: Shell.ask({
                        title: qsTr("Clear logs?"),
                        text: qsTr("They are hidden from everybody."),
                        accept: qsTr("Clear"), reject: qsTr("Cancel"), destructive: true,
                        accepted: systemManager.suppressOldEvents
                    })
                }
            }
            RowList {
                id: list
                Layout.fillWidth: true
                Layout.fillHeight: true
                // The marks of rows reach beyond their texts.
                Layout.leftMargin: -2 * Style.unit
                Layout.rightMargin: -2 * Style.unit
                model: page.visible ? systemManager[page.logs[page.log]] : null
                onModelChanged: {
                    currentIndex = -1
                    page.showNewest()
                }
                currentIndex: -1
                // The newest is the first to read.
                onActiveFocusChanged: if (activeFocus && currentIndex < 0) currentIndex = count - 1
                Accessible.name: qsTr("Events")

                // New events stay in view, unless somebody reads older ones. Many that come together move it once.
                Connections {
                    target: list.model
                    function onRowsAboutToBeInserted() {
                        if (list.atYEnd)
                            Qt.callLater(page.showNewest)
                    }
                }

                delegate: ItemDelegate {
                    id: row

                    width: list.width
                    height: Math.max(7 * Style.unit, message.implicitHeight + 3 * Style.unit)
                    horizontalPadding: 2 * Style.unit
                    focusPolicy: Qt.NoFocus
                    highlighted: ListView.isCurrentItem
                    Accessible.name: qtObject.message
                    Accessible.description: (qtObject.error ? qsTr("error") + ", " : "") + time.text
                    onClicked: {
                        list.currentIndex = index
                        list.forceActiveFocus(Qt.MouseFocusReason)
                    }

                    FocusRing {
                        target: list
                        anchors.margins: 1
                        visible: list.activeFocus && row.highlighted
                    }

                    // A layout would measure texts of several lines again and again.
                    contentItem: Row {
                        spacing: Style.panelGap

                        Label {
                            id: time
                            anchors.verticalCenter: parent.verticalCenter
                            width: 42 * Style.unit
                            text: qtObject.dateText("dd MMM yyyy  HH:mm:ss.zzz")
                            color: Style.secondaryText
                        }
                        Label {
                            anchors.verticalCenter: parent.verticalCenter
                            width: 14 * Style.unit
                            visible: page.log === 0
                            text: qtObject.isUnitEvent ? qsTr("unit") : qsTr("program")
                            color: Style.secondaryText
                        }
                        Icon {
                            anchors.verticalCenter: parent.verticalCenter
                            opacity: qtObject.error || qtObject.notification ? 1 : 0
                            name: qtObject.error ? "warning" : "info"
                            color: qtObject.old ? Style.secondaryText : qtObject.error ? Style.bad : Style.warning
                        }
                        Label {
                            id: message
                            anchors.verticalCenter: parent.verticalCenter
                            width: parent.width - x
                            text: qtObject.message
                            color: qtObject.old ? Style.secondaryText : Style.text
                            wrapMode: Text.Wrap
                        }
                    }
                }
                Label {
                    anchors.centerIn: parent
                    visible: list.count === 0
                    text: page.log === 1 && !systemManager.connectedToUnit ? qsTr("Connect to a unit to see its events")
                                                                          : qsTr("Nothing has happened since the log was cleared.")
                    color: Style.secondaryText
                }
            }
        }
    }
}
