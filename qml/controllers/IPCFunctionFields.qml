import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// The function of a key, an LED or a rotary, and the fields that this function has.
Loader {
    id: fields

    /// The editor to show, or null.
    property QtObject wanted: null
    /// The last one, so that no field is ever without. Those of keys and of rotaries lack each other's properties.
    property QtObject editor: null

    function uses(what) {
        return editor["uses" + what] === true
    }

    component Titled: Column {
        property string title

        Label {
            // A column leaves out what has no width.
            text: parent.title || " "
            height: 4 * Style.unit
            topPadding: Style.unit - 1
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
    }
    /// Like the next one it shows and sets the editor's property of that name.
    component Among: Titled {
        id: among

        property QtObject editor
        property string name
        property var labels: []
        property var values: labels.map((label, place) => place)
        property bool asButtons: false

        Choice {
            labels: among.labels
            values: among.values
            asButtons: among.asButtons
            width: asButtons ? implicitWidth : 50 * Style.unit
            label: among.title
            value: among.editor[among.name] || 0
            onActivated: among.editor[among.name] = value
        }
    }
    component Flag: Titled {
        id: flag

        property QtObject editor
        property string name
        property string text

        CheckBox {
            text: flag.text
            checked: flag.editor[flag.name] === true
            onToggled: flag.editor[flag.name] = checked
        }
    }

    visible: wanted !== null
    active: editor !== null
    onWantedChanged: editor = wanted || editor

    sourceComponent: Column {
        readonly property QtObject editor: fields.editor

        spacing: Style.smallSpacing

        Flow {
            width: parent.width
            spacing: Style.panelGap

            Among {
                /// As text, so that the list stays while it is the same.
                readonly property string codes: Array.from(editor.availableFunctions).join()

                editor: fields.editor
                visible: codes !== ""
                title: qsTr("Function:")
                name: "functionIndex"
                values: codes.split(",").map(Number)
                labels: values.map(code => editor.functionLabelForFunctionType(code))
            }
            Among {
                editor: fields.editor
                visible: fields.uses("LevelSensing")
                title: qsTr("Position:")
                name: "levelSensingMeter"
                values: [1, 2, 4, 11, 14, 18]
                labels: [qsTr("I/P Post Preamp"), qsTr("I/P Post PEQ"), qsTr("I/P Post Delay"), qsTr("Zone Post PEQ"),
                         qsTr("Zone Post Fader"), qsTr("Zone Post Limiter")]
            }
            Repeater {
                model: [
                    { uses: "InputChannel", title: qsTr("Input"), label: "inputLabel", picker: "InputChannel" },
                    { uses: "ZoneChannel", title: qsTr("Zone"), label: "zoneLabel", picker: "ZoneChannel" },
                    { uses: "ZoneFromChannel", title: qsTr("From zone"), label: "zoneFromLabel", picker: "ZoneFromChannel" },
                    { uses: "ZoneToChannel", title: qsTr("To zone"), label: "zoneToLabel", picker: "ZoneToChannel" },
                    { uses: "GroupChannel", title: qsTr("Control group"), label: "groupLabel", picker: "GroupChannel" },
                    { uses: "PagingZones", title: qsTr("Paging zones"), label: "pagingZonesLabel", picker: "PagingZones" },
                    { uses: "Scene", title: qsTr("Preset"), label: "sceneLabel", picker: "Scene" },
                    { uses: "SceneRange", title: qsTr("First preset"), label: "sceneLowLabel", picker: "SceneLow" },
                    { uses: "SceneRange", title: qsTr("Last preset"), label: "sceneHighLabel", picker: "SceneHigh" },
                    { uses: "AudioPlayer", title: qsTr("Track"), label: "trackLabel", picker: "Track" }
                ]

                Titled {
                    visible: fields.uses(modelData.uses)
                    title: modelData.title

                    Button {
                        width: Math.min(Math.max(implicitWidth, 34 * Style.unit), 60 * Style.unit)
                        text: fields.editor[modelData.label] || ""
                        Accessible.name: modelData.title
                        Accessible.description: text
                        onClicked: Shell.pick(modelData.picker === "InputChannel"
                                              ? fields.editor.createInputChannelGridSelection(fields.uses("LevelSensing"))
                                              : fields.editor["create" + modelData.picker + "GridSelection"]())
                    }
                }
            }
            Among {
                editor: fields.editor
                visible: fields.uses("MuteType")
                title: qsTr("Mute Type:")
                name: "muteType"
                labels: [qsTr("Toggle"), qsTr("Set Mute On"), qsTr("Set Mute Off")]
                asButtons: true
            }
            Among {
                editor: fields.editor
                visible: fields.uses("Layer")
                title: qsTr("To layer")
                name: "layerIndex"
                labels: Array.from({ length: editor.maxLayer || 0 }, (none, layer) => String(layer + 1))
                asButtons: true
            }
            Among {
                editor: fields.editor
                visible: fields.uses("AudioPlayer") && systemManager.audioPlaybackBackend.splitMono
                title: qsTr("Channel")
                name: "audioTrackMode"
                labels: [qsTr("Mono1"), qsTr("Mono2")]
                asButtons: true
            }
            Among {
                editor: fields.editor
                visible: fields.uses("StaticState")
                title: qsTr("State")
                name: "rgbColour"
                labels: [qsTr("Off"), qsTr("On")]
                asButtons: true
            }
            Titled {
                visible: fields.uses("LEDColourChoice") && !fields.uses("StaticState")
                title: qsTr("Colour")

                Row {
                    spacing: Style.unit

                    Repeater {
                        model: [qsTr("Dark"), qsTr("Red"), qsTr("Green"), qsTr("Yellow"), qsTr("Blue"), qsTr("Magenta"),
                                qsTr("Cyan"), qsTr("White")]

                        Button {
                            id: colour

                            readonly property bool isCurrent: fields.editor.rgbColour === index

                            highlighted: index > 0
                            litColour: Style.ledColours[index]
                            Spoken.role: Accessible.RadioButton
                            Accessible.name: modelData
                            Spoken.checked: isCurrent
                            onClicked: fields.editor.rgbColour = index

                            Icon {
                                anchors.centerIn: parent
                                visible: colour.isCurrent
                                name: "check"
                                color: index > 0 ? Style.litText : Style.text
                            }
                        }
                    }
                }
            }
            Flag {
                editor: fields.editor
                visible: fields.uses("AudioLevels")
                text: qsTr("Audio Taper")
                name: "audioTaper"
            }
            Repeater {
                model: [
                    { uses: "LevelRangeMin", title: qsTr("Min level"), driver: "levelRangeMinDriver" },
                    { uses: "LevelRangeMax", title: qsTr("Max level"), driver: "levelRangeMaxDriver" },
                    { uses: "AudioRange", title: qsTr("Min level"), driver: "audioRangeMinDriver" },
                    { uses: "AudioRange", title: qsTr("Max level"), driver: "audioRangeMaxDriver" },
                    { uses: "LevelSensing", title: qsTr("Switch on"), driver: "levelSensingOnDriver" },
                    { uses: "LevelSensing", title: qsTr("Switch off"), driver: "levelSensingOffDriver" },
                    { uses: "LevelSensing", title: qsTr("Hold"), driver: "levelSensingHoldDriver", format: "s20" }
                ]

                ValueField {
                    visible: fields.uses(modelData.uses)
                    label: modelData.title
                    driver: fields.editor[modelData.driver] || null
                    format: modelData.format || "dB"
                }
            }
            Titled {
                visible: fields.uses("MIDI") || fields.uses("IPSetup")

                Button {
                    text: qsTr("Change Control String")
                    onClicked: {
                        message.open()
                        message.fill(message.hasMIDI ? editor.midi : [], editor.customIPAddress, editor.customIPSendType === 0,
                                     editor.customIPPortNumber, message.hasIP ? editor.midi : [])
                    }
                }
            }
            Repeater {
                model: [
                    { uses: "MinusInfMin", text: qsTr("Min = -Inf"), name: "minusInfMin" },
                    { uses: "AudioLevels", text: qsTr("Show Values"), name: "showValuesOnDisplay" },
                    { uses: "InvertMute", text: qsTr("Invert"), name: "invertMute" },
                    { uses: "PressSetsLED", text: qsTr("LED follows press"), name: "pressSetsLED" }
                ]

                Flag {
                    editor: fields.editor
                    visible: fields.uses(modelData.uses)
                    text: modelData.text
                    name: modelData.name
                }
            }
        }
        Label {
            width: parent.width
            visible: fields.uses("MIDI") || fields.uses("IPSetup")
            text: !visible ? "" : editor.midi.length === 0 ? qsTr("Nothing is sent yet.")
                : (message.hasIP ? qsTr("To %1, port %2 (%3): ").arg(editor.customIPAddress).arg(editor.customIPPortNumber)
                                       .arg(editor.customIPSendType === 0 ? "TCP" : "UDP") : "")
                  + systemManager.convertMIDIOrCustomIPToQString(editor.midi, 16)
            color: Style.secondaryText
            wrapMode: Text.Wrap
        }
        Label {
            width: parent.width
            visible: text !== ""
            text: fields.uses("PagingZones")
                  ? qsTr("Hold to talk, or tap to latch. Under Routing, switch the input's crosspoints with these zones on, raise and mute them: paging unmutes them meanwhile.")
                : fields.uses("Layer") && editor.isPress
                  ? qsTr("Layer %1 needs a key that leads back.").arg(editor.layerIndex + 1)
                : fields.uses("AudioPlayer") && editor.isPress
                  ? qsTr("The next press pauses the track.")
                : fields.uses("LevelRangeMin") && editor.isRelease
                  ? qsTr("The level runs to its limit and stays there.")
                : fields.uses("ZoneFromChannel") || fields.uses("InputChannel") && fields.uses("ZoneChannel")
                  ? qsTr("Switch this crosspoint on under Routing.")
                : ""
            color: Style.secondaryText
            wrapMode: Text.Wrap
        }
        Banner {
            width: parent.width
            visible: text !== ""
            text: editor.problem
            sign: "warning"
            colour: Style.warning
        }

        ExternalMessagePopup {
            id: message
            title: editor.functionLabelForFunctionType(editor.functionIndex)
            noun: qsTr("String")
            hasMIDI: fields.uses("MIDI")
            hasIP: fields.uses("IPSetup")
            onHasMIDIChanged: close()
            onHasIPChanged: close()
            onEntered: function(midi, address, isTCP, port, bytes) {
                // What was left as it was shown may have been changed by somebody else since.
                const [isNewMIDI, isNewAddress, isNewProtocol, isNewPort, isNewMessage]
                    = values.map((value, place) => String(value) !== String(shown[place]))
                if (isNewAddress)
                    editor.customIPAddress = address
                if (isNewPort)
                    editor.customIPPortNumber = port
                if (isNewProtocol)
                    editor.customIPSendType = isTCP ? 0 : 1
                // Written in any case: the others go to the unit with it.
                editor.midi = isNewMIDI ? midi : isNewMessage ? bytes : editor.midi
            }
        }
    }
}
