// A unit's mails, as a real mail server gets them.

#include "Peer.h"
#include "ScriptedClock.h"
#include "VelBoxTest.h"

#include "base/ReplaceFile.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/events/FileEventLogger.h"
#include "model/protocol/Schedule.h"
#include "unit/services/EmailNotificationSender.h"
#include "unit/services/VelIdentification.h"
#include "zunet/objects/PollLocked.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QProcess>
#include <QTextStream>

using namespace testing;
using tProfile = cEmailConnectionProfile;

namespace {

// Runs a unit in the test's own process and a mail server as a child process, which prints a line
// of JSON for what it sees. A test sends the unit settings, logs events and moves time on with
// Tick(), 50 of which make a second; then it reads from the server what has arrived.
class cEmailScenario : public cVelBoxTest {
protected:
    // The order matters: the loggers take their directories from cFileLocations, and the hardware
    // has to be complete when Start() builds the unit. The server's first line holds its ports;
    // waiting for it at the end also makes sure that it accepts mail before a test begins.
    cEmailScenario()
    {
        mServer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        // Debian's own: another one on the path lacks its packages.
        mServer.start("/usr/bin/python3", {QCoreApplication::applicationDirPath() + "/mail_server.py", mFolder.path()});

        cFileLocations::SetRoot(mFolder.filePath("Unit"));
        cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
        mLogger.emplace(new cFileEventLogger(cFileLocations::EventLogDirectory(), "UnitEventLog.log",
                                             cFileLocations::EventExportDirectory()));
        mLogServer.emplace("Event Log Server");
        mHardware.mSendsEmail = true;
        mHardware.mClock = mClock;
        Start(nZemUnitType::ZEM_16_MOBBET);
        Link({0x1002, 0x1002, "Email Notification Manager", "Client"});
        mPorts = Next()["ports"].toArray();
    }
    // The unit stops while its server still exists, and not in the midst of a mail to one that has
    // gone.
    ~cEmailScenario() override
    {
        Stop();
        mServer.kill();
        mServer.waitForFinished();
    }

    /// What the server has seen next.
    QJsonObject Next()
    {
        // If nothing comes in time, the expectation fails and the line is empty, which gives an
        // empty object instead of a crash.
        EXPECT_TRUE(WaitUntil([this] { return mServer.canReadLine(); }));
        return QJsonDocument::fromJson(mServer.readLine()).object();
    }
    std::map<std::string, std::string> NextMail()
    {
        // Passes over logins, whose number depends on how mails share connections. An empty object
        // from Next() has no login either, so the loop ends after a time-out too.
        QJsonObject Seen;
        do
            Seen = Next();
        while (Seen.contains("login"));
        std::map<std::string, std::string> Mail;
        for (const QString &Key : Seen.keys())
            Mail[Key.toStdString()] = Seen[Key].toString().toStdString();
        return Mail;
    }

