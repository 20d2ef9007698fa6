import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import QtQuick.Window 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// The unit's presets, and all that can be done with the chosen one.
FocusScope {
    id: page

    readonly property QtObject presets: systemManager.sceneManager
    readonly property QtObject preset: presets.sceneBackends.get(Math.max(0, list.currentIndex))
    readonly property string label: (preset.sceneNumber + 1) + (preset.name === "" ? "" : ": " + preset.name)
    readonly property int presetsPerRange: 50
    /// The chosen preset's, until it is stored. Whoever has just typed a name may believe that the place is free.
    property string formerName

    /// A scene's number.
    function show(scene) {
        choose(scene)
        list.positionViewAtIndex(scene, GridView.Center)
    }
    function choose(scene) {
        // A name that is being typed goes to its own preset first.
        list.forceActiveFocus(Qt.MouseFocusReason)
        list.currentIndex = scene
    }
    /// Where another page would have the keyboard itself.
    function enterList() {
        if (activeFocus && !Scrolling.controlOf(Window.activeFocusItem))
            list.forceActiveFocus()
    }
    function mayReplace(present, typed, known) {
        return Shell.mayReplace(present, typed, known, qsTr("preset %1").arg(preset.sceneNumber + 1))
    }
    function rename(name, before) {
        // The unit itself names one that is stored without a name.
        if (!mayReplace(preset.name, name, ["", before, "Preset " + (preset.sceneNumber + 1)]))
            return
        formerName = formerName || preset.name
        preset.name = name
    }
    function describe(text, before) {
        if (mayReplace(preset.description, text, ["", before]))
            preset.description = text
    }
    function recall() {
        if (preset.hasData)
            preset.recall()
    }
    function undo() {
        const undoRecall = () => {
            presets.undoRecall()
            list.forceActiveFocus()
            // Now perhaps in rooms that the recalled preset had kept silent.
            if (systemManager.audioPlaybackBackend.currentlyPlayingCount > 0)
                Shell.tell(qsTr("A track still plays. Stop it under Playback."), "warning")
        }
        if (presets.isRecallFresh())
            return undoRecall()
        const last = presets.sceneNameBackend.sceneLabelForIndex(presets.sceneToUndo())
        Shell.ask({ title: qsTr("Undo the recall of %1?").arg(last),
                    text: qsTr("All that anybody has changed since is lost."),
                    accept: qsTr("Undo Recall"), reject: qsTr("Cancel"), destructive: true,
                    about: presets.recalls, accepted: undoRecall })
    }
    function store() {
        const scene = preset.sceneNumber
        if (!preset.hasData)
            return presets.storeScene(scene)
        Shell.ask({ title: qsTr("Overwrite preset %1?").arg(label),
                    text: ["", preset.name].includes(formerName) ? "" : qsTr("It was %1 until now.").arg(formerName),
                    accept: qsTr("Overwrite"), reject: qsTr("Cancel"), destructive: true,
                    about: () => label + presets.recalls(), accepted: () => presets.storeScene(scene) })
    }
    function remove() {
        const scene = preset.sceneNumber
        Shell.ask({ title: qsTr("Delete preset %1?").arg(label),
                    text: qsTr("Events, keys and presets that recall it then find nothing."),
                    accept: qsTr("Delete"), reject: qsTr("Cancel"), destructive: true, about: () => label,
                    accepted: () => {
                        presets.deleteScene(scene)
                        list.forceActiveFocus()
                    } })
    }
    /// A dialog is made for one preset, and goes when it is closed.
    function openDialog(kind) {
        const dialog = kind.createObject(page, { presets: presets, preset: preset })
        dialog.closed.connect(() => dialog.destroy())
        dialog.open()
    }

    // Opens the dialog of one thing about the preset, and says how that stands.
    component Detail: ItemDelegate {
        id: detail

        property string status
        property bool isSet
        property bool isAmiss: false

        Layout.fillWidth: true
        Layout.leftMargin: -horizontalPadding
        Layout.rightMargin: -horizontalPadding
        horizontalPadding: 2 * Style.unit
        focusPolicy: Qt.StrongFocus
        Accessible.description: status
        Keys.onReturnPressed: clicked()
        Keys.onEnterPressed: clicked()

        contentItem: RowLayout {
            spacing: Style.smallSpacing
            opacity: detail.enabled ? 1 : 0.5

            Icon {
                name: detail.icon.name
                color: detail.isAmiss ? Style.warning : detail.isSet ? Style.accent : Style.secondaryText
            }
            Label { Layout.fillWidth: true; text: detail.text; color: Style.text }
            Label { text: detail.status; color: detail.isSet ? Style.text : Style.secondaryText }
            Icon { name: "right"; color: Style.secondaryText }
        }
        FocusRing { target: detail; anchors.margins: 0 }
    }

    focus: true
    onVisibleChanged: Qt.callLater(enterList)
    Component.onCompleted: {
        if (presets.lastSceneNumberRecalled >= list.count)
            return
        list.currentIndex = presets.lastSceneNumberRecalled
        list.positionViewAtIndex(list.currentIndex, GridView.Center)
    }

    Component { id: scopeDialog; CombinedSafesFilters { } }
    Component { id: messagesDialog; PresetMessages { } }
    Component { id: trackDialog; PresetPlayback { } }
    Component { id: recallsDialog; EmbeddedRecallPopup { } }
    Connections {
        target: page.presets
        function onSceneStored(scene) {
            page.formerName = ""
            Shell.tell(qsTr("Preset %1 is stored.").arg(scene + 1), "check")
        }
        function onScopeCopied() { Shell.tell(qsTr("The recall scope is copied."), "check") }
    }

    RowLayout {
        anchors.fill: parent
        anchors.margins: Style.panelGap
        spacing: Style.panelGap

        Panel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            padding: Style.unit
            focus: true

            Row {
                id: ranges

                /// That of the preset in the middle of the view.
                readonly property int shown: Math.floor((list.contentY - list.originY + list.height / 2) / list.cellHeight)
                                             * list.columns / page.presetsPerRange

                width: parent.width

                Repeater {
                    model: list.count / page.presetsPerRange

                    TabButton {
                        readonly property int first: index * page.presetsPerRange
                        readonly property string range: (first + 1) + "-" + (first + page.presetsPerRange)

                        width: Math.min(20 * Style.unit, Math.floor(ranges.width * page.presetsPerRange / list.count))
                        horizontalPadding: 0
                        text: width < 16 * Style.unit ? first + 1 : range
                        Accessible.name: range
                        font.pixelSize: Style.smallText
                        focusPolicy: checked || activeFocus ? Qt.TabFocus : Qt.NoFocus
                        checkable: false
                        checked: index === ranges.shown
                        onClicked: list.positionViewAtIndex(first, GridView.Beginning)
                    }
                }
            }
            GridView {
                id: list

                readonly property real room: width - 3 * Style.unit
                readonly property int columns: Math.max(1, Math.min(3, Math.floor(room / (105 * Style.unit))))

                anchors.fill: parent
                anchors.topMargin: ranges.height + Style.unit
                cellWidth: Math.floor(room / columns)
                cellHeight: 11 * Style.unit
                cacheBuffer: 0
                clip: true
                focus: true
                activeFocusOnTab: true
                boundsBehavior: Flickable.StopAtBounds
                highlightFollowsCurrentItem: false
                model: page.presets.sceneBackends
                onCurrentIndexChanged: page.formerName = ""
                ScrollBar.vertical: ScrollBar { }
                Accessible.role: Accessible.List
                Accessible.name: qsTr("All presets")
                Keys.onPressed: {
                    const onePage = columns * Math.floor(height / cellHeight)
                    const steps = { [Qt.Key_Left]: -1, [Qt.Key_Right]: 1, [Qt.Key_Up]: -columns, [Qt.Key_Down]: columns,
                                    [Qt.Key_PageUp]: -onePage, [Qt.Key_PageDown]: onePage,
                                    [Qt.Key_Home]: -count, [Qt.Key_End]: count }[event.key]
                    if (steps) {
                        page.choose(Math.max(0, Math.min(count - 1, currentIndex + steps)))
                        positionViewAtIndex(currentIndex, GridView.Contain)
                    } else if (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                        page.recall()
                    else
                        return
                    event.accepted = true
                }

                delegate: PresetRow {
                    id: entry

                    width: list.cellWidth
                    height: list.cellHeight
                    preset: qtObject
                    wasRecalledLast: preset.hasData && index === page.presets.lastSceneNumberRecalled
                    highlighted: GridView.isCurrentItem
                    onClicked: page.choose(index)
                    onDoubleClicked: page.openDialog(scopeDialog)

                    FocusRing {
                        target: list
                        anchors.margins: 1
                        visible: list.activeFocus && entry.highlighted
                    }
                }
            }
        }
        Flickable {
            id: about
            Layout.fillHeight: true
            Layout.preferredWidth: Math.min(110 * Style.unit, 0.38 * page.width)
            contentHeight: details.height
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            ScrollBar.vertical: ScrollBar { }

            ColumnLayout {
                id: details
                width: about.width
                height: Math.max(about.height, implicitHeight)
                spacing: Style.panelGap

                Panel {
                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    title: qsTr("Preset %1").arg(page.preset.sceneNumber + 1)
                    tools: CheckBox {
                        text: qsTr("Locked")
                        checked: page.preset.locked
                        nextCheckState: () => checkState
                        onClicked: page.preset.locked = !checked
                    }

                    ColumnLayout {
                        anchors.fill: parent
                        spacing: 0

                        TextEntry {
                            Layout.fillWidth: true
                            enabled: !page.preset.locked
                            label: qsTr("Name")
                            kept: page.preset.name
                            limits: Texts.presetName
                            onFinished: page.rename(text, keptBefore)
                        }
                        Label {
                            Layout.topMargin: Style.unit
                            Layout.bottomMargin: Style.unit
                            text: qsTr("Description")
                            font.pixelSize: Style.smallText
                            color: description.enabled ? Style.secondaryText : Style.disabledText
                        }
                        Flickable {
                            Layout.fillWidth: true
                            Layout.fillHeight: true
                            Layout.preferredHeight: 12 * Style.unit
                            Layout.maximumHeight: 32 * Style.unit
                            boundsBehavior: Flickable.StopAtBounds
                            clip: true

                            TextArea.flickable: TextArea {
                                id: description

                                // As in a TextEntry.
                                readonly property string kept: page.preset.description
                                property string keptBefore
                                property bool isEdited: false

                                function send() {
                                    page.describe(text, keptBefore)
                                    isEdited = false
                                    text = kept
                                }

                                /// The last key was Redo.
                                property bool redoes: false

                                /// What does not fit goes from the end of what was just typed. Undo and redo pass over that.
                                function cut() {
                                    const behind = text.slice(cursorPosition)
                                    const end = Texts.presetDescription.kept(behind + text.slice(0, cursorPosition)).length - behind.length
                                    if (end === cursorPosition)
                                        return
                                    if (!canRedo)
                                        remove(end, cursorPosition)
                                    else if (redoes)
                                        redo()
                                    else
                                        undo()
                                }

                                enabled: !page.preset.locked
                                Accessible.name: qsTr("Description")
                                onEditingFinished: send()
                                onKeptChanged: {
                                    if (!isEdited)
                                        text = kept
                                }
                                onTextChanged: {
                                    if (!isEdited)
                                        keptBefore = kept
                                    isEdited = text !== kept
                                    Qt.callLater(cut)
                                }
                                Keys.onPressed: {
                                    redoes = event.matches(StandardKey.Redo)
                                    event.accepted = false
                                }
                                Keys.onEscapePressed: text = kept
                                Keys.onReturnPressed: send()
                                Keys.onEnterPressed: send()
                                Keys.onTabPressed: nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
                                Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)
                            }
                        }
                        GridLayout {
                            Layout.topMargin: Style.smallSpacing
                            Layout.bottomMargin: Style.unit
                            Layout.fillHeight: false
                            columns: 2
                            rowSpacing: 0
                            columnSpacing: Style.smallSpacing

                            component Act: Button {
                                Layout.fillWidth: true
                                Layout.preferredWidth: 1
                                // Or a double click would store a preset and ask whether to overwrite it.
                                onDoubleClicked: { }
                            }

                            Act {
                                Layout.preferredHeight: (page.height < 144 * Style.unit ? 10 : 14) * Style.unit
                                text: qsTr("Recall")
                                font.pixelSize: Style.valueText
                                highlighted: enabled
                                enabled: page.preset.hasData
                                // Who can't see the list hears there that the unit has done it.
                                Accessible.description: list.currentItem && list.currentItem.wasRecalledLast
                                                        ? qsTr("last recalled") : ""
                                onClicked: {
                                    // The next preset is an arrow and Enter away.
                                    if (focusReason === Qt.MouseFocusReason)
                                        list.forceActiveFocus(Qt.MouseFocusReason)
                                    page.recall()
                                }
                            }
                            Act {
                                Layout.preferredHeight: (page.height < 144 * Style.unit ? 10 : 14) * Style.unit
                                text: qsTr("Undo Recall")
                                enabled: page.presets.canUndoRecall
                                // Or it would have the keyboard again as soon as others recall.
                                onEnabledChanged: focus = false
                                onClicked: page.undo()
                            }
                            Act {
                                text: qsTr("Store Preset")
                                enabled: !page.preset.locked
                                onClicked: page.store()
                            }
                            Act {
                                text: qsTr("Delete Preset")
                                enabled: !page.preset.locked && (page.preset.hasData || !page.preset.hasAllFiltersSet
                                                                 || page.preset.name + page.preset.description !== "")
                                onClicked: page.remove()
                            }
                        }
                        Detail {
                            text: qsTr("Recall Scope")
                            icon.name: "scope"
                            isSet: !page.preset.hasAllFiltersSet
                            status: isSet ? qsTr("limited") : qsTr("everything")
                            onClicked: page.openDialog(scopeDialog)
                        }
                        Detail {
                            text: qsTr("External control")
                            icon.name: "send"
                            isSet: page.preset.hasExternalControl
                            status: isSet ? qsTr("sends a message") : qsTr("none")
                            onClicked: page.openDialog(messagesDialog)
                        }
                        Detail {
                            text: qsTr("Track")
                            icon.name: "playback"
                            isSet: page.preset.hasTrackPlayback
                            isAmiss: page.preset.lacksTrack
                            status: isAmiss ? qsTr("is missing") : isSet ? qsTr("plays one") : qsTr("none")
                            onClicked: page.openDialog(trackDialog)
                        }
                        Detail {
                            text: qsTr("Embedded recalls")
                            icon.name: "chain"
                            isSet: page.preset.hasEmbeddedRecall
                            status: isSet ? qsTr("recalls others") : qsTr("none")
                            onClicked: page.openDialog(recallsDialog)
                        }
                        Item { Layout.fillHeight: true; Layout.maximumHeight: Math.max(0, parent.height - 115 * Style.unit) }
                    }
                }
                Panel {
                    Layout.fillWidth: true
                    verticalPadding: Style.unit
                    topPadding: Style.unit

                    ColumnLayout {
                        width: parent.width
                        spacing: 0

                        RowLayout {
                            spacing: Style.smallSpacing

                            Label { text: qsTr("Unit startup preset:") }
                            Button {
                                readonly property int scene: page.presets.powerUpSceneNumber

                                Layout.fillWidth: true
                                text: scene < 0 ? qsTr("None")
                                    : page.presets.sceneBackends.get(scene).hasData ? page.presets.sceneNameBackend.sceneLabelForIndex(scene)
                                    : qsTr("%1 (empty)").arg(scene + 1)
                                Accessible.name: qsTr("Unit startup preset")
                                Accessible.description: text
                                onClicked: Shell.pick(page.presets.createUnitStartupSceneGridSelection())
                            }
                        }
                        CheckBox {
                            text: qsTr("Track Embedded Recalls")
                            checked: page.presets.trackEmbeddedRecallsOption
                            ToolTip.visible: hovered
                            ToolTip.text: qsTr("A preset that another one recalls counts as the last preset.")
                            onToggled: page.presets.trackEmbeddedRecallsOption = checked
                        }
                    }
                }
            }
        }
    }
}
