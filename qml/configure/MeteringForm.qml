import QtQuick 2.15
import VarrowComponents 1.0

/// How all programs on the unit show levels and delays.
Form {
    MeteringConfig { width: parent.width }
    ChromaticMeterConfig { width: parent.width }
    DelayDisplay { width: parent.width }
}
