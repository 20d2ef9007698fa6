import QtQuick 2.15
import "qrc:/qml/ZuQml/ZuNet"

/// The balance of a stereo zone; other channels have none.
ValueField {
    required property QtObject channel

    driver: channel.isStereoLHS && channel.balanceDriver || null
    visible: driver !== null
    label: qsTr("Balance")
    Accessible.name: qsTr("Balance of %1").arg(channel.numberedName)
    format: "balance"
    centre: (rawMin + rawMax) / 2
}
