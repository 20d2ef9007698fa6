import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// The card in the I/O port.
ConfigureForm {
    id: page

    readonly property QtObject port: systemManager.portBBackend

    Loader {
        id: card
        anchors.fill: parent
        sourceComponent: !page.port ? null
                       : page.port.danteCardPresent || page.port.waves3CardPresent ? network
                       : page.port.madiBackend ? madi
                       : page.port.coilStatusBackend ? tether : null
    }
    Label {
        anchors.centerIn: parent
        visible: card.item === null
        text: page.port && page.port.optionCardPresent ? qsTr("I/O Port Card Fitted: %1").arg(page.port.optionCardText)
            : page.port && page.port.missingSockets !== "" && !systemManager.isRunningOffline
              ? qsTr("No I/O Port Card Fitted. Missing: %1").arg(page.port.missingSockets)
            : qsTr("No I/O Port Card Fitted")
        color: Style.secondaryText
    }

    Component {
        id: network
        DanteCardManagement { port: page.port; mayConfigure: page.mayConfigure }
    }
    Component {
        id: madi
        MADICardManagement { card: page.port.madiBackend; mayConfigure: page.mayConfigure }
    }
    Component {
        id: tether
        TetherStatus { backend: page.port.coilStatusBackend; title: qsTr("Tether Option Card") }
    }
}
