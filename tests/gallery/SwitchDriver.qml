import QtQuick 2.15

QtObject {
    property var value: false
}
