// Controllers on real sockets, against a Zem-16 whose ticks are given by hand.

#include "ScriptedPlayer.h"
#include "SoundTest.h"
#include "Stories.h"

#include "model/controllers/SoftControlSetting.h"
#include "model/protocol/Scenes.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDir>
#include <QHostAddress>
#include <QProcess>
#include <QRegularExpression>
#include <QSslSocket>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// In the hexadecimal texts S stands for the head of the unit's system-exclusive messages.
QByteArray Bytes(QByteArray Hex)
{
    return QByteArray::fromHex(Hex.replace("S", "F0 00 7F 3C 50 12 01 00"));
}

// A test works the unit from two sides: as a controller on a socket through Say, and as a screen
// through SendBytes and Shown. Listen has to come before Connect, since nothing serves the port
// until then. Plain MIDI is on port 51325, TLS on 51327.
class cMIDIScenario : public cSoundTest {
protected:
    using tClient = std::unique_ptr<QSslSocket>;

    // Despite its name this call also closes the MIDI clients, as
    // TwentyAreServedAndTheLastBytesOfOneThatLeavesCount checks.
    ~cMIDIScenario() override { mUnit->DestroyEmailNotificationManagerThread(); }

    QString Listen(cVelIdentification::eTCPMIDISecurity Security = cVelIdentification::TCP_MIDI_PLAIN)
    {
        const cPollLock Lock;
        return mUnit->StartTCPMIDIServer(QHostAddress::LocalHost, Security);
    }

    // Works the sockets and the unit in turn until the condition holds: each round handles the
    // waiting events and then gives one tick. A condition that holds at once costs no tick. After
    // two minutes it gives up and returns false.
    static bool Until(const std::function<bool()> &IsDone)
    {
        for (const QDeadlineTimer Limit(120000); !IsDone(); Tick()) {
            if (Limit.hasExpired())
                return false;
            QCoreApplication::processEvents();
        }
        return true;
    }
    static bool IsClosed(const tClient &Client)
    {
        return Until([&] { return Client->state() == QAbstractSocket::UnconnectedState; });
    }

    // Connected means only that the system has taken the connection; the unit may not have looked
    // at it yet, or may close it again. From is the client's own address, for the test in which a
    // second address matters.
    static tClient Open(quint16 Port = 51325, const char *From = "127.0.0.1")
    {
        auto Client = std::make_unique<QSslSocket>();
        Client->bind(QHostAddress(From));
        Client->connectToHost(QHostAddress::LocalHost, Port);
        EXPECT_TRUE(Client->waitForConnected());
        // Without this, small messages could be held back until earlier ones are acknowledged.
        Client->setSocketOption(QAbstractSocket::LowDelayOption, 1);
        return Client;
    }
    /// When the unit serves it.
    tClient Connect()
    {
        // Even an empty Say sends its marks and waits for their answers, so the unit is serving
        // the client when this returns. Clients made one after the other are therefore numbered in
        // that order.
        tClient Client = Open();
        Say(Client, "");
        return Client;
    }
    static tClient LogIn(const QByteArray &Login)
    {
        tClient Client = Open(51327);
        // MakeCredentials signs the certificate with its own key, which verification would not
        // accept.
        Client->setPeerVerifyMode(QSslSocket::VerifyNone);
        Client->startClientEncryption();
        EXPECT_TRUE(Client->waitForEncrypted());
        Client->write(Login);
        // A refused login gets no text and is cut off, so either of the two ends the wait.
        Until([&] { return Client->bytesAvailable() > 0 || Client->state() == QAbstractSocket::UnconnectedState; });
        return Client;
    }

    /// What the client has heard until these bytes have had their effect. A question for the colour of a group that
    /// there is not marks the end, and a second one that the tick is over.
    QByteArray Say(const tClient &Client, const QByteArray &Hex)
    {
        Client->write(Bytes(Hex));
        QByteArray Heard;
        for (int Round = 0; Round < 2; ++Round) {
            // Marks run from 0x40 to 0x7F and then start again. Each differs from the one before,
            // so a late answer can't pass for that of the next question.
            const QByteArray Group = QByteArray::number(64 + mMarks++ % 64, 16);
            const QByteArray Answer = Bytes("S 02 0C" + Group + "00 F7");
            Client->write(Bytes("S 02 0B" + Group + "F7"));
            EXPECT_TRUE(Until([&] { return (Heard += Client->readAll()).contains(Answer); }));
        }
        // Takes the marks out, so that a test sees only the rest: "90 03 3F 03 00 S 02 0C 41 00
        // F7" becomes "90 03 3F 03 00". Marks are removed as questions too, not only as answers.
        return QString(Heard.toHex(' ').toUpper())
            .replace("F0 00 7F 3C 50 12 01 00", "S")
            .remove(QRegExp("S 02 0[BC] [4-7]. (00 )?F7"))
            .simplified()
            .toLatin1();
    }

    /// Inputs 4 and 5, to choose from for zone 2.
    void GiveSources()
    {
        // Four numbers make one source, and the last of them is the input counted from 0: 3 is
        // input 4. There is room for 20 sources, and the numbers of the other 18 stay 0.
        std::vector<int> Sources = {1, 0, 0, 3, 1, 0, 0, 4};
        Sources.resize(80);
        SendBytes(SELECTOR, 0x1000, Sources);
    }

