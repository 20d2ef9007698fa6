import QtQuick 2.15

/// For a moment after something has changed by itself no press counts: it was meant for what stood there before.
PressCover {
    readonly property alias running: moment.running

    function cover() { moment.restart() }

    visible: running

    Timer { id: moment; interval: 700 }
}
