import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import VarrowComponents 1.0

/// The unit's audio tracks, what is playing, and how much room is left for more.
Item {
    id: page

    readonly property QtObject playback: systemManager.audioPlaybackBackend

    function upload() {
        Shell.chooseFile({ title: qsTr("Upload audio files"), several: true,
                           filter: qsTr("Audio files (%1)").arg(playback.filePatterns.join(" ")),
                           accepted: files => playback.uploadFiles(files) })
    }
    function askToDelete(title, about, accepted) {
        Shell.ask({ title, text: qsTr("Presets, events and keys that play deleted tracks fall silent."),
                    accept: qsTr("Delete"), reject: qsTr("Cancel"), destructive: true, about, accepted })
    }
    function deleteTrack(number) {
        const label = () => playback.trackNameBackend.labelForUniqueIndex(number)
        askToDelete(qsTr("Delete track %1?").arg(label()), label, () => {
            tracks.leave(number)
            playback.deleteTrack(number)
        })
    }
    function setSplitMono(wanted) {
        if (playback.currentlyPlayingCount === 0)
            playback.splitMono = wanted
        else
            Shell.ask({ title: qsTr("Stop all tracks?"), text: qsTr("Switching split mono ends what is playing."),
                        accept: qsTr("Stop"), reject: qsTr("Cancel"), destructive: true,
                        accepted: () => playback.splitMono = wanted })
    }
    function sizeOf(kBytes) {
        return kBytes >= 1024 * 1024 ? qsTr("%1 GB").arg((kBytes / 1024 / 1024).toFixed(1))
             : kBytes >= 1024 ? qsTr("%1 MB").arg(Math.round(kBytes / 1024)) : qsTr("%1 kB").arg(kBytes)
    }

    Connections {
        target: page.playback
        function onNotEnoughSpace() {
            Shell.ask({ title: qsTr("Not enough space on the unit"), sign: "warning",
                        text: qsTr("Only %1 are free.")
                              .arg(page.sizeOf(page.playback.kBytesFree)) })
        }
    }

    GridLayout {
        x: Math.round((parent.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(parent.width)
        height: parent.height - 2 * y
        columns: 2
        columnSpacing: Style.panelGap
        rowSpacing: Style.panelGap

        Banner {
            Layout.fillWidth: true
            Layout.columnSpan: 2
            visible: systemManager.isRunningOffline
            text: qsTr("An offline unit plays nothing.")
        }
        Panel {
            Layout.fillWidth: true
            Layout.fillHeight: true
            title: qsTr("Tracks")
            tools: [
                Button {
                    enabled: tracks.count > 0 && !page.playback.uploadingFiles
                    text: qsTr("Delete all...")
                    onClicked: page.askToDelete(qsTr("Delete all tracks?"),
                                                () => page.playback.trackListStrings.join(),
                                                () => page.playback.deleteAllTracks())
                },
                Button {
                    text: qsTr("Upload files...")
                    highlighted: true
                    onClicked: page.upload()
                }
            ]

            TrackList {
                id: tracks
                anchors.fill: parent
                anchors.leftMargin: -2 * Style.unit
                anchors.rightMargin: anchors.leftMargin
                playback: page.playback
                onDeleteWanted: page.deleteTrack(number)
            }
            Label {
                anchors.centerIn: parent
                visible: tracks.count === 0
                text: page.playback.supportsFLAC ? qsTr("No tracks. Upload WAV, MP3 or FLAC files.")
                                                 : qsTr("No tracks. Upload WAV or MP3 files.")
                color: Style.secondaryText
            }
        }
        Column {
            Layout.preferredWidth: 84 * Style.unit
            Layout.alignment: Qt.AlignTop
            spacing: Style.panelGap

            Panel {
                width: parent.width
                title: qsTr("Playing")
                tools: CheckBox {
                    visible: page.playback.supportsSplitMono
                    text: qsTr("Split mono")
                    checked: page.playback.splitMono
                    nextCheckState: () => checkState
                    onClicked: page.setSplitMono(!checked)
                }

                Column {
                    width: parent.width

                    Repeater {
                        model: page.playback.currentlyPlaying
                        PlaybackSlot {
                            width: parent.width
                            slot: qtObject
                            splitMono: page.playback.splitMono
                        }
                    }
                    Remark {
                        text: qsTr("Tracks are heard through inputs that have the playback as their source.")
                    }
                }
            }
            Panel {
                width: parent.width
                title: qsTr("Storage")

                LabelledBar {
                    readonly property int total: page.playback.kBytesUsed + page.playback.kBytesFree

                    text: qsTr("%1 of %2").arg(page.sizeOf(page.playback.kBytesUsed)).arg(page.sizeOf(total))
                    note: qsTr("%1 free").arg(page.sizeOf(page.playback.kBytesFree))
                    value: page.playback.kBytesUsed / Math.max(total, 1)
                }
            }
            Panel {
                width: parent.width
                visible: page.playback.uploadingFiles
                title: page.playback.filesRemaining > 0 ? qsTr("Uploading, %1 more").arg(page.playback.filesRemaining)
                                                        : qsTr("Uploading")

                LabelledBar {
                    text: page.playback.uploadingFileName
                    note: Math.floor(100 * value) + "%"
                    value: page.playback.fileProgress
                }
            }
        }
    }
}
