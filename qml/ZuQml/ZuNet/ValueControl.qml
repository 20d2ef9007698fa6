import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import QtQuick.Window 2.15
import Varrow 1.0
import VarrowComponents 1.0
import ZuDrivers 1.0
import ZuQml 2.0
import "../Units.js" as Units

/// What every control of a continuous value has in common: the driver, the hand and the keyboard. A control that stands
/// on it draws `position` and `texts`.
///
/// Only the hand writes to the driver. Until shortly after it lets go the control shows what the hand did, so that the
/// unit's answer does not make it jump.
T.Control {
    id: control

    property QtObject driver: null
    property string label: ""
    /// A name of Units.js, and what that format needs to know besides the value.
    property string format: "n"
    property real exponent: 0
    /// Of an arrow key, in the format's unit; by default its own.
    property real step: 0

    // Drivers without a range leave it to the page.
    property int rawMin: driver && driver.min !== undefined ? driver.min : 0
    property int rawMax: driver && driver.max !== undefined ? driver.max : 65535
    readonly property bool zeroIsOff: driver !== null && driver.zeroAtMin === true
    readonly property bool zeroIsInfinite: driver !== null && driver.zeroInfAtMax === true

    /// Raw: where its bar or arc begins. A gain that goes as far down as up has it at 0 dB.
    property int centre: format.startsWith("dB") && Math.abs(rawMin + rawMax - 65536) <= 256 ? 32768 : rawMin

    readonly property int raw: hand.holds ? hand.raw : driver ? driver.networkValue : rawMin
    readonly property real position: positionOf(raw)
    readonly property var texts: Units.texts(interpreter, format, raw, exponent)

    /// Pixels from one end of the value to the other, and the way they go.
    property real travel: 200
    property bool horizontal: false
    /// One of many that lie close together: a finger moves it only once a tap has chosen it.
    property bool crowded: false
    /// Where the typed entry opens; it takes at least the room that it needs.
    property Item entryPlace: control
    /// The entry is open, and has the keyboard.
    property bool isTyped: false

    // What assistive programs read
    readonly property real value: Units.numberOf(format, raw === 0 && zeroIsInfinite ? rawMax : Math.max(raw, rawMin), exponent)
    readonly property real minimumValue: Units.numberOf(format, rawMin, exponent)
    readonly property real maximumValue: Units.numberOf(format, rawMax, exponent)
    Spoken.role: Accessible.Slider
    Accessible.name: label
    Accessible.description: texts[0] + " " + texts[1]
    Accessible.onIncreaseAction: stepBy(1, false)
    Accessible.onDecreaseAction: stepBy(-1, false)

    /// The hand has set the value.
    signal moved()

    function textOf(raw) {
        return Units.texts(interpreter, format, raw, exponent).join(" ").trim()
    }
    function positionOf(raw) {
        if (raw === 0 && zeroIsInfinite)
            return 1
        return rawMax > rawMin ? Math.max(0, Math.min(1, (raw - rawMin) / (rawMax - rawMin))) : 0
    }
    /// Beyond its ends a value is off, or without end, where there is that.
    function setRaw(raw) {
        const limited = raw <= rawMin ? zeroIsOff ? 0 : rawMin : raw > rawMax ? zeroIsInfinite ? 0 : rawMax : raw
        hand.raw = limited
        settling.restart()
        if (driver)
            driver.networkValue = limited
        moved()
    }
    function stepBy(steps, fine) {
        const start = raw === 0 && zeroIsInfinite ? rawMax : Math.max(raw, rawMin)
        setRaw(Units.stepped(format, start, steps, fine, exponent, step))
    }
    /// By a part of the whole travel.
    function moveBy(part) {
        hand.position = Math.max(0, Math.min(1, hand.position + part))
        setRaw(hand.position === 1 ? rawMax + 1 : Math.round(rawMin + hand.position * (rawMax - rawMin)))
    }
    /// The present value, with its unit where the number alone would mean another: of "1.00 kHz" 1 Hz.
    function typedText() {
        return textOf(Units.parsed(format, texts[0], exponent)) === textOf(raw) ? texts[0] : textOf(raw)
    }
    /// Without a text the entry offers the present one.
    function openEntry(text) {
        const opened = entry.createObject(control, { control: control, opener: Window.activeFocusItem || control,
                                                     valueBefore: raw, text: text || typedText(), isEdited: text !== "" })
        isTyped = true
        opened.open()
        if (!text)
            opened.selectAll()
    }
    /// Whether the key began the typing of a value.
    function openEntryByKey(event) {
        const isEnter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        const isTyped = isEnter || /^[-+0-9.,]$/.test(event.text)
        if (isTyped)
            openEntry(isEnter ? "" : event.text)
        return isTyped
    }
    /// Raw: the least and the most that can be typed besides "off" and "inf".
    function ends() {
        return [zeroIsOff ? Math.max(1, rawMin) : rawMin, rawMax]
    }
    /// Whether a typed value is one of this control's.
    function takes(raw) {
        if (!isFinite(raw))
            return raw === -Infinity && zeroIsOff || raw === Infinity && zeroIsInfinite
        const [lowest, highest] = ends()
        // The ends, as they are shown, may be rounded away from the range.
        return raw >= lowest && raw <= highest
               || ends().some(end => Math.abs(raw - end) <= 256 && textOf(raw) === textOf(end))
    }
    /// The raw value of a typed text. A number alone has the unit that is shown, unless that would be out of range.
    function typed(text) {
        const shown = Units.parsed(format, text.replace(/\d\s*$/, "$&" + texts[1]), exponent)
        return takes(shown) ? shown : Units.parsed(format, text, exponent)
    }
    /// In a sentence, why a text is none of this value's; empty when it is one.
    function refusal(text) {
        if (takes(typed(text)))
            return ""
        const sentence = zeroIsOff ? qsTr("Type a value from %1 to %2, or off.")
                       : zeroIsInfinite ? qsTr("Type a value from %1 to %2, or inf.") : qsTr("Type a value from %1 to %2.")
        const [lowest, highest] = ends()
        return sentence.arg(textOf(lowest)).arg(textOf(highest))
    }
    function enter(text) {
        setRaw(Math.max(-1, Math.min(65536, typed(text))))
    }

    visible: driver !== null
    focusPolicy: Qt.StrongFocus
    opacity: enabled ? 1 : 0.4
    // What the hand did was meant for the one before.
    onDriverChanged: {
        hand.down = false
        settling.stop()
    }

    Keys.onPressed: {
        // With those a key is meant for the page.
        if (event.modifiers & (Qt.ControlModifier | Qt.AltModifier))
            return
        const fine = event.modifiers & Qt.ShiftModifier
        switch (event.key) {
        case Qt.Key_Up: stepBy(1, fine); break
        case Qt.Key_Down: stepBy(-1, fine); break
        case Qt.Key_PageUp: stepBy(10, fine); break
        case Qt.Key_PageDown: stepBy(-10, fine); break
        case Qt.Key_Home: setRaw(rawMin); break
        case Qt.Key_End: setRaw(rawMax + 1); break
        default:
            event.accepted = openEntryByKey(event)
            return
        }
        event.accepted = true
    }

    /// Holds what the hand did while it counts.
    QtObject {
        id: hand
        property int raw
        property real position
        property bool down: false
        readonly property bool holds: down || settling.running
    }
    Timer {
        id: settling
        interval: 200
    }
    ZuCCFormat { id: interpreter }

    DragArea {
        anchors.fill: parent
        axes: control.horizontal ? Qt.Horizontal : Qt.Vertical
        chosen: control.activeFocus
        crowded: control.crowded
        onPressedChanged: {
            if (pressed) {
                control.forceActiveFocus(Qt.MouseFocusReason)
                hand.raw = control.raw
                hand.position = control.position
            } else if (hand.down) {
                settling.restart()
            }
            hand.down = pressed
        }
        onMoved: {
            const way = control.horizontal ? x : -y
            // A click that trembles sideways would end a fade that goes on.
            if (hand.down && way !== 0)
                control.moveBy(way / control.travel * (fine ? 0.25 : 1))
        }
        onDoubleClicked: control.openEntry("")
        onWheelTurned: control.stepBy(steps, fine)
    }

    Component {
        id: entry
        ValueEntry { onClosed: control.isTyped = false }
    }
}
