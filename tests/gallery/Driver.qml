import QtQuick 2.15

/// A parameter of the unit: by default a level between off and +10 dB.
QtObject {
    property int networkValue: 32768
    property int min: 0x4400
    property int max: 0x8A00
    property bool zeroAtMin: true
    property bool zeroInfAtMax: false
}