    // The server has a port for each kind of connection, in the order of the enumeration, so the
    // kind is also the index. A test that wants them not to match changes mConnectionType
    // afterwards.
    tProfile Profile(UBYTE Connection = tProfile::eTCP, const std::string &Password = "sesame") const
    {
        tProfile Profile;
        Profile.mServer = "127.0.0.1";
        Profile.mPort = UWORD(mPorts[Connection].toInt());
        Profile.mConnectionType = Connection;
        Profile.mLogin = "hall";
        Profile.SetPassword(Password);
        Profile.mSender = {"hall@example.org", "Hall"};
        return Profile;
    }
    // Makes the server's own certificate a trusted root. Until a test calls this, connections with
    // TLS are refused.
    void TrustServer() const
    {
        QDir().mkpath(cFileLocations::NetworkSettingsDirectory());
        QFile::copy(mFolder.filePath("server.pem"), cFileLocations::NetworkSettingsDirectory() + "roots.pem");
    }
    /// What the user is told.
    std::string Test(const tProfile &Profile, const sRecipient &Recipient = {"zoe@example.org", "Zoë"})
    {
        // An answer to an earlier test mail would otherwise be taken for this one's.
        mClient.mMessages.clear();
        Send("Email Notification Manager", 0x1001, sTestEmail{Profile, Recipient});
        WaitUntil([&] {
            Deliver();
            return !mClient.Received(0x1002).empty();
        });
        // Throws if no answer has come, which fails the test with no use of a missing element. The
        // last value is the terminating zero and is left out of the text.
        const std::vector<int> Text = mClient.Received(0x1002).at(0);
        return {Text.begin(), Text.end() - 1};
    }
    // As the tests use it, 1 lets errors prompt a mail but not notices, 2 notices as well, and 3
    // history too. With 0 a history trace prompts none.
    void SetTrigger(UBYTE Trigger)
    {
        Send("Email Notification Manager", 0x1000, sEmailSettings{Profile(), Trigger, {"zoe@example.org", ""}});
    }
    /// Until the unit has heard of all that has been logged: that takes a tick.
    void WaitForLog()
    {
        bool Logged = false;
        QObject Receiver;
        QObject::connect(cBaseEventLogger::BaseEventLoggerInstance(), &cBaseEventLogger::EventOccurred, &Receiver,
                         [&](const sTraceEvent &Event) { Logged |= Event.mText.ends_with("EMAIL SYSTEM: End"); });
        // A marker behind all that the test has logged so far: once it comes out of the logger,
        // what was logged before it has come out too.
        DIAGNOSTIC_TRACE("EMAIL SYSTEM: End");
        EXPECT_TRUE(WaitUntil([&] { return Logged; }));
        Tick();
    }
    /// The mail that what has been logged prompts within a second.
    std::map<std::string, std::string> MailOfLogs()
    {
        bool Copied = false;
        QObject Receiver;
        // Connected before time moves on, so that a copy made during the ticks is not missed.
        QObject::connect(cBaseEventLogger::BaseEventLoggerInstance(), &cBaseEventLogger::EventLogsCopied, &Receiver,
                         [&] { Copied = true; });
        WaitForLog();
        // A second for the unit to collect events and ask for a copy of the logs. The copy is made
        // outside the ticks, so it is waited for, and one more tick lets the unit go on with it.
        Tick(50);
        EXPECT_TRUE(WaitUntil([&] { return Copied; }));
        Tick();
        return NextMail();
    }
    // The part above the logs, which names the events that prompted the mail. Upper and lower case
    // differ, so "LOGS" in an event does not cut it short. Without "Logs" the whole body is
    // returned.
    static std::string PromptOf(const std::string &Body) { return Body.substr(0, Body.find("Logs")); }

