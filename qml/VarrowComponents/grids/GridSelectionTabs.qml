import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0

/// The picker: shows what a backend's create...Selection returned, and gives that backend the answer.
Dialog {
    id: picker

    property QtObject model: null
    readonly property bool single: model === null || model.isSingleSelectionMode
    /// The choice beside the pages, where several can be chosen.
    property bool topLevelChosen: false
    /// What the pages need to show their names whole.
    property real widestPage: 0

    function open(model) {
        anchors.centerIn = Overlay.overlay
        update(model)
        // The button that ended the last choice would still have the keyboard.
        pages.focus = true
        visible = true
    }
    /// Shows the same choice with what has been added to it. Under hand and keyboard nothing moves.
    function refill(newModel) {
        const cursor = pages.item.cursor, left = x, top = y
        anchors.centerIn = null
        x = left
        y = top
        update(newModel)
        pages.item.cursor = cursor
    }
    function update(newModel) {
        model = newModel
        topLevelChosen = model.topLevelChoiceActive
        widestPage = Math.max(0, ...model.grids.toVarArray().map(widthOf))
        tabs.setCurrentIndex(model.initialTab)
    }

    function widthOf(grid) {
        const names = grid.items.toVarArray().filter(item => item.visible).map(item => letters.advanceWidth(item.text))
        const cell = Math.min(2 * grid.itemWidth, Math.max(grid.itemWidth, ...names.map(name => name + 4 * Style.unit)))
        return grid.columns * Math.ceil(cell) + (single ? 0 : grid.itemHeight) + 3 * Style.unit
    }

    function eachItem(visit) {
        for (let page = 0; page < model.grids.count; ++page) {
            const grid = model.grids.get(page)
            for (let place = 0; place < grid.rows * grid.columns; ++place)
                visit(grid.items.get(place))
        }
    }
    /// What is reported as chosen or changed: its parameters, and whether it is selected now.
    function chosenValues() {
        const values = [], states = []
        function add(selected, before, param1, param2) {
            if (model.isChangedOnlyMode ? selected === before : !selected)
                return
            values.push(param1)
            if (!model.isSingleParamMode)
                values.push(param2)
            states.push(selected)
        }
        if (model.hasTopLevelChoice)
            add(topLevelChosen, model.topLevelChoiceActive, model.topLevelChoiceParam1, model.topLevelChoiceParam2)
        eachItem(item => item && add(item.selected, item.initialSelected, item.param1, item.param2))
        return model.isChangedOnlyMode ? [values, states] : [values]
    }

    /// `name` is the function of the backend that takes the answer; two others may object to it first.
    function answer(name, values) {
        const result = model.resultObject()
        if (!result)
            return close()
        const call = name => result[name](model.gridType, ...values)
        const Name = name[0].toUpperCase() + name.slice(1)

        const fault = model.hasValidation && !single ? call("validate" + Name) : ""
        if (fault !== "")
            return question.ask({ title: qsTr("Nothing was changed"), sign: "warning",
                                  text: fault, accept: qsTr("Close") })

        function deliver() {
            model.itemUpdatesActive = false
            const isOutdated = model.resultObject() && call(name) === false
            close()
            if (isOutdated)
                Shell.ask(Shell.outdated)
        }
        const doubt = model.mayNeedConfirm ? call("shouldConfirm" + Name) : ""
        if (doubt === "")
            return deliver()
        const paragraphs = doubt.trim().split(/\n{2,}/)
        const title = paragraphs[0] === qsTranslate("QObject", "WARNING!") ? paragraphs.shift() : ""
        question.ask({ title, text: paragraphs.join("\n\n"), sign: "warning",
                       accept: qsTr("OK"), reject: qsTr("Cancel"), destructive: true,
                       about: () => model.resultObject() && call("shouldConfirm" + Name), accepted: deliver })
    }
    function choose(param1, param2) {
        answer("gridItemChosen", [param1, param2])
    }
    function confirm() {
        if (!single)
            answer(model.isChangedOnlyMode ? "gridItemsChanged" : "gridItemsChosen", chosenValues())
    }

    // What the model asks for, with room for names, the title and a lone tab, within the window.
    width: Math.min(Math.max(model ? model.width : 0, widestPage,
                             heading.implicitWidth + answers.implicitWidth + Style.largeSpacing) + 2 * padding,
                    Overlay.overlay ? Overlay.overlay.width - 4 * Style.unit : 0)
    height: Math.min((model ? model.height : 0) + (tabs.count === 1 ? tabs.height : 0) + 2 * padding,
                     Overlay.overlay ? Overlay.overlay.height - 4 * Style.unit : 0)
    padding: 3 * Style.unit
    // It stands beside the buttons, and a screen reader takes it for the picker's name.
    title: model ? model.title : ""
    header: null
    footer: null
    // A press beside many choices would lose them.
    closePolicy: single ? Popup.CloseOnEscape | Popup.CloseOnPressOutside : Popup.CloseOnEscape
    onClosed: {
        question.keep(() => false)
        model = null
    }

    FontMetrics {
        id: letters
        font.pixelSize: Style.bodyText
    }
    Connections {
        target: picker.model
        function onUpdateGridItems() {
            const result = picker.model.resultObject()
            if (!result) {
                picker.close()
                // Also lest the click that was meant for it presses what is behind it.
                Shell.ask(Shell.outdated)
            } else if (picker.model.itemUpdatesActive)
                picker.eachItem(item => result.updateGridItem(item, picker.model.gridType))
        }
        function onInitialTabChanged() { tabs.setCurrentIndex(picker.model.initialTab) }
    }

    contentItem: Item {
        Keys.onReturnPressed: picker.confirm()
        Keys.onEnterPressed: picker.confirm()

        RowLayout {
            id: headline
            width: parent.width
            height: Style.touchSize
            spacing: Style.smallSpacing

            Label {
                id: heading
                Layout.fillWidth: true
                Layout.leftMargin: Style.unit
                text: picker.title
                font.pixelSize: Style.valueText
                font.weight: Font.Medium
                elide: Text.ElideRight
            }
            Row {
                id: answers
                spacing: Style.smallSpacing

                Button {
                    visible: picker.model !== null && picker.model.hasTopLevelChoice
                    text: picker.model ? picker.model.topLevelChoice : ""
                    highlighted: picker.topLevelChosen
                    Spoken.role: picker.single ? Accessible.RadioButton : Accessible.CheckBox
                    Spoken.checked: highlighted
                    onClicked: {
                        if (picker.single)
                            picker.choose(picker.model.topLevelChoiceParam1, picker.model.topLevelChoiceParam2)
                        else
                            picker.topLevelChosen = !picker.topLevelChosen
                    }
                }
                Button {
                    text: picker.single ? qsTr("Close") : qsTr("Cancel")
                    onClicked: picker.close()
                }
                Button {
                    visible: !picker.single
                    text: qsTr("OK")
                    highlighted: true
                    onClicked: picker.confirm()
                }
            }
        }
        TabBar {
            id: tabs
            anchors.top: headline.bottom
            width: parent.width
            height: visible ? implicitHeight : 0
            // A lone tab still tells what its numbers mean.
            visible: count > 1 || count === 1 && itemAt(0).text !== ""

            Repeater {
                model: picker.model ? picker.model.grids : null
                TabButton {
                    text: qtObject.title
                    width: tabs.count > 1 ? tabs.width / tabs.count : implicitWidth
                    horizontalPadding: Style.unit
                }
            }
        }
        Loader {
            id: pages
            anchors.top: tabs.bottom
            anchors.topMargin: Style.unit
            anchors.bottom: info.top
            width: parent.width
            focus: true
            // With nothing to choose the keyboard has only the buttons.
            active: picker.model !== null && picker.model.grids.count > 0
            sourceComponent: GridSelection {
                grid: picker.model ? picker.model.grids.get(tabs.currentIndex) : null
                single: picker.single
                focus: true
                onChosen: picker.choose(item.param1, item.param2)
            }
        }
        Label {
            id: info
            anchors.bottom: parent.bottom
            width: parent.width
            // Two lines: an output can be unavailable, and taken too.
            height: Style.touchSize - Style.unit
            leftPadding: Style.unit
            text: pages.item ? pages.item.info : ""
            color: Style.secondaryText
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
    }

    AskPopup { id: question }
}
