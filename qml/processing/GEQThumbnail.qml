import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"

/// The half of a graphic equaliser's block that is in use, at a glance.
AbstractButton {
    id: thumbnail

    property QtObject backend
    readonly property color line: backend.bypassDriver.value ? Style.bypassedCurve : Style.curve

    GEQGraphBackend {
        id: graphic
        width: thumbnail.width
        height: thumbnail.height
        driver: thumbnail.backend.geqGraphDriver
    }
    PEQResponse {
        id: parametric
        width: thumbnail.width
        height: thumbnail.height
        driver: thumbnail.backend.peqBackend
    }
    contentItem: GraphArea {
        border.width: 1
        border.color: thumbnail.hovered ? Style.strongBorder : Style.border
        curves: [{ path: thumbnail.backend.unitTypeIsGEQ ? graphic.path : parametric.combinedPathLine,
                   colour: thumbnail.line, width: 1 }]

        PlainText {
            anchors { left: parent.left; bottom: parent.bottom; leftMargin: Style.unit; bottomMargin: 1 }
            text: thumbnail.backend.unitTypeIsGEQ ? qsTr("GEQ...") : qsTr("PEQ...")
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
    }
    background: FocusRing { target: thumbnail }
}
