import QtQuick 2.15

/// A sign from the folder of icons, in the colour of what it says.
Image {
    property string name: "check"
    property color color: Style.text

    width: 4 * Style.unit
    height: width
    sourceSize: Qt.size(width, height)
    source: "image://icons/" + name + "/" + String(color).slice(1)
}
