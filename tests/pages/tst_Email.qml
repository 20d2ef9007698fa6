import QtQuick 2.15

PageTest {
    unit: "Zem-16"
    area: "configure"
    tab: "configuration"

    readonly property QtObject settings: systemManager.emailNotificationBackend

    function test_whatIsAppliedStaysAndTheRestIsDiscardedOnRequest() {
        click("E-mail...")
        sees("Note that emails are not sent when running an offline unit")
        verify(!find("Send Test Email"))
        type("SMTP server", "mail.example.org")
        type("Port", " 58700 ")
        draw("email")
        click("OK")
        compare([settings.smtpAddressString, settings.smtpPort, settings.settingsChanged()], ["mail.example.org", 58700, false])
        draw("configuration")

        click("E-mail...")
        type("SMTP server", "other")
        keyClick(Qt.Key_Escape)
        click("Keep editing")
        sees("other")
        click("Cancel")
        click("Discard")
        click("E-mail...")
        sees("mail.example.org")
        click("Cancel")
        verify(!find("Discard changes?"))
    }
}
