import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"
import "qrc:/qml/ZuQml/Units.js" as Units

/// The presets, of this unit and others, that a preset recalls in turn. Each change goes to the unit at once.
PageDialog {
    id: dialog

    property QtObject presets
    property QtObject preset

    readonly property QtObject form: presets.embeddedRecallBackend
    readonly property string unitName: form.unitNames[form.currentIndex]
    readonly property bool isCustom: form.currentIndex === 1
    readonly property bool hasAddress: systemManager.isIPAddressValid(address.text.trim())

    function refuse(text) {
        Shell.ask({ text: text, title: qsTr("Not added"), sign: "warning" })
    }
    function applyAddress() {
        form.customIpAddress = address.text
        form.newUnitSelected(1)
    }
    function add() {
        form.customIpAddress = address.text
        if (form.unitNameConflict(unitName))
            refuse(qsTr("Unit name conflict - Please alter Unit name"))
        else if (isCustom && form.customAddressIsThisUnit())
            refuse(qsTr("Custom Address is this unit - Please use 'This Zem' option instead"))
        else
            form.checkForLoops(preset.sceneNumber, unitName)
    }

    width: 160 * Style.unit
    showsChannels: false
    helpPlace: "presets.htm#embedded"
    title: qsTr("Embedded Recalls for ") + (preset.name || qsTr("Preset ") + (preset.sceneNumber + 1))
    acceptText: qsTr("Close")
    rejectText: ""
    // Or what is being added would be lost.
    acceptable: !form.searching
    onAboutToShow: {
        form.initialise()
        form.setHostScene(preset.sceneNumber)
        address.text = form.customIpAddress
    }
    onClosed: form.close()
    leftOfButtons: LockNote { preset: dialog.preset }

    Connections {
        target: dialog.form
        function onFetchFailed() { dialog.close() }
        function onLoopsChecked(status, missingUnit) {
            if (status === EmbeddedRecall.LS_NO_LOOP)
                return dialog.form.storeEmbeddedRecall(dialog.preset.sceneNumber, dialog.unitName)
            dialog.refuse({
                [EmbeddedRecall.LS_WARNING]: qsTr("Embedded Recall Loop Warning\n- Not All Units Could Be Reached") + "\n\n" +
                                             qsTr("%1 does not answer. Remove recalls of units that are gone or renamed.").arg(missingUnit),
                [EmbeddedRecall.LS_LOOP_DETECTED]: qsTr("Embedded Recall - Loop Detected"),
                [EmbeddedRecall.LS_ERROR]: qsTr("Embedded Recall - Error searching for recall loops")
            }[status])
        }
    }
    GridLayout {
        width: parent.width
        // What is being checked is what will be added.
        enabled: !dialog.form.searching && !dialog.preset.locked
        columns: 4
        columnSpacing: Style.smallSpacing
        rowSpacing: 0

        Column {
            Layout.fillWidth: true

            Label {
                height: 4 * Style.unit
                text: qsTr("Unit name")
                font.pixelSize: Style.smallText
                color: Style.secondaryText
                verticalAlignment: Text.AlignBottom
            }
            Choice {
                width: parent.width
                label: qsTr("Unit name")
                labels: dialog.form.unitNames
                value: dialog.form.currentIndex
                onActivated: dialog.form.newUnitSelected(value)
            }
        }
        ValueField {
            label: qsTr("Preset")
            driver: dialog.form.sceneNumberDriver
        }
        ValueField {
            label: qsTr("Delay")
            driver: dialog.form.delayControlDriver
            format: "m:s"
        }
        Button {
            Layout.alignment: Qt.AlignBottom
            Layout.preferredWidth: 20 * Style.unit
            text: qsTr("Add")
            enabled: !dialog.isCustom || dialog.hasAddress
            onClicked: dialog.add()
            // Or a double click would add it twice.
            onDoubleClicked: { }
        }
        Item { implicitHeight: 1 }
        Label {
            Layout.columnSpan: 3
            Layout.preferredHeight: 5 * Style.unit
            text: dialog.form.selectedSceneName
        }
        TextEntry {
            id: address
            Layout.fillWidth: true
            visible: dialog.isCustom
            label: qsTr("IP address")
            error: text === "" || dialog.hasAddress ? "" : qsTr("Four numbers, such as 10.0.0.20.")
            Keys.onReturnPressed: dialog.applyAddress()
            Keys.onEnterPressed: dialog.applyAddress()
        }
        Button {
            Layout.columnSpan: 3
            Layout.topMargin: Style.unit
            visible: dialog.isCustom
            enabled: dialog.hasAddress
            text: qsTr("Apply IP Address")
            onClicked: dialog.applyAddress()
        }
    }
    ProgressBar {
        width: parent.width
        opacity: dialog.form.searching ? 1 : 0
        indeterminate: dialog.form.searching
        Accessible.name: qsTr("Looking for loops")
    }
    Rectangle {
        width: parent.width
        height: 5.5 * Style.touchSize
        radius: Style.radius
        color: Style.well

        Label {
            anchors.centerIn: parent
            visible: list.count === 0 && !dialog.form.reading
            text: qsTr("Choose a preset above and add it.")
            color: Style.secondaryText
        }
        ListView {
            id: list
            anchors.fill: parent
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            model: dialog.form.embeddedRecalls
            ScrollBar.vertical: ScrollBar { }

            delegate: RowLayout {
                width: list.width - Style.panelGap

                Label {
                    id: line
                    Layout.fillWidth: true
                    Layout.leftMargin: Style.panelGap
                    text: [model.unitName, model.sceneName, Units.texts(null, "m:s", model.delayTime, 0)[0]].join(" - ")
                }
                Button {
                    flat: true
                    text: qsTr("Remove")
                    // While one is being added, too: the keyboard comes here from there.
                    enabled: !dialog.form.reading && !dialog.form.searching && !dialog.preset.locked
                    Accessible.description: line.text
                    onClicked: dialog.form.deleteEmbeddedRecall(dialog.preset.sceneNumber, index)
                }
            }
        }
    }
}
