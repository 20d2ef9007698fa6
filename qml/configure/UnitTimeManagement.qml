import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The unit's clock, beside this computer's.
ConfigureForm {
    id: page

    component Reading: Label {
        width: parent.width
        bottomPadding: Style.smallSpacing
        font.pixelSize: Style.titleText
        elide: Text.ElideRight
    }

    UnitClock { id: clock; watched: page.visible }

    Form {
        anchors.fill: parent

        Banner {
            width: parent.width
            visible: systemManager.isRunningOffline
            text: qsTr("An offline unit goes by this computer's clock.")
        }
        RowLayout {
            width: parent.width
            spacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("Unit")

                Column {
                    width: parent.width

                    Reading { text: clock.unitTime }
                    Row {
                        enabled: page.mayConfigure && !systemManager.isRunningOffline
                        spacing: Style.smallSpacing

                        Button {
                            text: qsTr("-1 h")
                            onClicked: clock.manager.adjustUnitTimeByHours(-1)
                        }
                        Button {
                            text: qsTr("+1 h")
                            onClicked: clock.manager.adjustUnitTimeByHours(1)
                        }
                        Button {
                            text: qsTr("Set...")
                            onClicked: dialog.edit(clock.manager)
                        }
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 1
                title: qsTr("This computer")

                Column {
                    width: parent.width

                    Reading { text: clock.localTime }
                    Button {
                        enabled: page.mayConfigure && !systemManager.isRunningOffline
                        text: qsTr("Set the unit to this computer's time")
                        onClicked: systemManager.syncUnitToLocalTime()
                    }
                }
            }
        }
        Label {
            width: parent.width
            leftPadding: Style.panelGap
            text: Shell.aboutClock
            color: Style.secondaryText
            wrapMode: Text.Wrap
        }
    }

    PageDialog {
        id: dialog

        readonly property var typed: [year.value, month.value, day.value, time.hour, time.minute, time.second]
        /// When the dialog opened. The clock has gone on since: it would be set back by whoever changes nothing.
        property var seen: []

        function edit(now) {
            year.show(now.year)
            month.show(now.month)
            day.show(now.day)
            time.show(now)
            seen = typed
            open()
        }

        width: 70 * Style.unit
        showsChannels: false
        title: qsTr("Set the unit's clock")
        acceptText: qsTr("Set")
        acceptable: year.isValid && month.isValid && day.isValid && time.isValid && typed.join() !== seen.join()
        onAccepted: clock.manager.setUnitDateTime(...typed)

        Row {
            spacing: Style.smallSpacing

            NumberEntry { id: year; label: qsTr("Year"); from: 1970; to: 2099; next: month }
            NumberEntry { id: month; label: qsTr("Month"); from: 1; to: 12; next: day }
            NumberEntry {
                id: day
                label: qsTr("Day")
                from: 1
                to: year.isValid && month.isValid ? new Date(year.value, month.value, 0).getDate() : 31
            }
        }
        TimeEntry { id: time }
    }
}
