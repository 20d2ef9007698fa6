import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// A preset in the list: its number and name, and a sign for each thing that is special about it.
ItemDelegate {
    id: row

    property QtObject preset
    property bool wasRecalledLast: false

    text: (preset.sceneNumber + 1) + ": " + preset.name
    horizontalPadding: 3 * Style.unit
    focusPolicy: Qt.NoFocus
    Accessible.description: {
        const signs = Array.from(contentItem.children).filter(part => part.meaning && part.active)
        return [preset.hasData ? preset.description : qsTr("Empty"), wasRecalledLast ? qsTr("last recalled") : ""]
               .concat(signs.map(sign => sign.meaning)).filter(text => text !== "").join(", ")
    }

    background: Rectangle {
        anchors.fill: parent
        anchors.margins: 2
        radius: Style.radius
        color: row.down ? Style.well : row.highlighted || row.hovered ? Style.controlHovered
             : row.preset.hasData ? Style.control : "transparent"
        border.color: row.highlighted ? Style.secondaryText : Style.control
    }
    contentItem: RowLayout {
        spacing: Style.smallSpacing

        Label {
            Layout.preferredWidth: 9 * Style.unit
            Layout.preferredHeight: 6 * Style.unit
            text: row.preset.sceneNumber + 1
            font.weight: Font.Medium
            color: row.wasRecalledLast ? Style.litText : row.preset.hasData ? Style.text : Style.secondaryText
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            background: Rectangle {
                visible: row.preset.hasData
                radius: Style.radius
                color: row.wasRecalledLast ? Style.good : Style.well
            }
        }
        Label {
            visible: text !== ""
            text: row.preset.name
            font.pixelSize: Style.valueText
            color: row.preset.hasData ? Style.text : Style.secondaryText
        }
        Label {
            Layout.fillWidth: true
            Layout.preferredWidth: 0
            text: row.preset.description.replace(/\s+/g, " ")
                  || (row.highlighted && !row.preset.hasData ? qsTr("Empty. Store the present settings here.") : "")
            color: Style.secondaryText
            elide: Text.ElideRight
        }
        Label {
            visible: row.wasRecalledLast
            text: qsTr("last recalled")
            font.pixelSize: Style.smallText
            color: Style.good
        }
        PresetSign { active: !row.preset.hasAllFiltersSet; name: "scope"; meaning: qsTr("Recalls only a part of the settings") }
        PresetSign { active: row.preset.hasExternalControl; name: "send"; meaning: qsTr("Sends a MIDI or IP message") }
        PresetSign {
            active: row.preset.hasTrackPlayback
            name: "playback"
            meaning: row.preset.lacksTrack ? qsTr("Its track is missing") : qsTr("Plays a track")
            colour: row.preset.lacksTrack ? Style.warning : Style.secondaryText
        }
        PresetSign { active: row.preset.hasEmbeddedRecall; name: "chain"; meaning: qsTr("Recalls other presets") }
        PresetSign { active: row.preset.locked; name: "lock"; meaning: qsTr("Is locked") }
    }
}
