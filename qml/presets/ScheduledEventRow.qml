import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// One event of the schedule; dim while it is inactive, and only a number while there is nothing to tell.
ItemDelegate {
    id: row

    property QtObject event
    readonly property bool isEmpty: event.eventDescription === ""
    readonly property bool isUnused: isEmpty && !event.isActive
    readonly property bool invites: isEmpty && (hovered || highlighted || event.eventNumber === 0)
    readonly property color colour: event.isActive ? Style.text : Style.secondaryText
    readonly property string description: event.lacksTarget && event.sceneNumber >= 0
                                          ? qsTr("%1 (empty)").arg(event.eventDescription)
                                        : event.trackNumber > 0 && systemManager.audioPlaybackBackend.splitMono
                                          ? qsTr("%2 on Mono %1").arg(event.trackChannel + 1).arg(event.eventDescription)
                                          : event.eventDescription

    signal clearWanted()

    height: Style.touchSize
    leftPadding: 2 * Style.unit
    // On a wide screen an event's time would stand too far from what it is for.
    rightPadding: Math.max(0, width - 220 * Style.unit)
    focusPolicy: Qt.NoFocus
    Accessible.name: qsTr("Event %1").arg(event.eventNumber + 1)
    Accessible.description: isUnused ? qsTr("Not set up")
                          : [event.isActiveString, description, event.timeString, event.daysString]
                            .filter(text => text !== "").join(", ")
    Keys.onReturnPressed: clicked()
    Keys.onEnterPressed: clicked()
    Keys.onDeletePressed: {
        if (!isEmpty)
            clearWanted()
    }

    contentItem: RowLayout {
        spacing: Style.panelGap

        Label {
            Layout.preferredWidth: 7 * Style.unit
            text: row.event.eventNumber + 1
            color: Style.secondaryText
            horizontalAlignment: Text.AlignRight
        }
        Label {
            Layout.preferredWidth: 18 * Style.unit
            text: row.isUnused ? "" : row.event.isActiveString
            color: row.event.isActive ? Style.accent : row.colour
        }
        Label {
            Layout.fillWidth: true
            text: row.invites ? qsTr("Set up an event...") : row.description
            font.pixelSize: Style.valueText
            color: row.event.lacksTarget && row.event.isActive ? Style.warning : row.colour
            elide: Text.ElideMiddle
        }
        Label {
            Layout.preferredWidth: 22 * Style.unit
            text: row.isUnused ? "" : row.event.timeString
            font.pixelSize: Style.valueText
            color: row.colour
        }
        Label {
            Layout.preferredWidth: 36 * Style.unit
            text: row.isUnused ? "" : row.event.daysString
            // Each day has its place, but words are no columns.
            font.family: text.includes("--") ? Style.fixedFamily : Qt.application.font.family
            color: row.colour
        }
        Item {
            Layout.preferredWidth: Style.touchSize
            Layout.fillHeight: true

            IconButton {
                visible: !row.isEmpty
                focusPolicy: Qt.NoFocus
                icon.name: "close"
                text: qsTr("Clear event %1").arg(row.event.eventNumber + 1)
                onClicked: row.clearWanted()
            }
        }
    }
}
