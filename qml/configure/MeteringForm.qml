import QtQuick 2.15
import VarrowComponents 1.0

/// How all programs on the unit show levels and delays.
ConfigureForm {
    id: page

    Form {
        anchors.fill: parent

        MeteringConfig { width: parent.width; enabled: page.mayConfigure }
        ChromaticMeterConfig { width: parent.width; enabled: page.mayConfigure }
        DelayDisplay { width: parent.width; enabled: page.mayConfigure }
    }
}
