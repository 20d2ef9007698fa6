import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// What one expander is, and how it is.
RowLayout {
    id: facts

    /// Null for a moment, when the last one goes.
    required property var device
    readonly property var shown: device || { productType: "", ioCardDescriptions: [] }

    spacing: Style.panelGap

    component Line: Label {
        width: parent.width
        height: 7 * Style.unit
        visible: text !== ""
        verticalAlignment: Text.AlignVCenter
        elide: Text.ElideRight
    }
    component Supply: StatusItem {
        property int number

        height: 7 * Style.unit
        text: good ? qsTr("PSU%1 Status: Good").arg(number) : qsTr("PSU%1 Status: Fail/Not Present").arg(number)
    }

    Box {
        title: facts.shown.productType

        Line { text: facts.shown.deviceType || ""; color: Style.secondaryText }
        Repeater {
            model: facts.shown.ioCardDescriptions
            Line { text: qsTr("Card %1: %2").arg(index + 1).arg(modelData) }
        }
        Line { text: facts.shown.thruMode || "" }
    }
    Box {
        title: qsTr("Status")

        StatusItem { height: 7 * Style.unit; text: qsTr("Connected"); good: true }
        StatusItem {
            height: 7 * Style.unit
            visible: Boolean(facts.shown.showAudioSyncLocked)
            text: qsTr("Audio Sync")
            good: Boolean(facts.shown.audioSyncLocked)
        }
        Supply { number: 1; visible: Boolean(facts.shown.showPSUStatus); good: Boolean(facts.shown.psu1Good) }
        Supply { number: 2; visible: Boolean(facts.shown.psu2Present); good: Boolean(facts.shown.psu2Good) }
        Line { text: facts.shown.updateState || ""; color: Style.warning }
    }
}
