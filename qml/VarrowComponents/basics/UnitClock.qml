import QtQuick 2.15

/// The unit's clock, which runs as long as any of these is watched.
QtObject {
    id: clock

    required property bool watched
    readonly property QtObject manager: systemManager.dateTimeManager
    readonly property string unitTime: manager ? manager.unitTimeString : ""
    readonly property string localTime: manager ? manager.localTimeString : ""

    /// A clock that is no longer watched stops those that others watch.
    readonly property Connections others: Connections {
        target: clock.manager
        function onLiveUpdatesActiveChanged() {
            if (clock.watched)
                clock.follow()
        }
    }

    function follow() {
        if (manager)
            manager.liveUpdatesActive = watched
    }

    onWatchedChanged: follow()
    Component.onCompleted: follow()
}
