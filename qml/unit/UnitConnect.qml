import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// Units to choose from, and the login to one of them. Without a unit the program runs one itself.
FocusScope {
    id: page

    focus: true

    property var units: []
    /// The row that was chosen by hand, as it is now, and the name or address by which it was chosen.
    property var chosen: null
    property string chosenBy: ""
    property Item pressed: null
    property alias unit: unitEntry.text
    property alias user: userEntry.text
    readonly property int place: units.findIndex(entry => entry.target === unit)
    /// What to connect to, whether it is in the list or not.
    readonly property string target: meant(unit)
    readonly property bool isWrongAddress: systemManager.isMeantAsIPAddress(target) && !systemManager.isIPAddressValid(target)
    readonly property bool isSharedName: isShared(target)
    readonly property bool mayConnect: target !== "" && !isWrongAddress && !isSharedName

    signal connecting()

    /// What was pasted often has a blank behind it, and a unit is found only by the capitals that its name has.
    function meant(typed) {
        if (units.some(entry => entry.target === typed))
            return typed
        const name = typed.trim()
        const alike = units.map(entry => entry.name).filter(other => other.toLowerCase() === name.toLowerCase())
        return new Set(alike).size === 1 ? alike[0] : name
    }
    /// A name alone does not say which unit is meant.
    function isShared(name) {
        return units.some(entry => entry.name === name && entry.target !== name)
    }
    function listed() {
        const row = (heading, unit) => ({
            heading: heading, name: unit.unitName, id: unit.address, target: unit.target, type: unit.unitTypeString,
            address: unit.target === unit.address ? unit.address : "", version: "V" + unit.version, isHere: true,
            isOld: unit.requiresUpdate && !unit.isLaterVersionThanMe,
            note: unit.isLaterVersionThanMe ? qsTr("newer than this program")
                : unit.requiresUpdate ? qsTr("needs an update") : ""
        })
        const missing = name => ({
            heading: qsTr("Recent"), name: name, id: "", target: name, type: "", address: "", version: "",
            isHere: false, isOld: false, note: qsTr("not seen")
        })
        const seen = systemManager.availableRecentUnits.toVarArray()
        // The one that was used last comes first, seen or not: so a unit that appears moves no other.
        const recent = systemManager.lastConnectedUnits.map(name => {
            const units = seen.filter(unit => unit.unitName === name)
            return units.length === 0 ? missing(name) : units.map(unit => row(qsTr("Recent"), unit))
        })
        const others = systemManager.availableUnitsExcludingRecent.toVarArray()
        return [].concat(...recent, others.map(unit => row(qsTr("Other units on this network"), unit)))
    }
    /// Units come and go by rows, so that those that stay keep their place. Nothing moves under a finger.
    function follow() {
        if (pressed)
            return
        const isSame = (row, unit) => row.heading === unit.heading && row.name === unit.name
                                      && (row.id === unit.id || row.id === "" || unit.id === "")
        units = listed()
        units.forEach((unit, place) => {
            let old = place
            while (old < rows.count && !isSame(rows.get(old), unit))
                ++old
            if (old === rows.count)
                return rows.insert(place, unit)
            if (old > place)
                rows.remove(place, old - place)
            rows.set(place, unit)
        })
        if (rows.count > units.length)
            rows.remove(units.length, rows.count - units.length)
        // Who chose a row means that unit, whoever else has its name now. Its address may have changed, too, but not that of
        // one that was chosen by it. A unit with a new address is listed with the old one, too, for some seconds.
        const present = chosen && unit === chosen.target
                        && units.find(other => other.name === chosen.name
                                       && (other.id === chosen.id || other.target === chosenBy))
        if (present)
            mean(present)
    }
    function choose(row) {
        chosenBy = row.target
        mean(row)
    }
    function mean(row) {
        chosen = row
        unit = row.target
    }
    function connect() {
        if (!mayConnect)
            return
        // If the login is refused, that is where one goes on.
        passwordEntry.forceActiveFocus()
        unit = target
        connecting()
        systemManager.connectToUnit(unit, user, passwordEntry.text)
        passwordEntry.text = ""
    }

    Connections {
        target: systemManager
        function onAvailableUnitsChanged() { page.follow() }
    }

    FirmwareUpdate {
        id: firmwareUpdate
        unit: page.meant(firmwareUpdate.typed)
        isSharedName: page.isShared(firmwareUpdate.unit)
    }

    RowLayout {
        x: Math.round((parent.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(parent.width)
        height: parent.height - 2 * y
        spacing: Style.panelGap

        Panel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            title: qsTr("Units")
            tools: Row {
                Button {
                    visible: systemManager.lastConnectedUnits.length > 0
                    flat: true
                    text: qsTr("Clear recent")
                    onClicked: systemManager.clearRecentUnits()
                }
                Button {
                    flat: true
                    text: qsTr("Update firmware...")
                    onClicked: firmwareUpdate.start(page.target)
                }
            }

            ListView {
                id: list

                function step(places) {
                    const place = Math.max(0, Math.min(count - 1, page.place + places))
                    page.choose(page.units[place])
                    positionViewAtIndex(place, ListView.Contain)
                }

                anchors.fill: parent
                // The marks of rows reach beyond their texts, which stand under the title.
                anchors.leftMargin: -2 * Style.unit
                anchors.rightMargin: anchors.leftMargin
                clip: true
                activeFocusOnTab: count > 0 || activeFocus
                boundsBehavior: Flickable.StopAtBounds
                model: ListModel { id: rows }
                // The chosen row is the page's: no other gets the keyboard.
                currentIndex: -1
                Component.onCompleted: page.follow()
                ScrollBar.vertical: ScrollBar { }
                Accessible.role: Accessible.List
                Accessible.name: qsTr("Units")
                Accessible.description: page.unit
                Keys.onUpPressed: step(-1)
                Keys.onDownPressed: step(1)
                Keys.onReturnPressed: page.connect()
                Keys.onEnterPressed: page.connect()

                FocusRing {
                    parent: list
                    anchors.margins: 1
                    visible: list.activeFocus && page.place < 0
                }

                section.property: "heading"
                section.delegate: Label {
                    height: 8 * Style.unit
                    leftPadding: 2 * Style.unit
                    text: section
                    font.pixelSize: Style.smallText
                    color: Style.secondaryText
                    verticalAlignment: Text.AlignVCenter
                }
                delegate: ItemDelegate {
                    id: row

                    width: list.width
                    height: 11 * Style.unit
                    horizontalPadding: 2 * Style.unit
                    focusPolicy: Qt.NoFocus
                    highlighted: index === page.place
                    Accessible.name: [model.name, model.address, model.type, model.version, model.note].join(" ")
                    onClicked: {
                        page.choose(page.units[index])
                        list.forceActiveFocus(Qt.MouseFocusReason)
                    }
                    onDoubleClicked: page.connect()
                    onPressedChanged: {
                        page.pressed = pressed ? row : null
                        // What it clicks comes first.
                        Qt.callLater(page.follow)
                    }

                    contentItem: RowLayout {
                        spacing: 0

                        Label {
                            Layout.preferredWidth: Math.min(60 * Style.unit, 0.33 * list.width)
                            text: model.name
                            font.pixelSize: Style.valueText
                            color: model.isHere ? Style.text : Style.secondaryText
                            elide: Text.ElideRight
                        }
                        Label {
                            Layout.preferredWidth: 19 * Style.unit
                            text: model.type
                            color: Style.secondaryText
                        }
                        Label {
                            Layout.preferredWidth: 19 * Style.unit
                            text: model.version
                            color: Style.secondaryText
                        }
                        Label {
                            visible: model.address !== ""
                            Layout.preferredWidth: 30 * Style.unit
                            text: model.address
                        }
                        Label {
                            Layout.fillWidth: true
                            text: model.note
                            color: model.isHere ? Style.warning : Style.secondaryText
                            elide: Text.ElideRight
                        }
                        Button {
                            visible: model.isOld
                            focusPolicy: Qt.NoFocus
                            flat: true
                            text: qsTr("Update...")
                            onClicked: firmwareUpdate.start(model.target)
                        }
                        IconButton {
                            visible: !model.isHere
                            focusPolicy: Qt.NoFocus
                            icon.name: "close"
                            text: qsTr("Forget %1").arg(model.name)
                            onClicked: systemManager.removeRecentUnit(model.name)
                        }
                    }
                    FocusRing {
                        target: list
                        anchors.margins: 1
                        visible: list.activeFocus && row.highlighted
                    }
                }
            }
            Label {
                anchors.centerIn: parent
                width: parent.width
                visible: list.count === 0
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
                text: qsTr("No units found on this network. Type an address or run offline.")
                color: Style.secondaryText
            }
        }
        ColumnLayout {
            Layout.fillWidth: false
            Layout.preferredWidth: 86 * Style.unit
            spacing: Style.panelGap

            Panel {
                Layout.fillWidth: true
                title: qsTr("Log in")
                Component.onCompleted: focus = page.mayConnect

                Column {
                    width: parent.width

                    TextEntry {
                        id: unitEntry
                        width: parent.width
                        label: qsTr("Unit")
                        field.placeholderText: qsTr("Name or IP address")
                        error: page.isWrongAddress ? qsTr("Type an address such as 192.168.1.70.")
                            : page.isSharedName ? qsTr("Several units may be meant: choose one in the list.") : ""
                        onAccepted: page.connect()
                    }
                    TextEntry {
                        id: userEntry
                        width: parent.width
                        label: qsTr("User")
                        onAccepted: page.connect()
                    }
                    TextEntry {
                        id: passwordEntry
                        width: parent.width
                        label: qsTr("Password")
                        field.echoMode: TextInput.Password
                        focus: true
                        onAccepted: page.connect()
                    }
                    Button {
                        width: parent.width
                        text: qsTr("Connect")
                        highlighted: true
                        enabled: page.mayConnect
                        onClicked: page.connect()
                    }
                }
            }
            Panel {
                Layout.fillWidth: true
                Layout.fillHeight: true
                title: qsTr("Run offline")
                Component.onCompleted: focus = !page.mayConnect

                Column {
                    width: parent.width

                    Label {
                        width: parent.width
                        bottomPadding: Style.smallSpacing
                        text: qsTr("A whole unit inside this program, to prepare a site.")
                        color: Style.secondaryText
                        wrapMode: Text.Wrap
                    }
                    Repeater {
                        model: [
                            { name: "Zem-64", size: qsTr("64 inputs, 64 mixes"), isOffered: true,
                              run: "runOfflineVarrow" },
                            { name: "Zem-32", size: qsTr("32 inputs, 32 mixes"),
                              isOffered: systemManager.allowOfflineZem32, run: "runOfflineTindle" },
                            { name: "Zem-16", size: qsTr("16 inputs, 16 mixes"),
                              isOffered: systemManager.allowOfflineZem16, run: "runOfflineMobbet" }
                        ].filter(unit => unit.isOffered)

                        Button {
                            id: offlineButton
                            width: parent.width
                            height: (page.height < 150 * Style.unit ? 10 : 14) * Style.unit
                            // One thing stands out: what most probably comes next.
                            highlighted: index === 0 && page.unit === "" && page.units.length === 0
                            text: qsTr("Run Offline %1").arg(modelData.name)
                            focus: index === 0
                            onClicked: systemManager[modelData.run]()

                            contentItem: RowLayout {
                                PlainText {
                                    Layout.fillWidth: true
                                    text: modelData.name
                                    font.pixelSize: Style.valueText
                                    font.weight: Font.Medium
                                    color: offlineButton.isLit ? Style.litText : Style.text
                                }
                                PlainText {
                                    text: modelData.size
                                    font.pixelSize: Style.bodyText
                                    color: offlineButton.isLit ? Style.litText : Style.secondaryText
                                }
                            }
                        }
                    }
                }
            }
        }
    }
}
