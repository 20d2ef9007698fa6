import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/Units.js" as Units

/// A delay as a time, a distance or a number of samples.
BlockValue {
    /// The number by which the unit knows the way to show delays.
    property int delayUnit: 0
    readonly property QtObject temperature: systemManager.delaySettingsTemperatureDriver

    format: Units.delayFormats[delayUnit] || Units.delayFormats[0]
    exponent: temperature && (format === "m" || format === "ft") ? (temperature.networkValue - 32768) / 256 : 0
}
