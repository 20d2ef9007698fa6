import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// One source of a zone's selector.
Box {
    id: settings

    required property QtObject selector
    /// Null while none is chosen.
    required property QtObject source
    required property int place

    readonly property bool hasChannel: source !== null && !source.channelOff
    readonly property QtObject total: source ? source.totalDriver : null

    signal moved(int to)

    function remove() {
        // The next one takes the place of the active one. Any other that is up plays on, and no list can end it.
        const isReplaced = place === selector.currentSource && selector.sourcesList.count > 1
        const isHeard = source.isInputChannel && total !== null && total.networkValue > 0 && !mute.driver.value
        selector.removeSource(place)
        moved(Math.min(place, selector.sourcesList.count - 1))
        if (isHeard && !isReplaced)
            Shell.tell(qsTr("It is still heard: turn it down in the block Mix."), "warning")
    }

    title: qsTr("Selected Source: ") + (source ? place + 1 : qsTr("None"))
    Layout.fillWidth: false
    Layout.preferredWidth: fields.width + leftPadding + rightPadding

    NameColourFields {
        id: fields
        channel: settings.source
        limits: Texts.sourceName
    }
    Label {
        height: Style.touchSize
        visible: settings.source !== null && !settings.hasChannel
        text: qsTr("All Off")
        verticalAlignment: Text.AlignVCenter
    }
    RowLayout {
        width: parent.width
        visible: settings.hasChannel
        spacing: Style.panelGap

        PatchButton {
            Layout.fillWidth: true
            label: !settings.source ? "" : settings.source.isInputChannel ? qsTr("Input:")
                 : settings.source.isGroupChannel ? qsTr("Control Group:") : qsTr("Preset:")
            text: settings.source ? settings.source.channelName : ""
            onClicked: Shell.pick(settings.source.createSourceSelectGrid())
        }
        ValueField {
            label: qsTr("On Level:")
            format: "dB"
            driver: settings.source && (settings.source.isInputChannel || settings.source.isGroupChannel)
                    ? settings.source.onLevelDriver : null
        }
    }
    Remark {
        visible: settings.hasChannel && settings.source.isGroupChannel
        text: qsTr("Activating it moves the group's fader, in all zones.")
        color: Style.warning
    }
    Remark {
        visible: settings.hasChannel && !settings.source.isInputChannel && !settings.source.isGroupChannel
        text: visible && !systemManager.sceneManager.sceneBackends.get(settings.source.channel).hasData
              ? qsTr("This preset is empty.")
              : qsTr("Activating it recalls the preset, for other zones, too.")
        color: Style.warning
    }
    Row {
        enabled: settings.source !== null
        spacing: Style.smallSpacing

        Button {
            enabled: settings.place > 0
            text: qsTr("Move Up")
            onClicked: {
                settings.selector.moveSourceUp(settings.place)
                settings.moved(settings.place - 1)
            }
        }
        Button {
            enabled: settings.place < settings.selector.sourcesList.count - 1
            text: qsTr("Move Down")
            onClicked: {
                settings.selector.moveSourceDown(settings.place)
                settings.moved(settings.place + 1)
            }
        }
        Button {
            text: qsTr("Remove")
            onClicked: settings.remove()
            // Or a double click would remove the next one, too.
            onDoubleClicked: { }
        }
    }
    RowLayout {
        width: parent.width
        visible: route.driver !== null && !route.driver.value

        Remark {
            Layout.fillWidth: true
            text: qsTr("Silent: this input is not routed here.")
            color: Style.warning
        }
        ToggleSwitch {
            id: route
            text: qsTr("Route")
            driver: settings.source ? settings.source.routedDriver : null
        }
    }
    RowLayout {
        width: parent.width
        visible: mute.driver !== null && mute.driver.value

        Remark {
            Layout.fillWidth: true
            text: qsTr("Silent: this input is muted here.")
            color: Style.warning
        }
        ToggleSwitch {
            id: mute
            text: qsTr("Mute")
            colour: Style.bad
            driver: settings.source ? settings.source.mutedDriver : null
        }
    }
}
