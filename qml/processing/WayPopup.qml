import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// One block of a crossover way, over the page.
Dialog {
    id: popup

    required property QtObject zone
    required property int way
    required property string wayName
    /// "geq", "delay" or "limiter".
    required property string blockKey
    readonly property Block block: [equaliser, delay, limiter].find(block => block.key === blockKey)

    width: Math.min(320 * Style.unit, Overlay.overlay ? Overlay.overlay.width - 12 * Style.unit : 0)
    height: Math.min(190 * Style.unit, Overlay.overlay ? Overlay.overlay.height - 12 * Style.unit : 0)
    topPadding: Style.smallSpacing
    title: qsTr("%1 of %3, %2").arg(block.name).arg(wayName).arg(zone.numberedName)
    onClosed: destroy()

    Block {
        id: equaliser
        key: "geq"; name: qsTr("GEQ"); backend: popup.zone["xover" + popup.way + "GEQFormBackend"]
        GEQForm { backend: equaliser.backend }
    }
    Block {
        id: delay
        key: "delay"; name: qsTr("Delay"); backend: popup.zone["xover" + popup.way + "DelayBackend"]
        DelayForm { backend: delay.backend; unitDriver: systemManager.delaySettingsUnitXOverDriver }
    }
    Block {
        id: limiter
        key: "limiter"; name: qsTr("Limiter"); backend: popup.zone["xover" + popup.way + "LimiterBackend"]
        LimiterForm { backend: limiter.backend }
    }
    contentItem: ColumnLayout {
        spacing: Style.smallSpacing
        focus: true
        Keys.onEscapePressed: popup.close()

        RowLayout {
            Layout.fillHeight: false
            spacing: Style.largeSpacing

            ProcessTools {
                Layout.fillWidth: true
                channel: popup.zone
                way: popup.way
                block: popup.block
            }
            Button {
                text: qsTr("Close")
                onClicked: popup.close()
            }
        }
        Loader {
            Layout.fillWidth: true
            Layout.fillHeight: true
            sourceComponent: popup.block.form
        }
    }
}
