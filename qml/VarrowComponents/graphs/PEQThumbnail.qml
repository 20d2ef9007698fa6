import QtQuick 2.15
import QtQuick.Shapes 1.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0
import ZuQml 2.0

/// An equaliser's response at a glance. It is drawn when it changes, and costs nothing while it stands still.
T.AbstractButton {
    id: thumbnail

    property alias driver: response.driver
    readonly property color line: response.fullyBypassed ? Style.bypassedCurve : Style.curve

    implicitHeight: Style.touchSize
    Accessible.name: qsTr("Equaliser")

    PEQResponse {
        id: response
        width: thumbnail.width
        height: thumbnail.height
    }
    contentItem: Shape {
        clip: true

        ShapePath {
            strokeColor: "transparent"
            fillColor: Style.areaColour(thumbnail.line)
            PathPainterPath { path: response.combinedPath }
        }
        ShapePath {
            strokeColor: thumbnail.line
            strokeWidth: 1
            fillColor: "transparent"
            PathPainterPath { path: response.combinedPathLine }
        }
    }
    background: Rectangle {
        color: Style.well
        border.width: thumbnail.hovered ? 1 : 0
        border.color: Style.strongBorder

        FocusRing { target: thumbnail }
    }
}
