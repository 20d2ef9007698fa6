import QtQuick 2.15
import VarrowComponents 1.0

/// With a unit that plays, and whose clock can be set.
PageTest {
    unit: "none"

    readonly property QtObject playback: systemManager.audioPlaybackBackend
    readonly property string track: "Welcome to the evening, ladies and gentlemen.wav"

    function test_1_aSlowClockAsksToBeSet() {
        verify(rack.switchOnWithPlayer())
        systemManager.connectToUnit("127.0.0.1", "Admin", "")
        tryVerify(() => systemManager.connectedToUnit, patience)
        sees("Set the unit's clock to this computer's time?")
        const clock = systemManager.dateTimeManager, slow = clock.unitTimeString
        draw("time-question")
        verify(find("Leave it").activeFocus, "A second Enter at the login sets no clock")
        click("Set")
        go("configure", "time")
        until(() => clock.unitTimeString !== slow && !systemManager.isBusy)
        verify(!find("The unit has not taken the new time"))
    }
    function test_2_enterPlaysOnlyWhatWasChosen() {
        go("playback", "tracks")
        playback.uploadFiles([desktop.makeFile(track, 0.1)])
        until(() => playback.trackList.count === 1 && !playback.uploadingFiles)
        const list = wanted("Tracks", item => item.canPlay !== undefined)
        list.forceActiveFocus()
        click("Delete track 1")
        sees("Delete track 1: " + track + "?")
        keyClick(Qt.Key_Return)
        until(() => list.activeFocus)
        keyClick(Qt.Key_Return)
        settle()
        sees("Idle")
        keyClick(Qt.Key_Home)
        keyClick(Qt.Key_Return)
        until(() => !find("Idle"))
        click("Stop")
        sees("Idle")
        verify(list.activeFocus, "A click there leaves the frame with the tracks")
        keyClick(Qt.Key_Home)
        keyClick(Qt.Key_Return)
        until(() => !find("Idle"))
        const button = name => wanted(name, item => item.clicked !== undefined)
        button("Stop").forceActiveFocus()
        keyClick(Qt.Key_Space)
        sees("Idle")
        until(() => !Scrolling.controlOf(window.activeFocusItem))
        keyClick(Qt.Key_Return)
        sees("Idle")

        list.forceActiveFocus()
        keyClick(Qt.Key_Home)
        keyClick(Qt.Key_Return)
        until(() => !find("Idle"))
        button("Pause").forceActiveFocus()
        playback.currentlyPlaying.get(0).stop()
        sees("Idle")
        keyClick(Qt.Key_Return)
        sees("Idle")
    }
    function test_2_theTrackThatWaitsIsDeletedByOthers() {
        playback.uploadFiles([desktop.makeFile("Fire alarm test.wav", 0.1)])
        until(() => playback.trackList.count === 2 && !playback.uploadingFiles)
        click("Fire alarm test.wav")
        keyClick(Qt.Key_Up)
        const play = find("Play", button => button.parent.children[1].text === track).mapToItem(everything(), 5, 5)
        playback.deleteTrack(1)
        until(() => playback.trackList.count === 1)
        settle()
        mouseClick(everything(), play.x, play.y)
        keyClick(Qt.Key_Return)
        verify(!root.refusesClicks, "A track can be stopped while others are uploaded")
        playback.splitMono = true
        keyClick(Qt.Key_1)
        settle()
        sees("Idle")
        playback.splitMono = false
        playback.uploadFiles([desktop.makeFile(track, 0.1)])
        until(() => playback.trackList.count === 2 && !playback.uploadingFiles)
        playback.deleteTrack(2)
        until(() => playback.trackList.count === 1)
    }
    function test_3_playingPausingStopping() {
        go("playback", "tracks")
        click("Play")
        until(() => !find("Idle"))
        verify(find("3: " + track).parent.isPlaying)
        verify(!find("Play").enabled, "Its only player is taken")
        draw("playing")
        click("Pause")
        click("Resume")
        sees("Pause")
        click("Stop")
        sees("Idle")
    }
    function test_4_anUndoTellsOfATrackThatGoesOn() {
        click("Play")
        until(() => !find("Idle"))
        go("presets", "presets")
        click("Store Preset")
        until(() => wanted("Recall", item => item.clicked !== undefined).enabled)
        click("Recall")
        until(() => systemManager.sceneManager.canUndoRecall)
        click("Undo Recall")
        sees("A track still plays. Stop it under Playback.")
    }
}
