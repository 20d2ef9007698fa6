import QtQuick 2.15
import QtTest 1.15
import VarrowComponents 1.0

TestCase {
    name: "Style"

    /// As the guidelines for accessible pages measure it.
    function contrast(colour, ground) {
        const light = part => part <= 0.03928 ? part / 12.92 : Math.pow((part + 0.055) / 1.055, 2.4)
        const luminance = colour => 0.2126 * light(colour.r) + 0.7152 * light(colour.g) + 0.0722 * light(colour.b)
        const both = [luminance(Qt.tint(ground, colour)), luminance(ground)].sort((one, other) => other - one)
        return (both[0] + 0.05) / (both[1] + 0.05)
    }

    function test_textsCanBeRead_data() {
        const surfaces = ["well", "background", "panel"], raised = surfaces.concat("control", "controlHovered")
        return [
            { tag: "text", on: raised },
            { tag: "secondaryText", on: raised },
            { tag: "accent", on: surfaces },
            { tag: "good", on: surfaces },
            { tag: "warning", on: surfaces },
            { tag: "bad", on: surfaces },
            { tag: "listen", on: surfaces },
            { tag: "litText", on: ["accent", "good", "warning", "bad", "listen", "copy", "paste"] }
        ]
    }
    function test_textsCanBeRead(row) {
        const faint = row.on.map(ground => [ground, contrast(Style[row.tag], Style[ground])]).filter(([, value]) => value < 4.5)
        compare(faint, [])
    }
}
