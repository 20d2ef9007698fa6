import QtQuick 2.15
import QtTest 1.15
import ZuDrivers 1.0
import "qrc:/qml/ZuQml/Units.js" as Units

TestCase {
    name: "Units"

    ZuCCFormat { id: interpreter }

    function test_whatIsTypedIsShown_data() {
        return [
            { tag: "level", format: "dB", typed: "-12", raw: 29696, shown: "-12.0 dB" },
            { tag: "tenths of a dB", format: "dB", typed: "0.2 dB", raw: 32820, shown: "+0.2 dB" },
            { tag: "below zero", format: "dB", typed: "-0,3", raw: 32691, shown: "-0.3 dB" },
            { tag: "a report's minus", format: "dB", typed: "\u221212 dB", raw: 29696, shown: "-12.0 dB" },
            { tag: "padded preamplifier", format: "preamp", argument: -5120, typed: "10", raw: 40448, shown: "+10 dB" },
            { tag: "frequency", format: "Hz", typed: "250", raw: 27491, shown: "250 Hz" },
            { tag: "kilohertz", format: "Hz", typed: "1k", raw: 36707, shown: "1.00 kHz" },
            { tag: "thousands", format: "Hz", typed: "1,000 Hz", raw: 36707, shown: "1.00 kHz" },
            { tag: "as bands are labelled", format: "Hz", typed: "1k25", raw: 38190, shown: "1.25 kHz" },
            { tag: "time, by itself in ms", format: "t", typed: "5", raw: 22039, shown: "5.00 ms" },
            { tag: "seconds", format: "t", typed: "1.5 s", raw: 36798, shown: "1.50 s" },
            { tag: "frames", format: "s20", typed: "1.5", raw: 75, shown: "1.5 s" },
            { tag: "nearest ratio", format: "ratio", typed: "3.9", raw: 24, shown: "4 : 1 " },
            { tag: "limiting", format: "ratio", typed: "inf", raw: 40, shown: "Infinity " },
            { tag: "minutes", format: "m:s", typed: "1:30", raw: 23040, shown: "1:30 " },
            { tag: "quality", format: "Q", typed: "1.4", raw: 359, shown: "1.4 " },
            { tag: "the lowest quality", format: "Q", typed: "0", raw: 0, shown: "0.5 " },
            { tag: "a notch's width in force", format: "notch", typed: "1.96", raw: 502, shown: "1 " },
            { tag: "the widest notch", format: "notch", typed: "6", raw: 1536, shown: "3 " },
            { tag: "a sensitivity in force", format: "sensitivity", typed: "5.9", raw: 32863, shown: "5 " },
            { tag: "delay in ms", format: "ms", typed: "12.5", raw: 1200, shown: "12.50 ms" },
            { tag: "thousands of samples", format: "samples", typed: "10,000", raw: 10000, shown: "10000 S" },
            { tag: "distance at 20 degrees", format: "m", argument: 20, typed: "3.43", raw: 959, shown: "3.43 m" },
            { tag: "feet", format: "ft", argument: 20, typed: "10 ft", raw: 853, shown: "10.0 ft" }
        ]
    }
    function test_whatIsTypedIsShown(row) {
        const argument = row.argument || 0
        compare(Units.parsed(row.format, row.typed, argument), row.raw)
        compare(Units.texts(interpreter, row.format, row.raw, argument).join(" "), row.shown)
    }

    function test_whatIsNoValue_data() {
        return [
            { tag: "empty", format: "dB", typed: "" },
            { tag: "words", format: "dB", typed: "loud" },
            { tag: "two numbers", format: "dB", typed: "1 2" },
            { tag: "a unit of something else", format: "dB", typed: "3 kHz" },
            { tag: "an unknown unit", format: "Hz", typed: "3 m" },
            { tag: "no frequency", format: "Hz", typed: "-5" }
        ]
    }
    function test_whatIsNoValue(row) {
        verify(isNaN(Units.parsed(row.format, row.typed, 0)))
    }

    function test_steps_data() {
        return [
            { tag: "half a dB", format: "dB", raw: 32768, steps: 1, to: 32896 },
            { tag: "to the grid first", format: "dB", raw: 32768 + 52, steps: 1, to: 32896 },
            { tag: "down to the grid", format: "dB", raw: 32768 + 52, steps: -1, to: 32768 },
            { tag: "a tenth", format: "dB", raw: 32768 - 26, steps: 1, fine: true, to: 32768 },
            { tag: "ten at once", format: "dB", raw: 32768, steps: -10, to: 32768 - 1280 },
            { tag: "as a gain moves", format: "dB/s", raw: 32768 + 750, steps: 1, to: 32768 + 900 },
            { tag: "an octave", format: "Hz", raw: 36707, steps: 12, to: 36707 + 4608 },
            { tag: "numbers", format: "n", raw: 37, steps: -1, to: 36 }
        ]
    }
    function test_steps(row) {
        compare(Units.stepped(row.format, row.raw, row.steps, row.fine || false, 0), row.to)
    }
}
