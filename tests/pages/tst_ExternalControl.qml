import QtQuick 2.15

PageTest {
    unit: "rack"
    area: "configure"
    tab: "external"

    readonly property QtObject backend: systemManager.sslMIDIBackend

    function test_aLevelWaitsForTheRestart() {
        verify(!find("SSL") && !find("After a restart"))
        click("Disable External Control")
        sees("After a restart")
        compare(backend.activeSecurityLevel, 0)
        systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        systemManager.connectToUnit("127.0.0.1", "Admin", "")
        until(() => systemManager.connectedToUnit && !systemManager.isBusy)
        go("configure", "external")
        until(() => backend && backend.securityLevel === 2)
    }
    function test_restarting_tells_which_preset_follows() {
        const presets = systemManager.sceneManager
        presets.sceneBackends.get(0).store()
        until(() => presets.sceneBackends.get(0).hasData)
        presets.sceneBackends.get(0).name = "Day"
        presets.powerUpSceneNumber = 0
        until(() => presets.sceneNameBackend.sceneLabelForIndex(0) === "1: Day")
        click("Restart Unit")
        sees("Its zones are silent until it has started again.\n"
             + "Then it recalls preset 1: Day.")
        click("Cancel")
    }
    function test_uploading() {
        desktop.makeFile("large.pem", 0.01)
        desktop.makeFile("hall.pem", 0.001)
        desktop.makeFile("hall.key", 0.001)
        click("Select SSL certificate file")
        chooseFile("large.pem")
        sees("Invalid Certificate File")
        click("OK")
        click("Select SSL certificate file")
        chooseFile("hall.pem")
        verify(!find("Upload to Unit").enabled)
        click("Select SSL key file")
        chooseFile("hall.key")
        draw("external-control")
        click("Upload to Unit")
        sees("Credentials invalid")
        click("OK")

        const file = desktop.makeFile("long.pem", 20)
        backend.uploadCertificate(file, file)
        backend.cancelUpload()
        verify(backend.uploading)
        sees("Upload Cancelled")
        click("OK")
        verify(!backend.uploading && !backend.displayCancelUpload)
    }
}
