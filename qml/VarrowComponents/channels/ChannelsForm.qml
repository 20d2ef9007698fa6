import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import "qrc:/qml/ZuQml/ZuNet"

/// The channels of one kind: all as strips side by side, or one of them with all that it does.
FocusScope {
    id: page

    required property var channels
    /// What they are called together.
    required property string name
    /// A ChannelColumn.
    required property Component strip
    /// A SelectedChannelForm; without it there are only strips.
    property Component channelView: null
    /// Controls beside the choice of the view.
    property alias tools: toolRow.data
    /// Beside the strips.
    property alias sidePanel: side.sourceComponent
    property string emptyText: ""

    /// The number of the chosen one. It stays while pairs and zones come and go: the nearest channel stands in.
    property int number: 0
    readonly property int current: Math.max(0, channels.filter(channel => channel.channelNumber <= number).length - 1)
    readonly property var nearest: channels.filter(channel => channel.channelNumber <= number).pop()
    /// While there is none it is the last that there was.
    property QtObject channel: null

    enum View { Wide, Narrow, Channel }
    property int view: ChannelsForm.Wide
    readonly property string helpPlace: chosenView.isShown && chosenView.item
                                        ? "blocks.htm#" + chosenView.item.helpAnchor : ""

    function choose(index) {
        number = channels[Math.max(0, Math.min(channels.length - 1, index))].channelNumber
    }
    /// The number of a channel, or { channel: number, block: key }.
    function show(subject) {
        number = subject.channel !== undefined ? subject.channel : subject
        if (!channelView)
            return
        view = ChannelsForm.Channel
        if (chosenView.item && subject.block)
            chosenView.item.blockKey = subject.block
    }

    onNearestChanged: {
        const before = channel
        channel = nearest || channel
        // The right half of a pair is still there.
        if (view !== ChannelsForm.Channel || !before || !nearest || channels.includes(before) || before.isStereoRHS)
            return
        // The choice stays when others add zones again.
        Qt.callLater(choose, channels.indexOf(nearest))
        // Whoever takes the nearest one for it would silence another room.
        if (visible)
            Shell.ask({ title: qsTr("%1 is gone").arg(before.numberedName), sign: "warning", ofUnit: true,
                        text: qsTr("This page now shows %1.").arg(nearest.numberedName) })
        else
            view = ChannelsForm.Wide
    }
    onChannelChanged: {
        if (channel.becameVisible)
            channel.becameVisible(true)
    }
    // The keys of a channel work wherever on the page the keyboard is.
    Keys.forwardTo: chosenView.isShown && chosenView.item ? [chosenView.item] : []

    GridLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        columns: side.item ? 2 : 1
        rowSpacing: Style.smallSpacing
        columnSpacing: Style.panelGap

        RowLayout {
            Layout.columnSpan: parent.columns
            spacing: Style.panelGap

            ChannelBar {
                id: bar
                Layout.fillWidth: true
                channels: page.channels
                current: page.current
                onChosen: page.choose(index)
            }
            Row {
                id: toolRow
                visible: children.length > 0
                spacing: Style.smallSpacing
            }
            Choice {
                asButtons: true
                label: qsTr("View")
                labels: [qsTr("Wide"), qsTr("Narrow")].concat(page.channelView ? [qsTr("Channel")] : [])
                value: page.view
                onActivated: {
                    page.view = value
                    if (focusReason === Qt.MouseFocusReason)
                        views.forceActiveFocus(Qt.MouseFocusReason)
                }
                Keys.onTabPressed: {
                    const strips = stripsViews.itemAt(page.view)
                    event.accepted = strips !== null && strips.item.enterCurrent()
                }
            }
        }
        FocusScope {
            id: views
            Layout.fillWidth: true
            Layout.fillHeight: true
            focus: true

            Repeater {
                id: stripsViews
                model: [ChannelsForm.Wide, ChannelsForm.Narrow]

                KeptView {
                    id: strips

                    readonly property bool isNarrow: modelData === ChannelsForm.Narrow

                    isShown: page.view === modelData
                    sourceComponent: StripsView {
                        channels: page.channels
                        current: page.channel
                        isNarrow: strips.isNarrow
                        strip: page.strip
                        Accessible.name: page.name

                        // By the arrow keys, too, while the mouse rests on the strips.
                        Connections {
                            target: bar
                            function onChosen() { showCurrent() }
                        }
                    }
                }
            }
            KeptView {
                id: chosenView
                isShown: page.view === ChannelsForm.Channel && page.channel !== null && page.channels.length > 0
                sourceComponent: page.channelView
            }
            Connections {
                target: chosenView.item
                function onStepped(channels) { page.choose(page.current + channels) }
            }
            Label {
                anchors.centerIn: parent
                visible: page.channels.length === 0
                text: page.emptyText
                color: Style.secondaryText
            }
        }
        Loader {
            id: side
            Layout.fillHeight: true
            visible: item !== null
            active: page.channel !== null
        }
    }
}
