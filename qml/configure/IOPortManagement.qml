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
        anchors.bottomMargin: missing.visible ? missing.height + Style.panelGap : 0
        sourceComponent: !page.port ? null
                       : page.port.danteCardPresent || page.port.waves3CardPresent ? network
                       : page.port.madiBackend ? madi
                       : page.port.coilStatusBackend ? tether : null
    }
    Label {
        id: nothing
        anchors.centerIn: parent
        visible: card.item === null
        text: page.port && page.port.optionCardPresent ? qsTr("I/O Port Card Fitted: %1").arg(page.port.optionCardText)
                                                       : qsTr("No I/O Port Card Fitted")
        color: Style.secondaryText
    }

    // The page of a Tether card says so itself.
    StatusItem {
        id: missing
        anchors.horizontalCenter: parent.horizontalCenter
        y: nothing.visible ? nothing.y + nothing.height + Style.smallSpacing : parent.height - height - Style.panelGap
        visible: page.port !== null && page.port.missingSockets !== "" && !page.port.tetherCardPresent
                 && !systemManager.isRunningOffline
        text: page.port ? qsTr("Missing: %1").arg(page.port.missingSockets) : ""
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
