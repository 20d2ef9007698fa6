import QtQuick 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The automatic mic mixers: a tab for each, and one for what holds for all.
Item {
    id: page

    readonly property QtObject backend: systemManager.ammManagerBackend
    readonly property int count: backend ? Math.min(backend.numberOfAMMsDriver.value, backend.ammList.length) : 0
    /// The index of an AMM, or -1 for the settings.
    property int wanted: 0
    /// Where others have taken the wanted one away, no other stands in for it.
    readonly property int current: wanted < count ? wanted : -1

    function show(index) {
        wanted = index
    }

    ColumnLayout {
        anchors { fill: parent; margins: Style.panelGap }
        spacing: Style.smallSpacing

        Tabs {
            Layout.fillWidth: true
            tabs: Array.from({ length: page.count }, (none, index) => ({ id: String(index), name: qsTr("AMM %1").arg(index + 1) }))
                  .concat([{ id: "-1", name: qsTr("Settings") }])
            current: String(page.current)
            onChosen: page.show(Number(id))
        }
        Repeater {
            model: page.backend ? [page.backend] : []

            Loader {
                Layout.fillWidth: true
                Layout.fillHeight: true
                sourceComponent: page.current < 0 ? settings : mixer

                Component {
                    id: mixer
                    AMMInputStrips { backend: modelData.ammList[Math.max(0, page.current)]; isNOM: modelData.modeDriver.value }
                }
                Component {
                    id: settings
                    AMMSettings { backend: modelData }
                }
            }
        }
    }
}