    static void MakeCredentials()
    {
        QDir().mkpath(cFileLocations::NetworkSettingsDirectory());
        ASSERT_EQ(QProcess::execute("openssl", {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-subj", "/CN=Hall",
                                                "-keyout", cFileLocations::TLSKeyFilePath(), "-out",
                                                cFileLocations::TLSCertificateFilePath()}),
                  0);
    }

    static constexpr char SELECTOR[] = "Source Select Controller 02";
    int mMarks = 0;
};

TEST_F(cMIDIScenario, EveryValueIsSetAskedForAndReported)
{
    // Each row takes one value round: the client sends mSet and a screen then has mShown;
    // mQuestion gets mAnswer; a screen sets mOnScreen and the client hears mReport. In the first
    // row 40 mutes strip 3, the answer says 7F, and unmuting is reported as 3F. The 03 00 behind a
    // note is its release and changes nothing. mOnScreen has to differ from mShown, or there would
    // be nothing to report.
    const struct {
        const char *mObject;
        UWORD mParameter;
        const char *mSet;
        std::vector<int> mShown;
        const char *mQuestion, *mAnswer;
        std::vector<int> mOnScreen;
        const char *mReport;
    } CASES[] = {
        {"Mixer", 0x7083, "90 03 40 03 00", {1}, "00 01 09 03", "90 03 7F 03 00", {0}, "90 03 3F 03 00"},
        {"Mixer", 0x71C1, "91 01 7F", {1}, "01 01 09 01", "91 01 7F 01 00", {0}, "91 01 3F 01 00"},
        {"Mixer", 0x72DF, "92 1F 7F", {1}, "02 01 79 1F", "92 1F 7F 1F 00", {0}, "92 1F 3F 1F 00"},
        {"Mixer",
         0x7005,
         "B0 63 05 B0 62 17 B0 06 69",
         {0x80, 0},
         "00 01 0B 17 05",
         "B0 63 05 62 17 06 69",
         {0, 0},
         "B0 63 05 62 17 06 00"},
        {"Mixer",
         0x7102,
         "B1 63 02 62 17 06 7F",
         {0x8A, 0},
         "01 01 0B 17 02",
         "B1 63 02 62 17 06 7F",
         {0x40, 0},
         "B1 63 02 62 17 06 01"},
        {"Mixer",
         0x7284,
         "B2 63 04 62 17 06 01",
         {0x50, 0x74},
         "02 01 0B 17 04",
         "B2 63 04 62 17 06 01",
         {0x90, 0},
         "B2 63 04 62 17 06 7F"},
        {"Digital Attenuator Input Channel 02",
         0x1000,
         "B0 63 01 62 18 06 7F",
         {0x98, 0},
         "00 01 0B 18 01",
         "B0 63 01 62 18 06 7F",
         {0x80, 0},
         "B0 63 01 62 18 06 3F"},
        {"Unit Analogue Input, Number 03",
         0x1001,
         "B0 63 02 62 19 06 7F",
         {0xBC, 0},
         "00 01 0B 19 02",
         "B0 63 02 62 19 06 7F",
         {0x81, 0},
         "B0 63 02 62 19 06 00"},
        {"Unit Analogue Input, Number 03",
         0x1004,
         "B0 63 02 62 1A 06 40",
         {1},
         "00 01 0B 1A 02",
         "B0 63 02 62 1A 06 7F",
         {0},
         "B0 63 02 62 1A 06 3F"},
        {"Unit Analogue Input, Number 03",
         0x1003,
         "B0 63 02 62 1B 06 7F",
         {1},
         "00 01 0B 1B 02",
         "B0 63 02 62 1B 06 7F",
         {0},
         "B0 63 02 62 1B 06 3F"},
        {"Mixer",
         0x20C7,
         "S 00 02 03 01 07 69 F7",
         {0x80, 0},
         "00 01 0F 02 03 01 07",
         "S 00 02 03 01 07 69 F7",
         {0, 0},
         "S 00 02 03 01 07 00 F7"},
        {"Mixer",
         0x40C7,
         "S 00 03 03 01 07 7F F7",
         {1},
         "00 01 0F 03 03 01 07",
         "S 00 03 03 01 07 7F F7",
         {0},
         "S 00 03 03 01 07 3F F7"},
        {"Mix Mixer",
         0x2042,
         "S 01 02 01 01 02 69 F7",
         {0x80, 0},
         "01 01 0F 02 01 01 02",
         "S 01 02 01 01 02 69 F7",
         {0, 0},
         "S 01 02 01 01 02 00 F7"},
        {"Mix Mixer",
         0x4042,
         "S 01 03 01 01 02 7F F7",
         {1},
         "01 01 0F 03 01 01 02",
         "S 01 03 01 01 02 7F F7",
         {0},
         "S 01 03 01 01 02 3F F7"},
    };
    // Of the 16 inputs only the third has a preamp.
    std::vector<int> Patch;
    for (int Input = 0; Input < 64; ++Input)
        Patch.insert(Patch.end(), {Input == 2 ? 0 : 1, 0, Input == 2 ? 2 : 0});
    SendBytes("Channel Mapper", 0x1000, Patch);
    Listen();
    const tClient Client = Connect();
    // Levels of parameter 17 at the edges: {0x90, 0} is more than the {0x8A, 0} that 7F sets, and
    // is still reported as 7F. {0x40, 0} is reported as 01, while {0, 0} gives 00.
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mSet);
        const auto Before = Shown(Case.mObject, Case.mParameter);
        Say(Client, Case.mSet);
        EXPECT_NE(Before, Case.mShown);
        EXPECT_THAT(mOther.Received(mShown[{Case.mObject, Case.mParameter}]).back(), Case.mShown);
        EXPECT_EQ(Say(Client, QByteArray("S") + Case.mQuestion + "F7"), Case.mAnswer);
        SendBytes(Case.mObject, Case.mParameter, Case.mOnScreen);
        EXPECT_EQ(Say(Client, ""), Case.mReport);
    }
    EXPECT_EQ(Say(Client, "S 00 01 0B 19 09 F7"), "B0 63 09 62 19 06 00");
    EXPECT_EQ(Say(Client, "B0 63 09 62 1B 06 7F"), "B0 63 09 62 1B 06 3F") << "there is no preamp";
}

