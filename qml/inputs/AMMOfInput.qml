import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// The mic mixer as a block of an input.
Row {
    id: form

    required property QtObject backend
    readonly property bool isInAMM: backend.ammPresence >= 0

    spacing: Style.panelGap

    Loader {
        width: 25 * Style.unit
        height: Math.min(form.height, 130 * Style.unit)
        active: form.isInAMM
        visible: active
        sourceComponent: AMMInputStrip { backend: form.backend }
    }
    Column {
        spacing: Style.unit

        Label {
            topPadding: Style.smallSpacing
            text: form.isInAMM ? qsTr("In AMM %1").arg(form.backend.ammPresence + 1)
                : form.backend.inputChannelBackend.isStereoLHS ? qsTr("Stereo pairs can't be in an AMM") : qsTr("In no AMM")
            color: Style.secondaryText
        }
        Button {
            text: qsTr("Go to AMM")
            onClicked: Shell.go("inputs", "mixers", Math.max(0, form.backend.ammPresence))
        }
    }
}
