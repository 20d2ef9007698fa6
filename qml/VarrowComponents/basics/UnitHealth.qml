import QtQuick 2.15

/// How the connected unit is: each thing's `name`, whether it `isGood`, and its `state` in a word.
QtObject {
    readonly property bool isUnknown: systemManager.isRunningOffline
    readonly property var all: [
        fact(systemManager.hasPSU2 ? qsTr("Power supply 1") : qsTr("Power supply"), systemManager.psu1Good, qsTr("good"), qsTr("failed"))
    ].concat(systemManager.hasPSU2 ? fact(qsTr("Power supply 2"), systemManager.psu2Good, qsTr("good"), qsTr("failed")) : [],
             fact(qsTr("Audio sync"), systemManager.audioSyncLockDriver !== null && systemManager.audioSyncLockDriver.value,
                  qsTr("locked"), qsTr("not locked")))

    function fact(name, isGood, good, bad) {
        return { name: name, isGood: isGood, state: isUnknown ? qsTr("offline") : isGood ? good : bad }
    }
}
