.pragma library
.import ZuDrivers 1.0 as Zu

// What the raw values of the unit mean to people: as text, as typed, and in steps. A page names a format; this is all
// that controls know about it.

const ratios = ["1  : 1", "1.03 : 1", "1.05 : 1", "1.07 : 1", "1.1 : 1", "1.15 : 1", "1.2 : 1", "1.25 : 1", "1.3 : 1",
    "1.35 : 1", "1.4 : 1", "1.5 : 1", "1.6 : 1", "1.7 : 1", "1.8 : 1", "1.9 : 1", "2 : 1", "2.3 : 1", "2.5 : 1",
    "2.7 : 1", "3 : 1", "3.3 : 1", "3.5 : 1", "3.7 : 1", "4 : 1", "4.3 : 1", "4.5 : 1", "4.7 : 1", "5 : 1", "5.3 : 1",
    "5.5 : 1", "5.7 : 1", "6 : 1", "7 : 1", "8 : 1", "10 : 1", "12 : 1", "16 : 1", "20 : 1", "40 : 1", "Infinity"]

const frequencyUnits = { "": 1, hz: 1, k: 1000, khz: 1000 }
const microseconds = { us: 1, "\u00b5s": 1, "": 1000, ms: 1000, s: 1000000 }

// The raw value is zero + perUnit * number. An arrow key goes to the next multiple of `step`, with Shift to the next one
// of `fineStep`. `type` is the ZuCCFormat that makes the text, unless the format has a `text` of its own. `unit` may
// follow a typed number; formats with several units have `typed`, those whose text is no number `read`. A `signed` number
// above 0 has its "+".
const formats = {
    "dB": {
        type: Zu.ZuCCFormat.GAIN_OFFSET_DB, decimals: 1, signed: true, unit: "db", zero: 32768, perUnit: 256,
        step: 0.5, fineStep: 0.1
    },
    "dB0": { type: Zu.ZuCCFormat.GAIN_OFFSET_DB, signed: true, unit: "db", zero: 32768, perUnit: 256 },
    // How far and how fast a gain moves
    "dBSpan": { unit: "db", zero: 32768, perUnit: 256, step: 0.5, fineStep: 0.1, text: dB => [dB.toFixed(1), "dB"] },
    // It moves 50 times a second by whole 1/256 dB: the unit cuts what lies between such steps.
    "dB/s": {
        unit: "db/s", zero: 32768, perUnit: 256, step: 150 / 256, fineStep: 50 / 256, text: dB => [dB.toFixed(1), "dB/s"]
    },
    // A preamplifier's gain. The argument is what its pad adds, in 1/256 dB.
    "preamp": {
        type: Zu.ZuCCFormat.PADDED_GAIN_OFFSET_DB, signed: true, unit: "db", zero: pad => 32768 - pad, perUnit: 256
    },
    // Octaves above 1 kHz
    "Hz": {
        type: Zu.ZuCCFormat.FREQ_HZ, zero: 4608 * Math.log2(250), perUnit: 4608, step: 1 / 12, fineStep: 1 / 96,
        typed: (number, unit) => Math.log2(number * frequencyUnits[unit] / 1000), number: octaves => 1000 * 2 ** octaves,
        // In "20,000" or "1.250 Hz" the point parts thousands: nobody types a thousandth of a Hertz. "1k25" is how bands
        // are labelled.
        read: text => /^\d{1,2}(\.\d{3}( ?hz)?|k\d+)$/.test(text) ? Math.log2(parseFloat(text.replace("k", "."))) : NaN
    },
    // Decades above 1 µs
    "t": {
        type: Zu.ZuCCFormat.TIME_SEC, zero: 1, perUnit: 65536 / 11, step: 1 / 12, fineStep: 1 / 100,
        typed: (number, unit) => Math.log10(number * microseconds[unit]), number: decades => 10 ** decades / 1000
    },
    "%": { type: Zu.ZuCCFormat.PERCENTAGE, unit: "%" },
    // A word as its share of the highest one
    "word%": { unit: "%", perUnit: 655.35, text: share => [share.toFixed(0), "%"] },
    "C": { type: Zu.ZuCCFormat.TEMP_C, unit: "°c", zero: 32768, perUnit: 256 },
    "n": { type: Zu.ZuCCFormat.DONT_INTERPRET },
    // Frames of 20 ms
    "s20": { unit: "s", perUnit: 50, step: 0.1, fineStep: 0.02, text: seconds => [seconds.toFixed(1), "s"] },
    // The same, where 0 never ends
    "hold": {
        unit: "s", perUnit: 50, step: 0.1, fineStep: 0.02,
        text: seconds => seconds === 0 ? [qsTr("Infinite"), ""] : [seconds.toFixed(2), "s"]
    },
    // From 37 steps to the left to as many to the right
    "balance": {
        zero: 37, text: steps => [steps === 0 ? "C" : (steps < 0 ? "L " : "R ") + Math.abs(steps), ""],
        read: text => text === "c" ? 0 : /^[lr] ?\d+$/.test(text) ? (text[0] === "l" ? -1 : 1) * Number(text.slice(1)) : NaN
    },
    // The hand leaves it between two of its ten steps: the unit takes the lower one.
    "sensitivity": { zero: 32768, perUnit: 16, text: level => [String(Math.floor(level)), ""] },
    // A band keeps its raw width when its type changes. Shown is what the unit makes of it: a Q of at least 0.5, or one
    // of a notch's four widths.
    "Q": { perUnit: 256, step: 0.1, text: quality => [Math.max(quality, 0.5).toFixed(1), ""] },
    "notch": { perUnit: 256, text: width => [String(Math.min(Math.floor(width), 3)), ""] },
    "ratio": {
        text: index => [ratios[index] || "", ""], number: index => parseFloat(ratios[index]) || 100,
        typed: number => ratios.reduce((best, label, index) =>
            Math.abs(parseFloat(label) - number) < Math.abs(parseFloat(ratios[best]) - number) ? index : best, 0)
    },
    "m:s": {
        perUnit: 256,
        text: seconds => [Math.floor(seconds / 60) + ":" + String(Math.floor(seconds % 60)).padStart(2, "0"), ""],
        read: text => /^\d+:[0-5]?\d$/.test(text) ? 60 * Number(text.split(":")[0]) + Number(text.split(":")[1]) : NaN
    },
    // Delays in samples at 96 kHz. The argument of the distances is the temperature of the air in degrees Celsius.
    "samples": {
        type: Zu.ZuCCFormat.DELAY_TIME_SAMPLES, unit: "s",
        // Samples have no parts: the point in "10.000" parts thousands.
        read: text => /^\d{1,2}\.\d{3}( ?s)?$/.test(text) ? 1000 * parseFloat(text) : NaN
    },
    "ms": {
        unit: "ms", perUnit: 96, step: 0.5, fineStep: 0.1,
        text: time => [(Math.floor(100 * time + 0.001) / 100).toFixed(2), "ms"]
    },
    "m": {
        unit: "m", perUnit: samplesPerMetre, step: 0.1, fineStep: 0.01,
        text: distance => [distance.toFixed(2), "m"]
    },
    "ft": {
        unit: "ft", perUnit: celsius => samplesPerMetre(celsius) * 0.3048, step: 0.5, fineStep: 0.1,
        text: distance => [distance.toFixed(1), "ft"]
    }
}