TEST_F(cMIDIScenario, ThePreampsOfBothPortsAreSetAndReported)
{
    Stop();
    Start(nZemUnitType::ZEM_64_VARROW, "With Tether");
    // Inputs 1 and 3 are on the sixth Tether input, input 2 on that of the I/O port.
    std::vector<int> Patch;
    for (int Input = 0; Input < 64; ++Input)
        Patch.insert(Patch.end(), {Input > 2 ? 1 : Input == 1 ? 7 : 8, 0, Input > 2 ? 0 : 5});
    SendBytes("Channel Mapper", 0x1000, Patch);
    Listen();
    const tClient Client = Connect();
    SendBytes("Unit Tether Analogue Input, Number 06", 0x1003, {1});
    // One preamp feeds two strips, so its one change is reported for each of them.
    EXPECT_EQ(Say(Client, ""), "B0 63 00 62 1B 06 7F B0 63 02 62 1B 06 7F");
    // The fourth input gets the source of the first.
    std::copy_n(Patch.begin(), 3, Patch.begin() + 9);
    SendBytes("Channel Mapper", 0x1000, Patch);
    EXPECT_EQ(Say(Client, ""), "B0 63 03 62 19 06 00 B0 63 03 62 1A 06 3F B0 63 03 62 1B 06 7F");
    Say(Client, "B0 63 01 62 19 06 7F");
    EXPECT_THAT(Shown("Port B Analogue Input, Number 06", 0x1001), ElementsAre(0xBC, 0));
}

TEST_F(cMIDIScenario, WhatTheUnitDoesNotUnderstandOnlyGoesOnToTheOthers)
{
    Listen();
    const tClient Client = Connect(), Other = Connect();
    const auto Before = Status("Mixer");
    // Each of these is passed on but has no effect here: 90 10, for one, names a 17th input on a
    // unit with 16. The sender hears nothing, and the other client gets the bytes unchanged.
    for (const QByteArray Hex : {"90 10 7F", "91 28 7F", "93 00 7F", "80 00 7F", "90 00 00", "C1 00", "F1 05", "F6",
                                 "F8", "B1 63 00 B1 62 18 B1 06 00", "S 00 02 03 00 07 69 F7", "S 00 02 03 01 40 69 F7",
                                 "S 02 02 03 01 07 69 F7", "S 00 02 03 01 07 F7", "S 01 01 0B 18 00 F7", "S 00 05 F7",
                                 "S 00 09 10 F7", "S 00 07 14 F7", "F0 01 02 F7"}) {
        EXPECT_EQ(Say(Client, Hex), "");
        EXPECT_EQ(Say(Other, ""), Hex);
    }
    // These aren't whole messages and reach nobody: data without a status byte, a note cut short
    // by the mark that follows it, and a system-exclusive message of 1025 bytes, 1023 of them
    // data.
    for (const QByteArray &Hex : {QByteArray("F7 01 02"), QByteArray("90 01"), "F0" + QByteArray(2046, '1') + "F7"}) {
        Say(Client, Hex);
        EXPECT_EQ(Say(Other, ""), "");
    }
    EXPECT_EQ(Status("Mixer"), Before);
}

TEST_F(cMIDIScenario, StepsGoOnFromTheUnitsLevelAndAPairHasOne)
{
    Reconfigure([](auto &Configuration) { Configuration.SetInputPairStereo(0, true); });
    Route(0, 5, 0);
    Listen();
    const tClient Client = Connect();
    // The steps name strip 01 and the question strip 00. Both belong to one pair, so the answer
    // shows where the steps have led.
    EXPECT_EQ(Say(Client, "B0 63 01 62 20 06 7F 06 7F 06 3F 06 40 S 00 01 0B 17 00 F7"), "B0 63 00 62 17 06 6A");
    EXPECT_EQ(Say(Client, "S 00 04 01 01 05 3F F7 S 00 01 0F 02 00 01 05 F7"), "S 00 02 00 01 05 68 F7");
    // No 63 comes here, so strip 01 from the first string still holds, in spite of the questions
    // between. The step up after 7F finds the level at its top and adds nothing, which leaves the
    // 10 in the expectation below.
    Say(Client, "B0 62 17 06 7F 62 20 06 7F S 00 02 00 01 05 69 F7");
    EXPECT_THAT(InputInto(1, 5), Is(10 - 6));
}

