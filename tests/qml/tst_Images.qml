import QtQuick 2.15
import QtTest 1.15

TestCase {
    name: "Images"

    Image {
        id: button
        source: "image://graphicsfactory/BASIC_RED_RECT_BUTTON *State:1*DOWN*"
    }

    function test_namedImage() {
        tryCompare(button, "status", Image.Ready)
        compare(button.implicitWidth, 64)
        compare(button.implicitHeight, 32)
    }
}
