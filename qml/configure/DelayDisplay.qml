import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// How all programs on the unit show delays.
Box {
    title: qsTr("Show delays as")

    component Unit: Column {
        property alias label: choice.label
        property alias driver: choice.driver

        Label {
            height: 4 * Style.unit
            topPadding: Style.unit - 1
            text: choice.label
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
        Choice {
            id: choice
            asButtons: true
            labels: [qsTr("ms"), qsTr("m"), qsTr("ft"), qsTr("samples")]
        }
    }

    Flow {
        width: parent.width
        spacing: Style.largeSpacing

        Unit { label: qsTr("Inputs"); driver: systemManager.delaySettingsUnitInputDriver }
        Unit { label: qsTr("Zones"); driver: systemManager.delaySettingsUnitZoneDriver }
        Unit { label: qsTr("Crossover ways"); driver: systemManager.delaySettingsUnitXOverDriver }
        ValueField {
            label: qsTr("Air temperature")
            format: "C"
            driver: systemManager.delaySettingsTemperatureDriver
        }
    }
}