TEST_F(cMIDIScenario, TheRightHalfOfAPairIsToldWhenThePairEnds)
{
    Listen();
    const tClient Client = Connect();
    SendBytes("Mixer", 0x7001, {0x80, 0});
    EXPECT_EQ(Say(Client, ""), "B0 63 01 62 17 06 69");
    Reconfigure([](auto &Configuration) { Configuration.SetInputPairStereo(0, true); });
    SendBytes("Mixer", 0x7000, {0x8A, 0});
    EXPECT_EQ(Say(Client, ""), "B0 63 00 62 17 06 7F");
    // A controller that comes now gets the answer of the left half.
    EXPECT_EQ(Say(Client, "S 00 01 09 01 F7"), "90 00 3F 00 00");
    Reconfigure([](auto &Configuration) { Configuration.SetInputPairStereo(0, false); });
    // The right half had the level 69 of its own. When the pair ends it keeps the pair's 7F, and
    // the controller, which was told only of strip 00 meanwhile, now hears its mute and level.
    EXPECT_EQ(Say(Client, ""), "90 01 3F 01 00 B0 63 01 62 17 06 7F");
}

TEST_F(cMIDIScenario, WhoChoosesASourceForTheRightHalfOfAPairGetsItInThePair)
{
    // Zone 2 has a list from before the pair.
    GiveSources();
    Reconfigure([](auto &Configuration) { Configuration.SetZonePairStereo(0, true); });
    std::vector<int> Sources = {1, 0, 0, 5, 1, 0, 0, 6};
    Sources.resize(80);
    SendBytes("Source Select Controller 01", 0x1000, Sources);
    Listen();
    const tClient Client = Connect();
    EXPECT_THAT(Say(Client, "S 00 08 01 01 F7").toStdString(), HasSubstr("S 00 08 00 01"));
    // The second source of zone 1 is input 7, index 6, and it goes into zone 00, the left half.
    // The older list of zone 2 would have given input 5.
    EXPECT_THAT(Shown("Mixer", 0x2000 + 64 * 6), ElementsAre(0x80, 0));
    EXPECT_THAT(Say(Client, "S 00 01 0F 08 01 F7").toStdString(), HasSubstr("S 00 08 00 02 01"));
}

TEST_F(cMIDIScenario, OthersTakeAValueForThatOfItsStripWhateverTheyHeardMeanwhile)
{
    Listen();
    const tClient Client = Connect(), Other = Connect();
    Say(Client, "B0 63 05 62 17 06 40");
    SendBytes("Mixer", 0x7002, {0x80, 0});
    EXPECT_EQ(Say(Other, ""), "B0 63 05 B0 62 17 B0 06 40 B0 63 02 62 17 06 69");
    Say(Client, "B0 06 41 06 42");
    // Client still means strip 05, but Other last heard of strip 02. The unit therefore puts 63 05
    // and 62 17 before the first value. The second needs neither, as nothing came between.
    EXPECT_EQ(Say(Other, ""), "B0 63 05 B0 62 17 B0 06 41 B0 06 42");
}

TEST_F(cMIDIScenario, ControllersHaveWhatTheUnitHoldsAfterARecall)
{
    GiveSources();
    for (const int Preset : {0, 1}) {
        SendBytes(SELECTOR, 0x1040, {Preset});
        SendBytes("Mixer", 0x7083, {Preset});
        // The values have to be in the unit before the store, and the store has to be done before
        // the next round changes them.
        Tick(5);
        Send("Unit Scene Manager", M_SCENE_STORE, UWORD(Preset));
        Tick(5);
    }
    Listen();
    const tClient Client = Connect();
    // The reports of a recall may be spread over several ticks, so this goes on until a Say brings
    // nothing. The size limit ends it if the unit never falls silent.
    const auto Heard = [&](const QByteArray &Hex) {
        QByteArray All = Say(Client, Hex);
        for (QByteArray More; !(More = Say(Client, "")).isEmpty() && All.size() < 10000;)
            All += " " + More;
        return All.toStdString();
    };
    EXPECT_THAT(Heard("C0 00"), HasSubstr("S 00 08 01 00"));
    // A button's string that recalls presets, and then sets something else than they have.
    EXPECT_THAT(Heard("C0 01 C0 01 90 03 3F"), testing::ContainsRegex("90 03 7F 03 00.* 90 03 3F 03 00"));
    EXPECT_THAT(Shown("Mixer", 0x7083), ElementsAre(0));
    for (const char *const Before : {"", "C0 00 "})
        EXPECT_THAT(Heard(QByteArray(Before) + "B0 63 03 62 19 06 13"), HasSubstr("63 03 62 19 06 00")) << "no preamp";
    // The answer is the preset recalled last, bank 00 and number 00.
    EXPECT_EQ(Heard("C0 07"), "B0 00 00 C0 00") << "that preset is empty";
}

