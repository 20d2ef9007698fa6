import QtQuick 2.15
import VarrowComponents 1.0

/// A value as text, over a line that shows where it lies in its range. It moves up and down with the hand.
ValueControl {
    id: control

    readonly property real labelHeight: label === "" ? 0 : 4 * Style.unit
    /// In a narrow strip the number stands alone, in small figures.
    readonly property bool isNarrow: width < 16 * Style.unit

    entryPlace: box
    implicitWidth: 24 * Style.unit
    implicitHeight: Style.touchSize + labelHeight

    PlainText {
        width: parent.width
        height: control.labelHeight + Style.unit
        visible: control.label !== ""
        text: control.label
        font.pixelSize: Style.smallText
        color: Style.secondaryText
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    Rectangle {
        id: box
        y: control.labelHeight + Style.unit
        width: parent.width
        height: parent.height - y - Style.unit
        radius: Style.radius
        color: Style.well
        border.color: control.hovered ? Style.strongBorder : Style.border

        Rectangle {
            readonly property real room: parent.width - 2 * (1 + Style.unit)
            readonly property real start: control.positionOf(control.centre)

            x: 1 + Style.unit + Math.round(Math.min(start, control.position) * room)
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 2
            width: Math.max(start > 0 ? 2 : 0, Math.round(Math.abs(control.position - start) * room))
            height: 2
            radius: 1
            color: Style.accent
        }
        PlainText {
            x: control.isNarrow ? Math.round((parent.width - width) / 2)
                                : unit.x - width - (unit.text === "" ? 0 : Style.unit)
            anchors.verticalCenter: parent.verticalCenter
            text: control.texts[0]
            font.family: control.isNarrow ? Style.narrowFamily : Qt.application.font.family
            font.pixelSize: control.isNarrow ? Style.smallText : Style.valueText
            color: Style.text
        }
        PlainText {
            id: unit
            visible: !control.isNarrow
            anchors.right: parent.right
            anchors.rightMargin: 2 * Style.unit
            anchors.verticalCenter: parent.verticalCenter
            anchors.verticalCenterOffset: 1
            text: control.texts[1]
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
        FocusRing { target: control }
    }
}