/// The formats of a delay in the order in which a unit numbers them.
var delayFormats = ["ms", "m", "ft", "samples"]

function samplesPerMetre(celsius) {
    return 96000 / (331.3 + 0.606 * celsius)
}

function scale(format, argument) {
    const part = (value, otherwise) => typeof value === "function" ? value(argument) : value || otherwise
    return { zero: part(format.zero, 0), perUnit: part(format.perUnit, 1) }
}

/// The raw value of a number in the format's unit; `argument` is what the format needs to know besides.
//
// Texts cut what they don't show. So that a typed 0.2 does not read 0.1 numbers are rounded away from zero, and places on
// a scale of octaves or decades, which has no zero, upwards.
function rawOf(name, number, argument) {
    const format = formats[name], { zero, perUnit } = scale(format, argument)
    const way = number * perUnit
    return Math.round(format.typed ? Math.ceil(zero + way - 0.001)
                                   : zero + Math.sign(way) * Math.ceil(Math.abs(way) - 0.001))
}

/// [value, unit]. `interpreter` is a ZuCCFormat.
function texts(interpreter, name, raw, argument) {
    const format = formats[name]
    if (format.text) {
        const { zero, perUnit } = scale(format, argument)
        return format.text((raw - zero) / perUnit)
    }
    interpreter.decimalPlaces = format.decimals || 0
    const value = interpreter.interpretValue(raw, argument, format.type)
    return [format.signed && /^\d/.test(value) && Number(value) > 0 ? "+" + value : value,
            interpreter.interpretUnits(raw, argument, format.type).trim()]
}

/// For who hears the value instead of reading it: Hz, ms or the format's unit.
function numberOf(name, raw, argument) {
    const format = formats[name], { zero, perUnit } = scale(format, argument)
    const place = (raw - zero) / perUnit
    return Math.round(100 * (format.number ? format.number(place) : place)) / 100
}

/// The raw value of a typed text, -Infinity for "off", Infinity for "inf", NaN for what is neither these nor a number.
function parsed(name, text, argument) {
    // Reports have a minus or a dash that no key types.
    text = text.trim().toLowerCase().replace(",", ".").replace(/^[\u2212\u2013]/, "-")
    const format = formats[name]
    const end = /^(off|-?inf)(?:inity|inite)?\s*(.*)$/.exec(text)
    if (end && (end[2] === "" || end[2] === format.unit))
        return end[1] !== "inf" ? -Infinity : name === "ratio" ? ratios.length - 1 : Infinity

    const read = format.read ? format.read(text) : NaN
    if (!isNaN(read))
        return rawOf(name, read, argument)
    const parts = /^([-+]?(?:\d+\.?\d*|\.\d+))\s*([^\d\s].*)?$/.exec(text)
    if (!parts)
        return NaN
    const number = parseFloat(parts[1]), unit = parts[2] || ""
    if (format.typed)
        return rawOf(name, format.typed(number, unit), argument)
    return unit === "" || unit === format.unit ? rawOf(name, number, argument) : NaN
}

/// The raw value that lies so many steps away, on the grid of the steps. `ownStep` replaces that of the format.
function stepped(name, raw, steps, fine, argument, ownStep) {
    const format = formats[name]
    const { zero, perUnit } = scale(format, argument)
    const step = fine && format.fineStep || ownStep || format.step || 1
    const place = (raw - zero) / perUnit / step
    // Raw values lie beside the grid by what rounding them costs.
    const slack = Math.min(0.5, 1.5 / (perUnit * step))
    const start = steps > 0 ? Math.floor(place + slack) : Math.ceil(place - slack)
    return rawOf(name, (start + steps) * step, argument)
}