TEST_F(cMIDIScenario, MessagesMayBeCutAnywhereAndTwoClientsMayInterleave)
{
    Listen();
    const tClient First = Connect(), Second = Connect(), Listener = Connect();
    // Both strings have 22 bytes, as the loop takes one of each in turn. They set different
    // values, so it would show if the half messages of the two clients were mixed up.
    const QByteArray Mine = Bytes("B0 63 05 62 17 06 69 S 00 03 03 01 07 7F F7");
    const QByteArray Yours = Bytes("B1 63 02 62 17 06 7F S 00 03 04 01 07 7F F7");
    // A real-time byte behind each tells that it has been read.
    for (int i = 0; i < Mine.size(); ++i) {
        for (const auto &[Client, Byte] : {std::pair(&First, Mine[i]), {&Second, Yours[i]}}) {
            (*Client)->write(QByteArray(1, Byte) + '\xF8');
            ASSERT_TRUE(Until([&] { return Listener->readAll().contains('\xF8'); }));
        }
    }
    EXPECT_THAT(Shown("Mixer", 0x7005), ElementsAre(0x80, 0));
    EXPECT_THAT(Shown("Mixer", 0x7102), ElementsAre(0x8A, 0));
    EXPECT_THAT(Shown("Mixer", 0x40C7), ElementsAre(1));
    EXPECT_THAT(Shown("Mixer", 0x4107), ElementsAre(1));
}

TEST_F(cMIDIScenario, APresetIsRecalledOnceAndControllersHearItsStringAndWhatHasChanged)
{
    // The string mutes the first input of outside gear, and takes it to the preset of the same number.
    SendBytes("Scene Custom MIDI", 0x100, {8, 0x90, 0x00, 0x7F, 0xB0, 0x00, 0x01, 0xC0, 0x02});
    // 130 is bank 01 and number 02: 1 * 128 + 2. The level and the mute below are changed after
    // the store, so that the recall has something to put back.
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(130));
    Tick(5);
    const char NAME[] = "Scene Custom MIDI";
    Send("Unit Scene Manager", M_SCENE_ADD_OBJECT, UWORD(130), std::span(NAME, sizeof NAME));
    Tick(5);
    SendBytes("Mixer", 0x7005, {0x80, 0});
    SendBytes("Mixer", 0x7083, {1});
    Listen();
    const tClient Client = Connect();
    // Bank 04 is not taken, so 01 stays in force and C0 02 recalls 130.
    QByteArray Heard = Say(Client, "B0 00 01 B0 00 04 C0 02 90 01 7F");
    for (QByteArray More; !(More = Say(Client, "")).isEmpty() && Heard.size() < 10000;)
        Heard += " " + More;
    for (const char *Once : {"90 00 7F B0 00 01 C0 02", "B0 63 05 62 17 06 00", "90 03 3F 03 00"})
        EXPECT_EQ(Heard.count(Once), 1) << Once << " in " << Heard.toStdString();
    // The 90 00 7F in the preset's string is for outside gear: the unit sends it and doesn't mute
    // its own first input by it. The client's 90 01 7F behind the recall does count.
    EXPECT_THAT(Shown("Mixer", 0x7080), ElementsAre(0));
    EXPECT_THAT(Shown("Mixer", 0x7081), ElementsAre(1));
    // 3 * 128 + 0x75 is 501. Nothing is recalled there, and the question still gets bank 01 and
    // number 02.
    EXPECT_EQ(Say(Client, "B0 00 03 C0 75 S 00 01 0C F7"), "B0 00 01 C0 02");
}

/// A control system sends all that a button does in one string.
TEST_F(cMIDIScenario, AStringDoesWhatItsMessagesDoOneByOne)
{
    GiveSources();
    cSoftControlSetting Key;
    Key.mFunction = cSoftControlSetting::eInputMute;
    Key.mMute = {7, 0, sMuteData::eToggle, false};
    cZuNetMessage Setting;
    Key.SetLengthAndPackMessage(Setting);
    Send("MIDI Soft Control Manager", 0x1000, Setting);
    WaitForLinks();
    // Hides the fixture's Say. It hands the bytes to the unit without a socket and waits for
    // nothing, so the ticks are left to the caller.
    const auto Say = [this](const QByteArray &Hex) {
        const QByteArray Message = Bytes(Hex);
        SendBytes("MIDI Manager", 0x1000, {Message.begin(), Message.end()});
    };
    // Presets, sources, a key, steps, levels, and a question that brings a level forward.
    const QByteArray MESSAGES[] = {
        "C0 00",
        "C0 01",
        "S 00 08 01 00 F7",
        "S 00 08 01 01 F7",
        "S 00 07 00 F7",
        "B0 63 05 62 20 06 7F",
        "B0 63 06 62 17 06 30",
        "B0 63 06 62 17 06 69 S 00 01 0B 17 06 F7",
    };
    // Preset 1 is stored before the four messages and preset 2 after they have run once, so it
    // makes a difference which of them a story recalls.
    for (const UWORD Preset : {0, 1}) {
        Send("Unit Scene Manager", M_SCENE_STORE, Preset);
        Tick(5);
        for (const int Message : {3, 4, 5, 6})
            Say(MESSAGES[Message]);
        Tick(5);
    }
    TellStories(40, [&] {
        const auto Story = *rc::gen::container<std::vector<int>>(rc::gen::inRange(0, int(std::size(MESSAGES))));
        const auto Play = [&](bool AtOnce) {
            Say("C0 00");
            Tick(5);
            QByteArray String;
            for (const int Message : Story) {
                String += MESSAGES[Message];
                // One by one, exchange sends the message and empties the string, so the Say after
                // the loop has nothing left to send. At once, the whole story goes out there.
                if (!AtOnce) {
                    Say(std::exchange(String, {}));
                    Tick(5);
                }
            }
            Say(String);
            Tick(5 + 2 * int(Story.size()));
            return std::pair(Status("Mixer"), Status(SELECTOR));
        };
        RC_ASSERT(Play(true) == Play(false));
    });
}

