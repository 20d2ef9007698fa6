import QtQuick 2.15

/// Takes every button and finger, so that they press nothing beneath.
MouseArea {
    acceptedButtons: Qt.AllButtons

    // The area around it takes one finger only.
    MultiPointTouchArea { anchors.fill: parent }
}