    const QDateTime mMonday{QDate(2024, 1, 1), QTime(12, 0)};
    const std::shared_ptr<cScriptedClock> mClock = std::make_shared<cScriptedClock>(mMonday);
    QProcess mServer;
    QJsonArray mPorts;
    // Optional because the logger can be made only after the constructor's body has set the
    // directories.
    std::optional<cEventLoggerController> mLogger;
    std::optional<cPollLocked<cEventLogServer>> mLogServer;
};

class cEveryConnectionAndLogin : public cEmailScenario, public WithParamInterface<std::tuple<int, int>> { };
// Three kinds of connection times two kinds of login: six runs.
INSTANTIATE_TEST_SUITE_P(Email, cEveryConnectionAndLogin, Combine(Values(0, 1, 2), Values(0, 1)));

TEST_P(cEveryConnectionAndLogin, CarriesATestMailAndTheLogs)
{
    const auto [Connection, Authentication] = GetParam();
    const QJsonObject Login = {{"login", Authentication ? "LOGIN" : "PLAIN"}, {"secured", Connection > 0}};
    tProfile Account = Profile(UBYTE(Connection));
    Account.mAuthenticationType = UBYTE(Authentication);
    TrustServer();
    EXPECT_EQ(Test(Account), "Message sent");
    EXPECT_EQ(Next(), Login);
    EXPECT_THAT(
        NextMail(),
        IsSupersetOf({Pair("to", "Zoë <zoe@example.org>"), Pair("sender", "Hall <hall@example.org>"),
                      Pair("subject", "Zem Test Message from Hall"), Pair("body", "This is an Zem test message.")}));

    Send("Email Notification Manager", 0x1000, sEmailSettings{Account, 1, {"zoe@example.org", ""}});
    ExpectErrorTrace("Supply lost");
    // Less urgent than the trigger asks for. The pattern below allows a single line between the
    // heading and the logs, so this one must not be among the prompts.
    NOTIF_TRACE("Door open");
    ERR_TRACE("Supply lost, Zoë");
    auto Mail = MailOfLogs();
    EXPECT_EQ(Mail["subject"], "Zem Event Notification from Hall");
    EXPECT_THAT(Mail["body"], ContainsRegex("^Email prompted by:\n[0-9/]{10} [0-9:]{8}  \\(ERROR\\) +:[^\n]*"
                                            "Supply lost, Zoë[^\n]*\n\n\nLogs:\n.*Supply lost, Zoë.*Sent Email"));
    // The copies made for the mail are gone once it has been sent.
    EXPECT_TRUE(QDir(cFileLocations::EventExportDirectory()).isEmpty());

    // The unit's own mails have the log in their body.
    QFile::copy(cFileLocations::EventLogDirectory() + "UnitEventLog.log", mFolder.filePath("Log.txt"));
    cEmailNotificationSender Sender;
    Sender.SendEmails({{Account, {"zoe@example.org", ""}, "Logs", "Attached", false, {{mFolder.filePath("Log.txt")}}}});
    EXPECT_THAT(NextMail()["files"], AllOf(StartsWith("Log.txt="), HasSubstr("Supply lost")));
}

TEST_F(cEmailScenario, AServerThatCannotBeVerifiedGetsNoPassword)
{
    for (const auto Connection : {tProfile::eSSL, tProfile::eStartTLS}) {
        EXPECT_THAT(Test(Profile(Connection)),
                    AllOf(StartsWith("Failed to connect to host... "), HasSubstr("self-signed certificate")));
    }
    TrustServer();
    // The certificate is trusted by now, so what is left to refuse is the name: it is the same
    // machine, but not the host the certificate was made for.
    tProfile OtherName = Profile(tProfile::eSSL);
    OtherName.mServer = "localhost";
    EXPECT_THAT(Test(OtherName), StartsWith("Failed to connect to host... "));
    // The port is the one for plain TCP, but the profile insists on TLS: the mail has to fail
    // rather than go on unencrypted.
    tProfile WithoutTLS = Profile();
    WithoutTLS.mConnectionType = tProfile::eStartTLS;
    EXPECT_THAT(Test(WithoutTLS), StartsWith("Failed to connect to host... "));

    // Had one of the attempts above logged in, the server would have reported that first, and the
    // second line here would be a login instead of the mail.
    Test(Profile());
    EXPECT_TRUE(Next().contains("login"));
    EXPECT_TRUE(Next().contains("subject"));
}

TEST_F(cEmailScenario, LogsThatCannotBeCopiedPromptNoMailAfterTheFirstWhichNamesTheUnitAsItIsCalledNow)
{
    const char NAME[] = "Chapel";
    // sizeof counts the terminating zero, so 7 bytes are sent for the 6 letters.
    Send("Box Identification", M_SET_UNIT_NAME, std::span(NAME, sizeof NAME));
    QDir().rmdir(cFileLocations::EventExportDirectory());
    // A plain file now has the name of the export directory, so the directory cannot be created
    // and copying fails.
    ASSERT_TRUE(QFile(QDir(cFileLocations::EventExportDirectory()).path()).open(QFile::WriteOnly));
    ExpectErrorTrace("Supply lost");
    ExpectErrorTrace("Failed to create directory");
    SetTrigger(1);
    ERR_TRACE("Supply lost");
    auto Mail = MailOfLogs();
    EXPECT_EQ(Mail["subject"], "Zem Event Notification from Chapel");
    EXPECT_THAT(Mail["body"], AllOf(HasSubstr("Supply lost"), HasSubstr("Failed to create directory")));

    int Copies = 0;
    QObject Receiver;
    QObject::connect(cBaseEventLogger::BaseEventLoggerInstance(), &cBaseEventLogger::EventLogsCopied, &Receiver,
                     [&] { ++Copies; });
    WaitForLog();
    // Three minutes: 3 * 60 seconds of 50 ticks. The failed copy is logged as an error itself, so
    // with trigger 1 it would prompt the next mail, whose copy would fail again, and so on without
    // end.
    Tick(3 * 60 * 50);
    WaitForLog();
    EXPECT_EQ(Copies, 0);
}

TEST_F(cEmailScenario, FailuresAreToldAndLoggedWithoutThePassword)
{
    EXPECT_THAT(Test(Profile(tProfile::eTCP, "swordfish")), StartsWith("Login Failed... Authentication Failed\n535 "));
    EXPECT_EQ(Test(Profile(), {"nobody@example.org", ""}),
              "Failed to Send... Client error\n550-No such user\n550 Ask the porter");
    EXPECT_THAT(Test({}), StartsWith("Failed to resolve host... "));

    // No trace of a failure prompts a mail.
    WaitForLog();
    SetTrigger(3);
    Test(Profile(tProfile::eTCP, "swordfish"));
    HISTORY_TRACE("Door open");
    const std::string Body = MailOfLogs()["body"];
    EXPECT_THAT(PromptOf(Body), Not(HasSubstr("Failed")));
    // The failure does belong in the logs that are sent, only not among the prompts, and neither
    // password may appear with it.
    EXPECT_THAT(Body, AllOf(HasSubstr("EMAIL SYSTEM:  Error Sending Email: Login Failed"), Not(HasSubstr("swordfish")),
                            Not(HasSubstr("sesame"))));
}

TEST_F(cEmailScenario, AServerThatLooksIntoAMailForLongHoldsUpNoEnd)
{
    // Optional, so that the test can destroy it in the middle of a mail and measure how long that
    // takes.
    std::optional<cEmailNotificationSender> Sender(std::in_place);
    Sender->SendEmails({{Profile(), {"scanned@example.org", ""}, "Test"}});
    // The server reports this while it still holds the mail back, so the sender is certain to be
    // waiting for its reply.
    EXPECT_TRUE(NextMail().contains("scans"));
    const QDeadlineTimer Limit(10000);
    Sender.reset();
    EXPECT_FALSE(Limit.hasExpired());
}

TEST_F(cEmailScenario, AProgramThatKnowsNoPasswordTriesTheStoredOneOnlyWithItsAccount)
{
    // Sends complete settings with the password, which is then the stored one that SAME_PASSWORD
    // stands for.
    SetTrigger(0);
    tProfile Account = Profile(tProfile::eTCP, tProfile::SAME_PASSWORD);
    EXPECT_EQ(Test(Account), "Message sent");
    // It leads to the same server, but the account is judged by its text, so the stored password
    // must not go there.
    Account.mServer = "localhost";
    EXPECT_EQ(Test(Account), "The password was for another account: type it again.");
}

TEST_F(cEmailScenario, TheScheduleMailsTheLogsWhateverTheTrigger)
{
    SetTrigger(0);
    HISTORY_TRACE("Door open");
    // The clock starts at noon on a Monday, the first of the days, so the event is due at 12:01,
    // after the 60 seconds set below.
    Send("Scheduled Events Manager", 0x1000,
         cScheduledEvent{
             .mActive = true, .mType = cScheduledEvent::eEmailLogs, .mDays = {true}, .mHour = 12, .mMinute = 1});
    mClock->Set(mMonday.addSecs(60));
    Tick(50);
    const std::string Body = MailOfLogs()["body"];
    EXPECT_THAT(PromptOf(Body), AllOf(HasSubstr("SCHEDULED EMAIL OF LOGS REQUESTED"), Not(HasSubstr("Door open"))));
    EXPECT_THAT(Body, HasSubstr("Door open"));
}

TEST_F(cEmailScenario, WhatWasCopiedWithMoreThanItselfWorks)
{
    tProfile Account = Profile();
    // A login with a space behind it and an address with the name before it, as they come from the
    // clipboard. The server must get "hall" and the bare address.
    Account.mLogin += ' ';
    EXPECT_EQ(Test(Account, {"Zoe Night <zoe@example.org>", ""}), "Message sent");
    EXPECT_EQ(NextMail()["recipients"], "zoe@example.org");
}

TEST_F(cEmailScenario, ALineBreakAddsNoHeaderAndNoRecipient)
{
    // Written into the header as it is, the name would begin a second header line there. In the
    // address further down, the break would begin another command to the server.
    Test(Profile(), {"zoe@example.org", "Zoë\r\nBcc: eve@example.org"});
    auto Mail = NextMail();
    EXPECT_EQ(Mail["recipients"], "zoe@example.org");
    EXPECT_THAT(Mail["headers"], Not(HasSubstr("Bcc")));
    EXPECT_THAT(Test(Profile(), {"zoe@example.org>\r\nRCPT TO:<eve@example.org", ""}), StartsWith("Failed to Send"));
}

TEST_F(cEmailScenario, WrongSettingsDoNotCostTheMailsBehindThem)
{
    ReplaceFile(mFolder.filePath("Log.txt"), "Line");
    const sEmail Wrong = {Profile(tProfile::eTCP, "wrong"), {"zoe@example.org", ""}, "Test"};
    const sEmail Alarm = {Profile(), {"zoe@example.org", ""}, "Alarm", "Fire", false, {{mFolder.filePath("Log.txt")}}};
    const sEmail Page = {Alarm.mProfile, Alarm.mRecipient,
                         "Page",         "<p>Fire</p>",
                         true,           {{mFolder.filePath("Log.txt"), "text/plain", "log"}}};
    cEmailNotificationSender Sender;
    std::vector<bool> Errors;
    QObject::connect(&Sender, &cEmailNotificationSender::messageResult, &Sender,
                     [&](bool, bool Error) { Errors.push_back(Error); });
    // Two mails for each of two profiles. The second wrong one fails without another login, and
    // the last two share a connection.
    Sender.SendEmails({Wrong, Wrong, Alarm, Page});

    // One login for each profile.
    EXPECT_TRUE(Next().contains("login") && Next().contains("login"));
    // Read with Next(), which does not pass over logins: a third one would show up here and fail
    // the test.
    EXPECT_EQ(Next()["files"], "Log.txt=Line");
    EXPECT_THAT(NextMail(), IsSupersetOf({Pair("body", "<p>Fire</p>"), Pair("files", "None=Line")}));
    WaitUntil([&] { return Errors.size() == 4; });
    // The results come in the order of the mails: both wrong ones fail, and the two behind them
    // are still sent.
    EXPECT_THAT(Errors, ElementsAre(true, true, false, false));
}

TEST_F(cEmailScenario, EventsAreCollectedUnlessTheyAreMoreUrgent)
{
    ExpectErrorTrace("Fire");
    SetTrigger(2);
    QByteArray OlderLog;
    QTextStream Lines(&OlderLog);
    // More than the 1000 events a mail may hold, so the oldest have to be left out. "Chatter 0"
    // can stand for the very first alone, as no number has a leading zero.
    for (int i = 0; i < 1100; ++i) {
        sTraceEvent Event;
        Event.mDateTime = mMonday;
        Event.mText = "Chatter " + std::to_string(i);
        Lines << Event;
    }
    // The stream keeps a buffer of its own; without this the end of the log would be missing from
    // OlderLog.
    Lines.flush();
    WaitForLog();
    ReplaceFile(cFileLocations::EventLogDirectory() + "UnitEventLog.log.1", OlderLog);
    for (int i = 1; i <= 25; ++i)
        NOTIF_TRACE("Notice %d.", i);
    const std::string Body = MailOfLogs()["body"];
    // Newest first and at most 20: of 25 notices, 25 down to 6 are named as prompts and 5 is not.
    EXPECT_THAT(PromptOf(Body), AllOf(ContainsRegex("Notice 25.*Notice 6\\."), Not(HasSubstr("Notice 5."))));
    EXPECT_THAT(Body, AllOf(HasSubstr("Logs (Limited to last 1000 events):\n"), Not(HasSubstr("Chatter 0"))));

    NOTIF_TRACE("Later");
    WaitForLog();
    // Two seconds in which the notice must wait, since a mail has just gone out. The error is more
    // urgent: it prompts one at once and takes the notice along. Had the notice prompted its own,
    // that mail would be read below and lack "Fire".
    Tick(100);
    ERR_TRACE("Fire");
    EXPECT_THAT(PromptOf(MailOfLogs()["body"]), ContainsRegex("Fire.*Later"));
}

} // namespace
