import QtQuick 2.15
import QtQuick.Controls 2.15

ApplicationWindow {
    title: "Zem"
    width: 1280
    height: 800
    visible: true
}
