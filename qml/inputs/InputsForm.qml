import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The inputs: all as strips side by side, or one of them with all that it does.
FocusScope {
    id: page

    readonly property var channels: systemManager.inputChannelBackendsNoRHS
    /// The number of the chosen one. It stays while pairs come and go.
    property int number: 0
    readonly property int current: Math.max(0, channels.filter(channel => channel.channelNumber <= number).length - 1)

    enum View { Wide, Narrow, Channel }
    property int view: InputsForm.Wide

    function choose(index) {
        number = channels[Math.max(0, Math.min(channels.length - 1, index))].channelNumber
    }
    function show(channel) {
        number = channel
        view = InputsForm.Channel
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.smallSpacing

        RowLayout {
            spacing: Style.panelGap

            ChannelBar {
                Layout.fillWidth: true
                channels: page.channels
                current: page.current
                onChosen: page.choose(index)
            }
            Choice {
                asButtons: true
                label: qsTr("View")
                labels: [qsTr("Wide"), qsTr("Narrow"), qsTr("Channel")]
                value: page.view
                onActivated: page.view = value
            }
        }
        Loader {
            Layout.fillWidth: true
            Layout.fillHeight: true
            focus: true
            active: page.channels.length > 0
            sourceComponent: page.view === InputsForm.Channel ? channelView : strips
        }
    }

    Component {
        id: strips
        ListView {
            id: list

            readonly property int narrowWidth: Math.floor(width / count)

            orientation: ListView.Horizontal
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            highlightMoveDuration: 0
            cacheBuffer: 0
            reuseItems: true
            model: page.channels
            currentIndex: page.current
            ScrollBar.horizontal: ScrollBar { id: scrollBar }
            Accessible.role: Accessible.List
            Accessible.name: qsTr("Inputs")

            delegate: InputStrip {
                width: page.view === InputsForm.Wide ? 26 * Style.unit
                     : Math.max(7 * Style.unit, Math.min(14 * Style.unit, list.narrowWidth))
                height: list.height - (scrollBar.size < 1 ? 3 * Style.unit : 0)
                channel: modelData
                isCurrent: ListView.isCurrentItem
                onOpened: page.show(channel.channelNumber)
            }
            WheelHandler {
                onWheel: list.contentX = Math.max(0, Math.min(list.contentWidth - list.width,
                                                              list.contentX - event.angleDelta.y))
            }
        }
    }
    Component {
        id: channelView
        SelectedInputForm {
            focus: true
            channel: page.channels[page.current]
            onStepped: page.choose(page.current + channels)
        }
    }
}
