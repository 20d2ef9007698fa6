import QtQuick 2.15
import VarrowComponents 1.0

/// One screen of a wall controller, behind its glass.
Rectangle {
    required property QtObject screenDriver
    readonly property QtObject lcd: screenDriver

    implicitWidth: 24 * Style.unit
    implicitHeight: 31 * Style.unit
    radius: Style.radius + 2
    color: "black"
    border.color: Style.border
    Accessible.role: Accessible.StaticText
    Accessible.name: qsTr("Screen")
    Accessible.description: [lcd.northText, lcd.midAreaText1, lcd.midAreaText2, lcd.southText].join(" ")

    Rectangle {
        anchors.fill: parent
        anchors.margins: 3
        radius: Style.radius
        color: lcd.getLCDDefaultColour()
        border.color: lcd.borderColour
        border.width: 3
    }
    Item {
        anchors.fill: parent
        anchors.margins: 9

        LCDTextWidget {
            id: north
            width: parent.width
            visible: lcd.northWidgetType === 0
            text: lcd.northText
            color: lcd.textColour
        }
        LCDButtonWidget {
            width: parent.width
            visible: lcd.northWidgetType === 1
            text: lcd.northText
            isOn: lcd.northButtonWidgetState
            offColour: lcd.northButtonWidgetOffColour
            litColour: lcd.northButtonWidgetOnColour
        }
        Rectangle {
            y: north.height + 1
            width: parent.width
            height: 2
            color: lcd.mixSendColour
        }
        LCDTextWidget {
            anchors.bottom: middle.top
            width: middle.width
            text: lcd.midAreaText1
            color: Style.faded(lcd.textColour, 0.7)
        }
        LCDTextWidget {
            id: middle
            anchors.verticalCenter: parent.verticalCenter
            width: east.x - (east.width > 0 ? 2 : 0)
            text: lcd.midAreaText2
            font.pixelSize: Style.valueText
            font.weight: Font.Medium
            color: lcd.textColour
        }
        Row {
            id: east
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            width: lcd.eastWidgetType === 0 ? 0 : implicitWidth
            height: parent.height - 2 * north.height - 3 * Style.unit
            spacing: 2

            LCDFaderWidget {
                height: parent.height
                visible: lcd.eastWidgetType === 2 || lcd.eastWidgetType === 3
                value: lcd.eastFaderWidgetValue
            }
            LCDMeterWidget {
                height: parent.height
                visible: lcd.eastWidgetType === 1 || lcd.eastWidgetType === 3
                value: lcd.eastMeterWidgetValue
            }
        }
        LCDTextWidget {
            id: south
            anchors.bottom: parent.bottom
            width: parent.width
            visible: lcd.southWidgetType === 0
            text: lcd.southText
            color: lcd.textColour
            horizontalAlignment: [Text.AlignHCenter, Text.AlignLeft, Text.AlignRight][lcd.southTextAlignment] || Text.AlignHCenter
        }
        LCDButtonWidget {
            anchors.fill: south
            visible: lcd.southWidgetType === 1
            text: lcd.southText
            isOn: lcd.southButtonWidgetState
            offColour: lcd.southButtonWidgetOffColour
            litColour: lcd.southButtonWidgetOnColour
        }
        LCDHorizontalSliderWidget {
            readonly property bool isPan: lcd.southWidgetType === 3

            anchors.fill: south
            visible: isPan || lcd.southWidgetType === 2
            text: isPan ? qsTr("Pan") : qsTr("Gain")
            origin: isPan ? 0.5 : 0
            value: isPan ? (1 + lcd.southPanWidgetValue) / 2 : lcd.southGainWidgetValue
        }
    }
}
