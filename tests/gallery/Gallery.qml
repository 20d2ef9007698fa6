import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml"
import "qrc:/qml/ZuQml/ZuNet"

/// Every control in every state that a person can meet.
Rectangle {
    id: gallery

    width: 1600
    height: 1380
    color: Style.background

    Panel {
        id: strips
        x: 16
        y: 16
        title: "Strips"

        Row {
            spacing: 4
            Strip { number: "1"; name: "Lectern" }
            Strip { number: "2"; name: "Radio"; muted: true; colour: "#740000"; signal: 0.2 }
            Strip { number: "3/4"; name: "Tape"; stereo: true; signal: 0.97; level: 35328; colour: "#004E00" }
            Strip { number: "5"; name: "Choir left of the altar"; level: 0; signal: 0; colour: "#3D2286"; marker: Driver { networkValue: 30000 } }
            Strip { number: "6"; name: "Offline"; enabled: false; colour: "#167272" }
            Item { width: 12; height: 1 }
            Repeater {
                model: 16
                Strip {
                    width: 29
                    number: index + 7
                    name: ["Drum", "Bass", "Piano", "Choir", "Vox"][index % 5]
                    colour: ["#6E6E00", "#006396", "#740000", "#167272"][index >> 2]
                    level: [32768, 31000, 33000, 28000, 0][index % 5]
                    signal: [0.7, 0.5, 0.86, 0.4, 0.95, 0.62][index % 6]
                    muted: index % 7 === 3
                }
            }
        }
    }
    Panel {
        id: values
        x: 16
        anchors.top: strips.bottom
        anchors.topMargin: 12
        title: "Values"
        tools: [Button { text: "Reset" }, Button { text: "Copy To..." }]

        Column {
            spacing: 8
            Row {
                spacing: 8
                ValueField { label: "Threshold"; format: "dB"; driver: Driver { networkValue: 29696 } }
                ValueField { label: "Level, off"; format: "dB"; driver: Driver { networkValue: 0 } }
                ValueField { label: "Frequency"; format: "Hz"; driver: Driver { networkValue: 27492; min: 10699; max: 56622 } }
                ValueField { label: "Attack"; format: "t"; driver: Driver { networkValue: 21000; min: 0; max: 40000 } }
                ValueField { label: "Ratio"; format: "ratio"; driver: Driver { networkValue: 24; min: 0; max: 40 } }
                ValueField { label: "Disabled"; format: "%"; enabled: false; driver: Driver { networkValue: 60; min: 0; max: 100 } }
                ValueField { label: "A label that is too long"; format: "samples"; driver: Driver { networkValue: 65535; min: 0; max: 65535 } }
            }
            Row {
                spacing: 8
                Rotary { label: "Balance"; centre: 37; driver: Driver { networkValue: 20; min: 0; max: 74; zeroAtMin: false } }
                Rotary { label: "Level"; format: "dB"; driver: Driver { networkValue: 32768 } }
                Rotary { label: "Full"; format: "dB"; driver: Driver { networkValue: 0x8A00 } }
                Rotary { label: "Disabled"; format: "dB"; enabled: false; driver: Driver { } }
                Column {
                    Fader { orientation: Qt.Horizontal; driver: Driver { networkValue: 30000 } }
                    LevelMeter { orientation: Qt.Horizontal; height: 10; driver: SwitchDriver { value: 0.8 } rhsDriver: SwitchDriver { value: 0.7 } }
                }
                LevelMeter { height: 72; width: 12; reduction: true; driver: SwitchDriver { value: 0.7 } }
                LevelMeter { height: 72; width: 12; reduction: true; driver: SwitchDriver { value: 1 } }
            }
            Row {
                spacing: 8
                ToggleSwitch { text: "In"; inverted: true; driver: SwitchDriver { } }
                ToggleSwitch { text: "In"; inverted: true; driver: SwitchDriver { value: true } }
                ToggleSwitch { text: "Mute"; colour: Style.bad; driver: SwitchDriver { value: true } }
                ToggleSwitch { text: "48V"; colour: Style.warning; driver: SwitchDriver { value: true } }
                ToggleSwitch { text: "Listen"; colour: Style.listen; driver: SwitchDriver { value: true } }
                ToggleSwitch { text: "Disabled"; enabled: false; driver: SwitchDriver { } }
                ToggleSwitch { text: "Disabled"; enabled: false; driver: SwitchDriver { value: true } }
            }
            Row {
                spacing: 8
                Choice { labels: ["Gate", "Ducker"]; asButtons: true }
                Choice { labels: ["Peak", "RMS"]; asButtons: true; driver: SwitchDriver { value: 1 } }
                Choice { labels: ["Off", "On"]; asButtons: true; enabled: false }
                Choice { labels: ["Bell", "LF Shelf"]; value: 1 }
                Choice { labels: ["Bell", "LF Shelf"]; enabled: false }
            }
        }
    }
    Panel {
        id: graph
        anchors { left: values.right; leftMargin: 12; right: parent.right; rightMargin: 16; top: values.top }
        height: values.height
        title: "Graph"
        tools: ToggleSwitch { text: "In"; inverted: true; driver: SwitchDriver { } }

        Row {
            anchors.fill: parent
            spacing: 8
            Response { width: parent.width * 0.65; height: parent.height }
            Response { width: parent.width * 0.35 - 8; height: parent.height; bypassed: true }
        }
    }
    Panel {
        anchors { left: values.left; right: graph.right; top: graph.bottom; topMargin: 12; bottom: parent.bottom }
        anchors.bottomMargin: 16
        title: "Matrix"

        Row {
            anchors.fill: parent
            spacing: 24

            Repeater {
                model: [false, true]
                GridControl {
                    width: (parent.width - 24) / 2
                    height: parent.height
                    grid: doubles.grid(64, 48)
                    rowTitle: "Inputs"
                    columnTitle: "Zones"
                    showControls: modelData
                    Component.onCompleted: {
                        for (let place = 0; place < 9; ++place)
                            grid.clicked(place, place * 5 % 12)
                    }
                }
            }
        }
    }
    Panel {
        anchors { left: strips.right; leftMargin: 12; right: parent.right; rightMargin: 16; top: strips.top }
        height: strips.height
        title: "Everything else"

        Column {
            width: parent.width
            spacing: 4
            Row { spacing: 8; Button { text: "Connect"; highlighted: true } Button { text: "Cancel" } Button { text: "Off"; enabled: false } Button { text: "Flat"; flat: true } }
            TextField { width: parent.width; text: "10.0.0.12" }
            TextField { width: parent.width; placeholderText: "IP address" }
            TextField { width: parent.width; text: "10.0.0.900"; refused: true }
            Label { text: "The last number goes up to 254."; color: Style.bad }
            Row { CheckBox { text: "Checked"; checked: true } CheckBox { text: "Not" } CheckBox { text: "Off"; enabled: false; checked: true } }
            TabBar { width: parent.width; TabButton { text: "Channels"; width: implicitWidth } TabButton { text: "Mic mixers"; width: implicitWidth } }
            ItemDelegate { width: parent.width; text: "Foyer (Zem-32)" }
            ItemDelegate { width: parent.width; text: "Hall (Zem-64)"; highlighted: true }
            ProgressBar { width: parent.width; value: 0.4 }
            Row { topPadding: 8; spacing: 8; Repeater { model: ["check", "dash", "close", "down", "up", "right"]; Icon { name: modelData } } }
            Label { text: "With the focus"; color: Style.secondaryText; topPadding: 8 }
            Row {
                id: focusable
                spacing: 4
                FocusPicture { Button { text: "Button" } }
                FocusPicture { ToggleSwitch { text: "In"; driver: SwitchDriver { value: true } } }
                FocusPicture { CheckBox { } }
                FocusPicture { Choice { labels: ["Gate", "Ducker"]; asButtons: true } }
            }
            Row {
                spacing: 4
                FocusPicture { TextField { text: "Hall"; width: 96 } }
                FocusPicture { ValueField { format: "dB"; driver: Driver { } } }
                FocusPicture { Rotary { label: "Level"; driver: Driver { } } }
                FocusPicture { Fader { width: 40; height: 72; driver: Driver { } } }
            }
        }
    }
}
