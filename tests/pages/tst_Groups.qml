import QtQuick 2.15

/// Makes a control group and looks at one of its members.
PageTest {
    area: "groups"

    function test_1_makingAGroup() {
        click("3: " + systemManager.groupBackend(2).name)
        sees("Selected Control Group: 3")
        type("Name", "Choir")
        click("Colour 6")
        systemManager.inputChannelBackend(12).name = "MMMMMMMM"
        click("Edit Assigned Inputs")
        sees("Inputs assigned to Choir")
        verify(!wanted("13: MMMMMMMM", item => item.contentItem !== undefined).contentItem.truncated, "The longest name is whole")
        click("2: Input 2")
        click("5: Input 5")
        draw("group-members")
        click("OK")
        sees("2: Input 2, 5: Input 5".replace(/([^,]) /g, "$1\u00a0"))

        mouseDoubleClickSequence(wanted("Level of 3: Choir in dB"))
        keys("1.5")
        keyClick(Qt.Key_Return)
        draw("groups")

        // The fields follow the choice.
        click("Narrow")
        click("1: " + systemManager.groupBackend(0).name)
        compare(wanted("Name", item => item.selectAll !== undefined).text, systemManager.groupBackend(0).name)
        draw("groups-narrow")
    }
    function test_2_aMemberSaysSo() {
        systemManager.inputChannelBackend(1).faderDriver.networkValue = 32768 - 6 * 256
        go("inputs", "channels", 1)
        sees("Control Groups Assigned:\nChoir: +1.5 dB")
        sees("Total: -4.5 dB")
        compare(wanted("Level of 2: Input 2").Accessible.description, "-6.0 dB, Total: -4.5 dB")
        draw("group-member")
    }
    function test_3_aSmallerWindowTakesWhatIsTyped() {
        go("groups")
        click("Wide")
        resize(1920, 1080)
        mouseDoubleClickSequence(wanted("Level of 10: Group 10 in dB"))
        keys("-3")
        resize(1024, 700)
        reads("Level of 10: Group 10 in dB", "-3.0 dB")
    }
}