TEST_F(cMIDIScenario, NamesColoursAndSourcesHaveOnlyDataBytes)
{
    GiveSources();
    SendBytes(SELECTOR, 0x1015, {'A', 0});
    // The name ends in a letter of two bytes, C3 A4. Neither is a data byte, so each goes out as
    // 3F. The colour F0 goes out as 7F.
    SendBytes(SELECTOR, 0x1016, {'B', 0xC3, 0xA4, 0});
    SendBytes(SELECTOR, 0x102A, {0xF0});
    Listen();
    const tClient Client = Connect();
    EXPECT_EQ(Say(Client, "S 01 09 03 F7"), "S 01 0A 03 5A 6F 6E 65 20 34 00 00 F7");
    EXPECT_THAT(Say(Client, "S 00 0B 03 F7").toStdString(), testing::MatchesRegex("S 00 0C 03 0. F7"));
    EXPECT_THAT(Say(Client, "S 00 08 01 01 F7").toStdString(), HasSubstr("S 00 08 01 01 7F 42 3F 3F F7"));
    EXPECT_THAT(Shown("Mixer", 0x2000 + 64 * 4 + 1), ElementsAre(0x80, 0));
    // The whole list: zone 01, 02 sources, 01 chosen, the colours 00 and 7F, then each name with a
    // closing zero. A choice that isn't in the list leaves the chosen source as it was and gets
    // this answer.
    for (const char *AskedForOrNotInTheList : {"S 00 01 0F 08 01 F7", "S 00 08 01 02 F7"})
        EXPECT_EQ(Say(Client, AskedForOrNotInTheList), "S 00 08 01 02 01 00 7F 41 00 42 3F 3F 00 F7");
}

TEST_F(cMIDIScenario, SoftControlsArePressedAndCannotPressThemselvesForEver)
{
    Listen();
    const tClient Client = Connect();
    const auto SetString = [&](UWORD Key, const QByteArray &String) {
        Send("MIDI Soft Control Manager", 0x1000 + Key, UBYTE(4), UBYTE(1), UBYTE(String.size()),
             std::span(String.data(), std::size_t(String.size())));
        WaitForLinks();
    };
    SetString(19, Bytes("95 01 02"));
    EXPECT_EQ(Say(Client, "S 00 07 13 F7"), "95 01 02");

    // Has to stand before the trace comes. The string of key 0 presses key 0 twice, so one press
    // would become two, four, eight and so on.
    ExpectErrorTrace("MIDI asks for too many");
    SetString(0, Bytes("S 00 07 00 F7 S 00 07 00 F7"));
    Say(Client, "S 00 07 00 F7");
    EXPECT_EQ(Say(Client, ""), "");
}

TEST_F(cMIDIScenario, ATrackIsPlayed)
{
    const auto Player = std::make_shared<cScriptedPlayer>();
    // The player is put in while the unit is stopped, so that the unit finds both the player and
    // the track when it starts.
    mHardware.mAudioPlayer = Player;
    Stop();
    QDir().mkpath(cFileLocations::AudioFileDirectory());
    // An empty file is enough, as the player is scripted and only notes the name. The message
    // counts tracks from 0, so 04 is 00005.
    ASSERT_TRUE(QFile(cFileLocations::AudioFileDirectory() + "/00005 - Gong").open(QFile::WriteOnly));
    Start(nZemUnitType::ZEM_16_MOBBET);
    Listen();
    Say(Connect(), "S 00 06 02 04 F7 S 00 06 00 04 F7");
    EXPECT_THAT(Player->mPlayed, ElementsAre("00005 - Gong"));
}

/// A touch panel recalls a room's preset, plays its track, and asks what its channels are called now.
TEST_F(cMIDIScenario, WhatStandsBehindARecallFindsThePreset)
{
    const auto Player = std::make_shared<cScriptedPlayer>();
    mHardware.mAudioPlayer = Player;
    Stop();
    QDir().mkpath(cFileLocations::AudioFileDirectory());
    for (const char *Track : {"/00001 - Opening", "/00002 - Clue"})
        ASSERT_TRUE(QFile(cFileLocations::AudioFileDirectory() + Track).open(QFile::WriteOnly));
    Start(nZemUnitType::ZEM_16_MOBBET);
    const UWORD PRESET = 0;
    SendBytes("Input Channel Name Colour Manager", 0x1003, {'V', 'a', 'u', 'l', 't', 0});
    SendBytes("Input Channel Name Colour Manager", 0x1043, {5});
    // The preset holds "Vault" and colour 5, and the playback is added to it afterwards. Name and
    // colour are then changed, so the answers tell whether they were given before or after the
    // recall.
    Send("Unit Scene Manager", M_SCENE_STORE, PRESET);
    Send("Playback Manager", 0x1004, UWORD(1), UBYTE(0));
    const char PLAYBACK[] = "Playback Manager";
    Send("Unit Scene Manager", M_SCENE_ADD_OBJECT, PRESET, std::span(PLAYBACK, sizeof PLAYBACK));
    SendBytes("Input Channel Name Colour Manager", 0x1003, {'B', 'a', 'r', 0});
    SendBytes("Input Channel Name Colour Manager", 0x1043, {6});
    Listen();
    const QByteArray Heard = Say(Connect(), "C0 00 S 00 06 00 01 F7 S 00 09 03 F7 S 00 0B 03 F7");
    EXPECT_THAT(Player->mPlayed, ElementsAre("00001 - Opening", "00002 - Clue"));
    EXPECT_THAT(Heard.toStdString(), HasSubstr("S 00 0A 03 56 61 75 6C 74 00 00 00 F7 S 00 0C 03 05 F7"));
}

