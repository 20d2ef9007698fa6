import QtQuick 2.15
import QtTest 1.15
import VarrowComponents 1.0

Flickable {
    id: page
    width: 800
    height: 300
    contentHeight: 600

    FocusScope {
        id: form

        StripsView {
            id: strips
            width: page.width
            height: page.contentHeight
            channels: []
            strip: Component { Item { focus: true } }
        }
    }
    Item { id: elsewhere }
    Component {
        id: channel
        QtObject { }
    }
    TestCase {
        name: "StripsView"
        when: windowShown

        function test_theWheelScrollsWhatDoesNotFit_data() {
            return [{ tag: "few strips in a low window", count: 4, stripsMove: false },
                    { tag: "many strips", count: 30, stripsMove: true }]
        }
        function test_theWheelScrollsWhatDoesNotFit(data) {
            strips.channels = Array.from({ length: data.count }, () => channel.createObject(page))
            strips.contentX = page.contentY = 0
            mouseWheel(page, 100, 100, 0, -120)
            tryVerify(() => data.stripsMove ? strips.contentX > 0 : page.contentY > 0)
            compare(data.stripsMove ? page.contentY : strips.contentX, 0)
        }
        function test_aStripThatIsUsedAgainStaysUnderTheHand() {
            const [first, second, heir, added] = Array.from({ length: 4 }, () => channel.createObject(page))
            strips.channels = [first, second]
            mouseMove(strips, 1.5 * strips.stripWidth, 100)
            tryCompare(strips, "pointed", second)
            strips.replaces = (channel, before) => channel === heir && before === second
            strips.channels = [first, heir]
            strips.channels = [added, first, heir]
            compare(strips.contentX, strips.stripWidth)
            strips.replaces = (channel, before) => channel === second && before === heir
            strips.channels = [added, first, channel.createObject(page), second]
            compare(strips.contentX, 0, "Another channel is shown from its first send")
        }
        function test_afterAnotherChannelWasChosenElsewhereNoStripGetsTheKeyboardBack() {
            strips.channels = Array.from({ length: 2 }, () => channel.createObject(page))
            strips.current = strips.channels[0]
            tryVerify(() => !strips.isMaking)
            const strip = strips.contentItem.childAt(1, 1).children[0]
            strip.forceActiveFocus()
            form.visible = false
            elsewhere.forceActiveFocus()
            strips.current = strips.channels[1]
            form.visible = true
            form.forceActiveFocus()
            verify(!strip.activeFocus)
        }
        function test_whoComesBackFindsTheStripsWhereTheyWereUnlessAnotherIsChosen() {
            strips.channels = Array.from({ length: 30 }, () => channel.createObject(page))
            strips.contentX = 0
            mouseMove(strips, 60, 100)
            mouseMove(strips, 50, 100)
            tryCompare(strips, "pointed", strips.channels[0])
            strips.current = strips.pointed
            strips.contentX = 1000
            form.visible = false
            form.visible = true
            compare(strips.contentX, 1000)
            form.visible = false
            strips.current = strips.channels[1]
            form.visible = true
            compare(strips.contentX, strips.stripWidth)
        }
    }
}
