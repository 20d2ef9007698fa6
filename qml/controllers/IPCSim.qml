import QtQuick 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// A controller as it hangs on the wall: a plate with a column of keys, screen and knob for each of its strips.
Rectangle {
    id: plate

    required property QtObject simulator
    required property string modelName

    readonly property QtObject utility: simulator.utilityStrip
    readonly property bool isGPIO: simulator.unitType >= SystemManagerControllers.REMO_GPIO_TYPE

    component Engraving: PlainText {
        font.pixelSize: Style.smallText
        font.letterSpacing: 1
        color: Style.secondaryText
    }

    width: Math.max(parts.width + 16 * Style.unit, 64 * Style.unit)
    height: parts.height + 21 * Style.unit
    radius: 3.5 * Style.unit
    border.color: Style.strongBorder
    gradient: Gradient {
        GradientStop { position: 0; color: Style.controlHovered }
        GradientStop { position: 1; color: Qt.darker(Style.control, 1.2) }
    }

    // The screws.
    Repeater {
        model: 4

        Rectangle {
            x: index % 2 === 0 ? 3 * Style.unit : plate.width - width - 3 * Style.unit
            y: index < 2 ? 3 * Style.unit : plate.height - height - 3 * Style.unit
            width: 3 * Style.unit
            height: width
            radius: width / 2
            rotation: 30 + 50 * index
            color: Style.strongBorder
            border.color: Style.well

            Rectangle {
                anchors.centerIn: parent
                width: parent.width - 4
                height: 1.5
                antialiasing: true
                color: Style.well
            }
        }
    }
    Engraving {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 4 * Style.unit
        text: plate.modelName
        font.pixelSize: Style.bodyText
        font.letterSpacing: 3
        font.capitalization: Font.AllUppercase
    }
    Row {
        id: parts
        anchors.horizontalCenter: parent.horizontalCenter
        y: 8 * Style.unit
        spacing: Style.smallSpacing

        Repeater {
            model: plate.simulator.strips

            Loader {
                readonly property QtObject strip: modelData
                readonly property int number: index + 1

                sourceComponent: plate.isGPIO ? contact : column
            }
        }
        Column {
            visible: plate.utility !== null
            leftPadding: Style.panelGap
            spacing: Style.smallSpacing

            IPCtlrButton {
                height: Style.touchSize
                text: qsTr("View")
                switchDriver: plate.utility ? plate.utility.viewSwitchDriver : null
                ledDriver: plate.utility ? plate.utility.viewLEDDriver : null
            }
            Engraving {
                width: 16 * Style.unit
                topPadding: Style.smallSpacing
                horizontalAlignment: Text.AlignHCenter
                text: qsTr("Layer")
            }
            Repeater {
                model: plate.utility ? plate.utility.layerSwitchDrivers : 0

                IPCtlrButton {
                    height: Style.touchSize
                    text: index + 1
                    Accessible.name: qsTr("Layer key %1").arg(index + 1)
                    switchDriver: modelData
                    ledDriver: plate.utility.layerLEDDrivers[index]
                }
            }
        }
    }

    Component {
        id: column

        Column {
            readonly property QtObject shift: strip.shiftControlDriver
            readonly property bool isShifted: shift !== null && shift.value

            spacing: Style.smallSpacing

            IPCtlrButton {
                anchors.horizontalCenter: parent.horizontalCenter
                height: Style.touchSize
                visible: switchDriver !== null
                Accessible.name: qsTr("Upper key %1").arg(number)
                switchDriver: strip.upperSwitchDriver
                ledDriver: strip.upperLEDDriver
            }
            LCDScreen { screenDriver: strip.screenDriver }
            IPCtlrButton {
                anchors.horizontalCenter: parent.horizontalCenter
                height: Style.touchSize
                visible: switchDriver !== null
                Accessible.name: qsTr("Lower key %1").arg(number)
                switchDriver: strip.lowerSwitchDriver
                ledDriver: strip.lowerLEDDriver
            }
            IPCSimControl {
                anchors.horizontalCenter: parent.horizontalCenter
                label: (isFader ? qsTr("Fader %1") : qsTr("Rotary %1")).arg(number)
                isFader: shift === null
                isChoosing: isShifted
                driver: isShifted ? strip.shiftContinuousControllerDriver : strip.mainContinuousControllerDriver
            }
            // On the wall the knob itself is pushed.
            IPCtlrButton {
                anchors.horizontalCenter: parent.horizontalCenter
                height: Style.touchSize
                visible: shift !== null
                enabled: visible && shift.available
                opacity: enabled ? 1 : 0.4
                focusPolicy: Qt.StrongFocus
                text: isShifted ? qsTr("OK") : qsTr("Select")
                Accessible.name: qsTr("Push rotary %1").arg(number)
                ledDriver: QtObject { readonly property int integerValue: isShifted ? 3 : 0 }
                onClicked: shift.value = !isShifted
            }
        }
    }
    Component {
        id: contact

        Column {
            spacing: Style.smallSpacing

            Engraving {
                anchors.horizontalCenter: parent.horizontalCenter
                text: qsTr("Out %1").arg(number)
            }
            Rectangle {
                readonly property bool isLit: strip.upperLEDDriver.integerValue > 0

                anchors.horizontalCenter: parent.horizontalCenter
                width: 6 * Style.unit
                height: width
                radius: width / 2
                color: isLit ? Style.bad : Qt.darker(Style.bad, 5)
                border.color: Style.well
                border.width: 3
                Accessible.role: Accessible.Indicator
                Accessible.name: qsTr("Output %1").arg(number)
                Accessible.description: isLit ? qsTr("lit") : ""
            }
            IPCtlrButton {
                text: qsTr("In %1").arg(number)
                switchDriver: strip.upperSwitchDriver
            }
        }
    }
}
