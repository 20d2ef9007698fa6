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

    // The keys of a channel work wherever on the page the keyboard is.
    Keys.forwardTo: channelView.isShown && channelView.item ? [channelView.item] : []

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
                onActivated: {
                    page.view = value
                    if (focusReason === Qt.MouseFocusReason)
                        views.forceActiveFocus(Qt.MouseFocusReason)
                }
            }
        }
        FocusScope {
            id: views
            Layout.fillWidth: true
            Layout.fillHeight: true
            focus: true

            Repeater {
                model: [InputsForm.Wide, InputsForm.Narrow]

                KeptView {
                    id: strips

                    readonly property bool isNarrow: modelData === InputsForm.Narrow

                    isShown: page.view === modelData
                    sourceComponent: StripsView {
                        channels: page.channels
                        current: page.current
                        isNarrow: strips.isNarrow
                        Accessible.name: qsTr("Inputs")
                        strip: InputStrip {
                            channel: parent.channel
                            isCurrent: parent.isCurrent
                            onOpened: page.show(channel.channelNumber)
                        }
                    }
                }
            }
            KeptView {
                id: channelView
                isShown: page.view === InputsForm.Channel
                sourceComponent: SelectedInputForm {
                    focus: true
                    channel: page.channels[page.current]
                    onStepped: page.choose(page.current + channels)
                }
            }
        }
    }
}
