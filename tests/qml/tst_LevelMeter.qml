import QtQuick 2.15
import QtTest 1.15
import "../gallery"
import "qrc:/qml/ZuQml/ZuNet"

Item {
    id: root

    width: 400
    height: 400

    QtObject { id: signal; property real value: 0; property int bottomOfMeter: -24 * 256; property int topOfMeter: 0 }
    Strip { id: strip; meter.driver: signal }
    LevelMeter { id: meter; x: 200; width: 8; height: 102; driver: signal }
    LevelMeter { id: reduction; x: 220; width: 8; height: 102; driver: signal; reduction: true }

    TestCase {
        name: "LevelMeter"
        when: windowShown

        function descendants(item) {
            return Array.from(item.children).reduce((all, child) => all.concat(child, descendants(child)), [])
        }
        /// The colours from the top down, as they are drawn.
        function coloursOf(meter) {
            let picture
            meter.grabToImage(result => picture = result.image)
            tryVerify(() => picture)
            return [2, 20, 40, 60, 80, 99].map(y => {
                const colour = doubles.colourAt(picture, Qt.point(4, y))
                return colour.hsvSaturation < 0.1 || colour.hsvValue < 0.3 ? " " : colour.hsvHue < 0.03 || colour.hsvHue > 0.97 ? "r"
                     : colour.hsvHue < 0.2 ? "y" : "g"
            }).join("")
        }

        function test_colours_data() {
            return [
                { tag: "silence", value: 0, level: "      ", reduction: "yyyyyy" },
                { tag: "half", value: 0.5, level: "   ygg", reduction: "yyy   " },
                { tag: "full", value: 1, level: "ryyygg", reduction: "      " }
            ]
        }
        function test_colours(row) {
            signal.value = row.value
            compare(coloursOf(meter), row.level)
            compare(coloursOf(reduction), row.reduction)
        }

        function test_movingLaysOutNoText() {
            const texts = descendants(strip).filter(item => item.lineCount !== undefined)
            verify(texts.length > 5)
            let layouts = 0
            texts.forEach(text => text.lineLaidOut.connect(() => ++layouts))
            const items = descendants(strip).length
            for (let step = 0; step <= 50; ++step) {
                signal.value = step / 50
                waitForRendering(strip)
            }
            compare(layouts, 0)
            compare(descendants(strip).length, items)
        }
    }
}
