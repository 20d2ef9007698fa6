import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The sources of a zone, of which one is heard. The one that is chosen in the list is only edited by that.
ColumnLayout {
    id: form

    required property QtObject selector

    readonly property int count: selector.sourcesList.count

    function content() {
        return selector.sourcesList.toVarArray().map(source => source.name + source.channelName).join("\n")
    }

    spacing: Style.smallSpacing
    // The active one: its settings say when it is silent.
    onSelectorChanged: list.choose(selector.currentSource < selector.sourcesList.count ? selector.currentSource : 0)

    RowLayout {
        Layout.maximumWidth: Style.formWidth
        spacing: Style.panelGap

        Label { text: qsTr("Source Fade In: "); color: Style.secondaryText }
        ValueField { Accessible.name: qsTr("Fade in"); format: "s20"; implicitWidth: 18 * Style.unit; driver: form.selector.onFadeTimeDriver }
        Label { text: qsTr("Source Fade Out: "); color: Style.secondaryText }
        ValueField { Accessible.name: qsTr("Fade out"); format: "s20"; implicitWidth: 18 * Style.unit; driver: form.selector.offFadeTimeDriver }
        Item { Layout.fillWidth: true }
        Label { visible: current.visible; text: qsTr("Current Active Source: "); color: Style.secondaryText }
        Choice {
            id: current
            Layout.preferredWidth: 18 * Style.unit
            visible: form.count > 0
            label: qsTr("Current source")
            labels: Array.from({ length: form.count }, (none, place) => String(place + 1))
            value: form.selector.currentSource
            onActivated: form.selector.setCurrentSource(value)
        }
    }
    RowLayout {
        Layout.maximumWidth: Style.formWidth
        spacing: Style.panelGap

        ColumnLayout {
            spacing: form.spacing

            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                title: qsTr("Sources / Presets")

                ListView {
                    id: list

                    /// The chosen place stays with its source while another program changes the list. -1 once that has
                    /// gone: whoever is about to remove it, too, would lose the next one.
                    property int chosen: 0
                    property string chosenChannel: ""
                    property QtObject source: null

                    function channelOf(source) {
                        return source ? [source.isInputChannel, source.isGroupChannel, source.channel].join() : ""
                    }
                    function choose(place) {
                        chosen = place
                        source = form.selector.sourcesList.get(place)
                        if (place >= 0)
                            chosenChannel = channelOf(source)
                    }
                    function follow() {
                        // The model's count is still the old one, and "All Off" may be there twice.
                        const channels = model.toVarArray().map(channelOf)
                        choose(channels[chosen] === chosenChannel ? chosen
                             : chosenChannel === "" || channels.length === 0 ? 0 : channels.indexOf(chosenChannel))
                    }

                    anchors.fill: parent
                    model: form.selector.sourcesList
                    // When others change the list, the keyboard goes to no other source.
                    currentIndex: -1
                    keyNavigationEnabled: false
                    clip: true
                    boundsBehavior: Flickable.StopAtBounds
                    // Tab goes through the rows as they were made, and one that is made anew would come last.
                    cacheBuffer: form.selector.mostSources * Style.touchSize
                    ScrollBar.vertical: ScrollBar { }

                    Connections {
                        target: list.model
                        function onRowsInserted() { list.follow() }
                        // Others' changes take sources out and put them in again: nobody who types its name loses the place.
                        function onRowsRemoved() { Qt.callLater(list.follow) }
                        function onRowsMoved() { list.choose(list.chosen) }
                    }
                    Connections {
                        target: list.source
                        function onChannelChanged() { list.choose(list.chosen) }
                    }
                    delegate: ItemDelegate {
                        function step(by) {
                            const next = list.itemAtIndex(index + by)
                            if (!next)
                                return
                            next.forceActiveFocus(Qt.TabFocusReason)
                            next.clicked()
                        }

                        width: list.width
                        leftPadding: 8 * Style.unit
                        rightPadding: select.width + Style.panelGap
                        text: (index + 1) + ": " + model.name
                        highlighted: index === list.chosen
                        focusPolicy: Qt.StrongFocus
                        onClicked: list.choose(index)
                        Keys.onUpPressed: step(-1)
                        Keys.onDownPressed: step(1)
                        Keys.onReturnPressed: clicked()
                        Keys.onEnterPressed: clicked()

                        FocusRing {
                            // The list would cut one that lies outside.
                            anchors.margins: 0
                            radius: Style.radius
                        }
                        Rectangle {
                            x: 2 * Style.unit
                            anchors.verticalCenter: parent.verticalCenter
                            width: 4 * Style.unit
                            height: width
                            radius: Style.radius
                            color: systemManager.colourForIndex(qtObject.colourIndex)
                        }
                        SourceButton {
                            id: select
                            anchors { right: parent.right; rightMargin: 2 * Style.unit }
                            width: 18 * Style.unit
                            selector: form.selector
                            source: qtObject
                            place: index
                            text: highlighted ? qsTr("Active") : qsTr("Activate")
                            Accessible.name: qsTr("Activate %1").arg(parent.text)
                            // The source's settings say when it is silent.
                            onClicked: list.choose(index)
                        }
                    }
                }
                Remark {
                    anchors.centerIn: parent
                    visible: form.count === 0
                    text: qsTr("No sources: the zone plays its mix")
                    horizontalAlignment: Text.AlignHCenter
                }
            }
            Remark {
                Layout.fillWidth: true
                visible: form.count >= form.selector.mostSources
                text: qsTr("A selector has at most %1 sources.").arg(form.count)
            }
            RowLayout {
                spacing: Style.smallSpacing

                Button {
                    enabled: form.count < form.selector.mostSources
                    text: qsTr("Add Sources")
                    onClicked: Shell.pick(form.selector.createAddSourcesGridSelection())
                }
                Button {
                    enabled: form.count < form.selector.mostSources
                    text: qsTr("Add Presets")
                    onClicked: Shell.pick(form.selector.createAddPresetsGridSelection())
                }
                Item { Layout.fillWidth: true }
                Button {
                    enabled: form.count > 0
                    text: qsTr("Remove all...")
                    onClicked: Shell.ask({ title: qsTr("Remove all sources of this zone?"),
                                           accept: qsTr("Remove"), reject: qsTr("Cancel"), destructive: true, about: form.content,
                                           accepted: form.selector.resetAll })
                }
            }
        }
        SourceSelectorSettings {
            Layout.fillHeight: true
            visible: form.count > 0
            selector: form.selector
            source: list.source
            place: list.chosen
            onMoved: {
                list.choose(to)
                list.positionViewAtIndex(to, ListView.Contain)
            }
        }
    }
}
