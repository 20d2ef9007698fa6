import QtQuick 2.15

/// A time of day.
Row {
    readonly property alias hour: hours.value
    readonly property alias minute: minutes.value
    readonly property alias second: seconds.value
    readonly property bool isValid: hours.isValid && minutes.isValid && seconds.isValid

    /// Anything that has an hour, a minute and a second.
    function show(time) {
        hours.show(time.hour)
        minutes.show(time.minute)
        seconds.show(time.second)
    }

    spacing: Style.smallSpacing

    NumberEntry { id: hours; label: qsTr("Hour"); to: 23; next: minutes }
    NumberEntry { id: minutes; label: qsTr("Minute"); to: 59 }
    NumberEntry { id: seconds; label: qsTr("Second"); to: 59 }
}