TEST_F(cMIDIScenario, ASourceTakesItsTurnInAStringAlsoWhenItIsAPreset)
{
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(0));
    // Preset 1, and input 5.
    std::vector<int> Sources = {1, 2, 0, 0, 1, 0, 0, 4};
    Sources.resize(80);
    SendBytes(SELECTOR, 0x1000, Sources);
    Listen();
    const tClient Client = Connect();
    Say(Client, "S 00 08 01 00 F7 91 01 7F S 00 08 01 01 F7");
    Say(Client, "");
    // Preset 1 was stored before this mute was set. That it is on shows that the message waited
    // for the recall and wasn't undone by it.
    EXPECT_THAT(Shown("Mixer", 0x71C1), ElementsAre(1));
    EXPECT_THAT(Shown("Mixer", 0x2000 + 64 * 4 + 1), ElementsAre(0x80, 0));
    // The input is taken out by hand. Choosing the same source again brings it back, though it was
    // the chosen one already.
    Say(Client, "S 00 02 04 01 01 00 F7 S 00 08 01 01 F7");
    EXPECT_THAT(Shown("Mixer", 0x2000 + 64 * 4 + 1), ElementsAre(0x80, 0));
}

TEST_F(cMIDIScenario, TwentyAreServedAndTheLastBytesOfOneThatLeavesCount)
{
    Listen();
    std::vector<tClient> Clients;
    while (Clients.size() < 20)
        Clients.push_back(Connect());
    // Open and not Connect, whose marks would never be answered.
    EXPECT_TRUE(IsClosed(Open()));
    Clients[6]->write(Bytes("90 02 7F"));
    // Qt sends what is still to be written before it closes the connection.
    Clients[6]->disconnectFromHost();
    EXPECT_TRUE(Until([&] { return mClient.Find("TCP MIDI Manager 07") == INVALID_HANDLE; }));
    EXPECT_THAT(Shown("Mixer", 0x7082), ElementsAre(1));
    Clients[6] = Connect();
    EXPECT_NE(mClient.Find("TCP MIDI Manager 07"), INVALID_HANDLE);
    // One address can't keep all others out.
    const tClient Other = Open(51325, "127.0.0.2");
    // A client from a second address is served although 20 are connected. The last one of the
    // first address has to go for it.
    EXPECT_EQ(Say(Other, "S 00 01 09 03 F7"), "90 03 3F 03 00");
    EXPECT_TRUE(IsClosed(Clients[19]));

    mUnit->DestroyEmailNotificationManagerThread();
    EXPECT_TRUE(IsClosed(Clients[0]));
}

TEST_F(cMIDIScenario, AFloodWaitsInTheNetworkAndWhoNeverReadsIsCutOff)
{
    Listen();
    const tClient Flood = Connect(), Client = Connect();
    // More than the buffers on the way can hold. Zeros are data bytes without a status, so they
    // have no effect of their own.
    Flood->write(QByteArray(32 << 20, 0));
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(Say(Client, "S 00 01 09 03 F7"), "90 03 3F 03 00");
    EXPECT_GT(Flood->bytesToWrite(), 0);

    // Qt now keeps one byte at most for this client, so what the unit sends to it piles up.
    Flood->setReadBufferSize(1);
    const QByteArray Noise = Bytes("F0" + QByteArray(2000, '1') + "F7").repeated(50);
    EXPECT_TRUE(Until([&] {
        // More noise is made only when Client had nothing left to read. So Client keeps up, and
        // the one that falls behind is Flood, which connected first and has number 01.
        if (Client->readAll().isEmpty())
            Send("MIDI Manager", 0x1000, std::span(Noise.data(), std::size_t(Noise.size())));
        return mClient.Find("TCP MIDI Manager 01") == INVALID_HANDLE;
    }));
}

/// Some forget a connection on which nothing passes for a few minutes.
TEST_F(cMIDIScenario, FirewallsHearOfASilentConnectionEachMinute)
{
    Listen();
    const tClient Client = Connect();
    // The system's list has the port, and in hundredths of a second when it asks the controller next.
    const QRegularExpression Next(":C87D \\S+ 01 \\S+ 02:(\\w+)");
    QRegularExpressionMatch Found;
    // C87D is port 51325. State 01 is an established connection, and 02 the timer that asks a
    // silent peer. Another timer may run for a moment, so the list is read again until this one
    // shows.
    ASSERT_TRUE(Until([&] {
        QFile List("/proc/net/tcp");
        return List.open(QFile::ReadOnly) && (Found = Next.match(List.readAll())).hasMatch();
    }));
    EXPECT_LE(Found.captured(1).toInt(nullptr, 16), 60 * 100);
}

