import QtQuick 2.15

PageTest {
    area: "playback"

    readonly property QtObject playback: systemManager.audioPlaybackBackend

    function test_1_uploading() {
        root.enterPage()
        keyClick(Qt.Key_Tab)
        verify(wanted("Upload files...").activeFocus)
        sees("No tracks. Upload WAV, MP3 or FLAC files.")
        draw("playback-empty")
        desktop.makeFile("Welcome.wav", 3)
        click("Upload files...")
        chooseFile("Welcome.wav")
        sees("Welcome.wav")
        until(() => !playback.uploadingFiles)

        playback.uploadFiles([desktop.makeFile("Closing gong.mp3", 1), desktop.makeFile("Fire alarm.wav", 1)])
        verify(find("Uploading 2 files") && find("Uploading, 1 more"))
        until(() => !playback.uploadingFiles)
        sees("Fire alarm.wav")
        verify(!find("Play").enabled, "An offline unit plays nothing")
        click("Split mono")
        sees("Mono 2")
        draw("playback")
    }
    function test_2_tooLarge() {
        playback.uploadFiles([desktop.makeFile("Opera.wav", 3000)])
        sees("Not enough space on the unit")
        click("OK")
    }
    function test_3_deleting() {
        click("Closing gong.mp3")
        click("Delete track 2")
        click("Delete")
        until(() => playback.trackListStrings.join() === "Welcome.wav,Fire alarm.wav")
        activate()
        keyClick(Qt.Key_Delete)
        sees("Delete track 3: Fire alarm.wav?")
        click("Cancel")
        keyClick(Qt.Key_Up)
        keyClick(Qt.Key_Delete)
        sees("Delete track 1: Welcome.wav?")
        click("Cancel")
    }
    function test_4_aBackupBringsAllBack() {
        go("configure", "configuration")
        click("Write...")
        click("Audio files")
        click("Next...")
        chooseFile("audio.cfg")
        until(() => systemManager.writingConfig)
        tryVerify(() => !systemManager.writingConfig && !systemManager.isBusy, patience)

        go("playback", "tracks")
        click("Delete all...")
        click("Delete")
        sees("No tracks. Upload WAV, MP3 or FLAC files.")

        systemManager.monitorInputPoint(0, 3)
        go("configure", "configuration")
        click("Choose a file...")
        chooseFile("audio.cfg")
        click("Restore")
        // The unit has none to lose, so they are ticked.
        click("Restore")
        tryVerify(() => !systemManager.restoringConfig, patience)
        compare(playback.trackListStringsWithID.join(), "1: Welcome.wav,3: Fire alarm.wav")
        compare(systemManager.monitorPointInfo, "Off")
    }
}
