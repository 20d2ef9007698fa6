pragma Singleton
import QtQuick 2.15
import ThemeColours 1.0

/// The names by which pages and controls know colours and sizes. Surfaces are dark and without colour: colour means
/// something wherever it stands.
QtObject {
    // Surfaces, from the back to the front
    readonly property color background: Qt.darker(Theme.graphLine.scaleMinor, 1.5)
    readonly property color panel: Theme.graphLine.scaleMinor
    readonly property color control: Qt.darker(Theme.listItem.inactiveColour, 1.25)
    readonly property color controlHovered: Theme.listItem.inactiveColour
    readonly property color well: Qt.darker(Theme.graphLine.scaleMinor, 3)
    readonly property color border: Theme.graphLine.scaleMajor
    readonly property color strongBorder: Theme.listItem.inactiveBorderColour
    readonly property color cover: Theme.blockingLayerColour

    // Text
    readonly property color text: Theme.mainThemeColour
    readonly property color secondaryText: faded(text, 0.7)
    readonly property color disabledText: faded(text, 0.4)
    /// On anything lit in one of the colours below.
    readonly property color litText: Theme.listItem.unselectedColour

    // Meaning
    readonly property color accent: Theme.listItem.selectedColour
    readonly property color good: Theme.listItem.selectedBorderColour
    readonly property color warning: Theme.tftActiveColour
    readonly property color bad: Qt.lighter(Theme.resetColour, 1.25)
    readonly property color listen: Theme.listenColour
    readonly property color copy: Theme.copyColour
    readonly property color paste: Qt.lighter(Theme.pasteColour, 1.4)
    /// By the unit's number for the colour of an LED.
    readonly property var ledColours: [well, Theme.ledColours.red, Theme.ledColours.green, Theme.ledColours.yellow,
        Theme.ledColours.blue, Theme.ledColours.magenta, Theme.ledColours.cyan, text]
        .map(colour => Qt.tint(colour, "#30ffffff"))

    // Graphs
    readonly property color minorLine: Theme.graphLine.scaleMinor
    readonly property color majorLine: Theme.graphLine.scaleMajor
    readonly property color curve: Theme.peqGraphActive.overviewColour
    readonly property color bypassedCurve: Theme.peqGraphBypassed.overviewColour
    readonly property color reduction: warning
    readonly property real curveWidth: Theme.grGraphActive.mainLineWidth
    readonly property var bandColours: [Theme.ledColours.magenta, Theme.ledColours.cyan, Theme.ledColours.red,
        Theme.ledColours.green, Theme.ledColours.yellow, Theme.tftActiveColour, accent, text]
        .map(colour => Qt.tint(colour, "#60a0a0a0"))

    // Sizes. Everything stands on a grid of 4.
    readonly property real unit: 4 * Theme.scaleFactor
    readonly property real smallSpacing: Theme.minorSpacing * Theme.scaleFactor
    readonly property real panelGap: Theme.panelGap * Theme.scaleFactor
    readonly property real largeSpacing: Theme.majorSpacing * Theme.scaleFactor
    readonly property real radius: unit
    /// What a finger hits. Controls draw themselves one unit smaller on each side.
    readonly property real touchSize: 10 * unit
    /// What a form beside a list of channels fills at most.
    readonly property int formWidth: 260 * unit

    // Type
    readonly property int smallText: 11 * Theme.scaleFactor
    readonly property int bodyText: 13 * Theme.scaleFactor
    readonly property int valueText: 15 * Theme.scaleFactor
    readonly property int titleText: 18 * Theme.scaleFactor
    /// For names in strips that are too narrow for the usual face.
    readonly property string narrowFamily: "Roboto Condensed, Arial Narrow, Arial"
    /// For letters that must stand in columns.
    readonly property string fixedFamily: "Roboto Mono, Menlo, DejaVu Sans Mono, monospace"

    /// What a page fills of the room, with a gap on each side. It ends with its tabs on a laptop, and stays readable on a
    /// wide screen.
    function pageWidthIn(room) {
        return Math.min(room - 2 * panelGap, 350 * unit)
    }
    /// Fills the area under a curve of that colour.
    function areaColour(curveColour) {
        return Qt.tint(curveColour, "#a0000000")
    }
    function faded(colour, opacity) {
        return Qt.rgba(colour.r, colour.g, colour.b, colour.a * opacity)
    }
}
