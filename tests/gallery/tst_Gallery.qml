import QtQuick 2.15
import QtQuick.Window 2.15
import QtTest 1.15
import VarrowComponents 1.0

/// Draws the controls for people to look at. The pictures land where the test runs.
Item {
    id: root

    // The window counts in pixels of the screen.
    width: gallery.width * Screen.devicePixelRatio
    height: gallery.height * Screen.devicePixelRatio

    Gallery { id: gallery }
    AskPopup { id: question }
    GridSelectionTabs { id: picker }
    BusyOverlay { id: overlay; text: "Restoring configuration"; progress: 0.4 }
    QtObject {
        id: backend
        function gridItemChosen() { }
    }

    TestCase {
        when: windowShown

        function draw(name) {
            let isSaved
            wait(400)
            root.Window.contentItem.grabToImage(
                picture => isSaved = picture.saveToFile(name + "-" + Screen.devicePixelRatio + ".png"),
                Qt.size(gallery.width * Screen.devicePixelRatio, gallery.height * Screen.devicePixelRatio))
            tryVerify(() => isSaved !== undefined)
            verify(isSaved)
        }

        function focusPictures(item) {
            return item.take ? [item] : Array.from(item.children).reduce((all, child) => all.concat(focusPictures(child)), [])
        }
        function test_controls() {
            for (const picture of focusPictures(gallery)) {
                picture.take()
                wait(50)
            }
            draw("controls")
        }
        function test_question() {
            question.ask({
                title: "Delete preset 12?", text: "‘Evening’ cannot be brought back once it is deleted.",
                accept: "Delete", reject: "Cancel", destructive: true,
                fields: [{ label: "Name", text: "Evening", error: text => "At most 4 letters fit." }]
            })
            draw("question")
            question.keep(() => false)
        }
        function test_picker() {
            picker.open(doubles.picker(backend, 0))
            draw("picker")
            picker.open(doubles.picker(backend, 2))
            draw("picker-several")
            picker.close()
        }
        function test_busy() {
            overlay.busy = true
            draw("busy")
            overlay.busy = false
        }
    }
}
