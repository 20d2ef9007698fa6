import QtQuick 2.15
import QtQuick.Layouts 1.15

/// A sign from the folder of icons, in the colour of what it says.
Image {
    property string name: "check"
    property color color: Style.text

    width: 4 * Style.unit
    height: width
    // At odd scales a layout would take the rounded size of the picture, and so ask for a larger one again and again.
    Layout.preferredWidth: 4 * Style.unit
    Layout.preferredHeight: 4 * Style.unit
    sourceSize: Qt.size(width, height)
    source: "image://icons/" + name + "/" + String(color).slice(1)
}