TEST_F(cMIDIScenario, WhoGreetsWithTLSOnThePortWithoutIsNoMIDI)
{
    Listen();
    const tClient Controller = Connect(), Browser = Open();
    Browser->startClientEncryption();
    EXPECT_TRUE(IsClosed(Browser));
    // Read as MIDI, 80 2E 01 is a whole note message, so these greetings begin like a controller.
    // The C0 05 at their end would recall a preset.
    for (const char *OldGreeting :
         {"80 2E 01 03 01 00 15 00 00 00 10 07 00 C0 05", "80 2E 01 00 02 00 15 07 00 C0 05"}) {
        const tClient Scanner = Open();
        Scanner->write(Bytes(OldGreeting));
        EXPECT_TRUE(IsClosed(Scanner)) << OldGreeting;
    }
    EXPECT_EQ(Say(Controller, ""), "") << "their greetings have bytes that recall presets";
}

TEST_F(cMIDIScenario, OverTLSOnlyAnActiveUserWithHisPasswordGetsIn)
{
    cZuNetMessage Profile;
    // It is stored at 0x1003, so the 03 that opens a login means this user. The password follows
    // that byte.
    cUserProfile::PackZuNetMessage({"Ann", "", cEncryption::EncryptPassword("0123456789abcdef"), {}, true}, Profile);
    Send("User Profile Manager", 0x1003, Profile);
    MakeCredentials();
    Listen(cVelIdentification::TCP_MIDI_TLS);
    EXPECT_THAT(Shown("Box Identification", 0x1003), ElementsAre(1, 1, 0));

    // Never says a word. The logins below must neither wait for it nor lose one of the 20 places
    // to it.
    const tClient Silent = Open(51327);
    // Among these are user 03 with a wrong password and with none, and user 00 with 31 where 00 is
    // accepted below.
    for (const char *Refused : {"03 30", "03", "20 00", "FF 00", "04 00", "00 31"}) {
        const tClient Client = LogIn(Bytes(Refused));
        EXPECT_TRUE(IsClosed(Client));
        EXPECT_EQ(Client->readAll(), "") << Refused;
    }
    std::vector<tClient> Clients;
    while (Clients.size() < 20) {
        // An octal escape ends after three digits, so this is the byte 03 and then the text. What
        // stands behind the 16 characters of the password doesn't spoil the login.
        Clients.push_back(LogIn("\0030123456789abcdef and more"));
        ASSERT_EQ(Clients.back()->readAll(), "AuthOK");
    }
    EXPECT_EQ(Say(Clients[0], "90 03 7F S 00 01 09 03 F7"), "90 03 7F 03 00");
    const tClient TooMany = LogIn(Bytes("00 00"));
    EXPECT_TRUE(IsClosed(TooMany));
    EXPECT_EQ(TooMany->readAll(), "AuthOKNoSpace");
}

TEST_F(cMIDIScenario, WithoutUsableCredentialsTLSIsNotCalledActive)
{
    // The server of the round before is ended first, since Listen is to start one anew. {2, 0, 0}
    // is shown here, where a working TLS shows {1, 1, 0}.
    const auto IsRefused = [this] {
        mUnit->DestroyEmailNotificationManagerThread();
        EXPECT_THAT(Listen(cVelIdentification::TCP_MIDI_TLS).toStdString(), HasSubstr("MIDI has no TLS"));
        EXPECT_THAT(Shown("Box Identification", 0x1003), ElementsAre(2, 0, 0));
    };
    IsRefused();
    MakeCredentials();
    ASSERT_TRUE(QFile::resize(cFileLocations::TLSKeyFilePath(), 100));
    IsRefused();
}

TEST_F(cMIDIScenario, OpenSSLWorksAUnitInAnotherProcess)
{
    // The other process is given this folder, so the credentials have to be made there.
    cFileLocations::SetRoot(mFolder.filePath("Rack"));
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_64_VARROW);
    MakeCredentials();
    // Gathers the output, as the wanted text may arrive in pieces. It ends when the text is there,
    // when the process ends, or after two minutes without output.
    const auto Hears = [](QProcess &Process, const QByteArray &Wanted) {
        QByteArray Heard;
        while (!(Heard += Process.readAll()).contains(Wanted) && Process.waitForReadyRead(120000)) {
        }
        return Heard.contains(Wanted);
    };
    const QString Host = QCoreApplication::applicationDirPath() + "/unit_host";
    QProcess Unit, Client;
    Unit.start(Host, {"64", mFolder.filePath("Rack"), "tls"});
    ASSERT_TRUE(Hears(Unit, "ready"));
    Client.start("openssl", {"s_client", "-quiet", "-connect", "127.0.0.1:51327"});
    Client.write(Bytes("00 00"));
    ASSERT_TRUE(Hears(Client, "AuthOK"));
    Client.write(Bytes("90 3F 7F S 00 01 09 3F F7"));
    EXPECT_TRUE(Hears(Client, Bytes("90 3F 7F 3F 00")));

    // A connection that hasn't even begun its greeting must not keep the unit from ending.
    const tClient Silent = Open(51327);
    Unit.terminate();
    EXPECT_TRUE(Unit.waitForFinished(120000) && Client.waitForFinished(120000));
    EXPECT_EQ(Unit.exitStatus(), QProcess::NormalExit);

    // Takes the port in this process, so that the unit started next finds it in use.
    Listen();
    Unit.start(Host, {"16", mFolder.filePath("Rack")});
    EXPECT_TRUE(Hears(Unit, "MIDI cannot listen on TCP 51325"));
    Unit.kill();
    Unit.waitForFinished();
}

} // namespace
