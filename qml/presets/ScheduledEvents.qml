import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// What the unit does by its clock. A click or Enter edits an event, Delete clears it.
Item {
    id: page

    readonly property QtObject schedule: systemManager.scheduledEventsManager

    function clear(event) {
        const about = () => qsTr("%2 at%1").arg(event.timeString).arg(event.eventDescription)
        Shell.ask({
            title: qsTr("Clear event %1?").arg(event.eventNumber + 1), text: about(),
            accept: qsTr("Clear"), reject: qsTr("Cancel"), destructive: true, about,
            accepted: () => schedule.updateEvent(event.eventNumber, false, false, ...Array(7).fill(false), -1, -1, 0, false, 0, 0, 0)
        })
    }

    UnitClock { id: clock; watched: page.visible }
    ScheduledEventDialog { id: dialog; schedule: page.schedule }

    ColumnLayout {
        x: Math.round((parent.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(parent.width)
        height: parent.height - 2 * y
        spacing: Style.panelGap

        Banner {
            Layout.fillWidth: true
            visible: systemManager.isRunningOffline
            text: qsTr("An offline unit plays no tracks and sends no mail.")
        }
        Panel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            title: qsTr("Events")
            tools: Label {
                text: qsTr("The unit's clock: %1").arg(clock.unitTime)
                color: Style.secondaryText
            }

            RowList {
                id: list
                anchors.fill: parent
                anchors.leftMargin: -2 * Style.unit
                anchors.rightMargin: anchors.leftMargin
                model: page.schedule.events
                Accessible.name: qsTr("Events")

                delegate: ScheduledEventRow {
                    width: list.width - 3 * Style.unit
                    event: qtObject
                    highlighted: ListView.isCurrentItem && list.activeFocus
                    onClicked: {
                        list.currentIndex = index
                        list.forceActiveFocus(Qt.MouseFocusReason)
                        dialog.edit(qtObject)
                    }
                    onClearWanted: page.clear(qtObject)

                    FocusRing {
                        target: list
                        anchors.margins: 1
                        visible: parent.highlighted
                    }
                }
            }
        }
    }
}
