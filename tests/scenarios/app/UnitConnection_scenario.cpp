/*
 * Connects the application to unit processes on this machine and checks what the user sees: names,
 * captions and dialogs. Signals to the process stand for units that die or fall silent, and a
 * mirror with a connection of its own plays a second user who changes the same unit. Dialogs()
 * hands over what has been shown since it was last asked, so where a test calls it matters. Where
 * broadcasts cannot be had, the finder is told by hand what it would have heard.
 */
#include "UnitProcessTest.h"

#include "app/hub/ParamHub.h"
#include "app/hub/UnitMirror.h"
#include "zunet/transport/NetworkConnection.h"

#include <QTemporaryDir>
#include <QTimer>
#include <QWindow>

#include <csignal>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

using cUnitConnectionScenario = cUnitProcessTest;

TEST_F(cUnitConnectionScenario, ConnectsByNameAndByAddress)
{
    StartUnit();
    const auto *Available = static_cast<cAvailableUnitList *>(mManager.availableUnitsForConnection());
    if (qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
        mFinder.UnitSeen({QHostAddress(QHostAddress::LocalHost), "Zem-32", "Varrow Find", ""});
    EXPECT_TRUE(WaitUntil([&] { return !Available->isEmpty(); }));

    // The caption shows the address only to those who connected by it; the name is the unit's own
    // in both cases.
    for (const QString NameOrAddress : {"Zem-32", "127.0.0.1"}) {
        Connect(NameOrAddress);
        EXPECT_THAT(Dialogs(), IsEmpty());
        EXPECT_EQ(mManager.connectedUnitName(), "Zem-32");
        EXPECT_EQ(mManager.connectedUnitNameOrAddress(), NameOrAddress);
        EXPECT_EQ(mManager.connectedUnitCaption(), NameOrAddress == "Zem-32" ? "Zem-32" : "Zem-32 (127.0.0.1)");
        EXPECT_FALSE(mManager.isRunningOffline());
        EXPECT_TRUE(Disconnects());
        EXPECT_THAT(Dialogs(), ElementsAre("Disconnected from Zem-32"));
    }
    // Two connections, one by name and one by address, leave a single entry, under the name.
    EXPECT_THAT(mManager.lastConnectedUnits(), ElementsAre("Zem-32"));
}

TEST_F(cUnitConnectionScenario, AUnitThatHasTheAddressOfAnotherIsNotTakenForIt)
{
    StartUnit();
    // The finder now believes Chapel to be at the address where Zem-32 runs, as after an address
    // has changed hands. The name the unit itself gives decides.
    mFinder.UnitSeen({QHostAddress(QHostAddress::LocalHost), "Chapel", "Varrow Find", ""});
    Connect("Chapel");
    EXPECT_FALSE(mManager.connectedToUnit());
    EXPECT_THAT(Dialogs(), ElementsAre(StartsWith("Zem-32 answered instead of Chapel.")));
}

TEST_F(cUnitConnectionScenario, AWrongPasswordIsRefused)
{
    StartUnit();
    Connect("127.0.0.1", "secret");
    EXPECT_THAT(Dialogs(), ElementsAre("Unable to connect to 127.0.0.1 (invalid Admin password)"));
    Connect("127.0.0.1");
    EXPECT_TRUE(mManager.connectedToUnit());
}

TEST_F(cUnitConnectionScenario, AUnitKeepsItsNewName)
{
    const QTemporaryDir Folder;
    // Gives the name as a new connection learns it from the unit, not as this program remembers
    // it. Used as a condition to wait for, it disconnects and connects again at each try, until
    // the unit has taken the name.
    const auto NameAtNextConnection = [this] {
        EXPECT_TRUE(!mManager.connectedToUnit() || Disconnects());
        Connect("127.0.0.1");
        return mManager.connectedUnitName();
    };
    StartUnit("unit_host", {"16", Folder.path()});
    EXPECT_EQ(NameAtNextConnection(), "Zem-16");
    mManager.changeUnitName("Chapel");
    EXPECT_TRUE(WaitUntil([&] { return NameAtNextConnection() == "Chapel"; }));
    const auto IsAnnounced = [this] { return !mFinder.GetHostAddressByUnitName("Varrow Find", "Chapel").isNull(); };
    EXPECT_TRUE(qEnvironmentVariableIsSet("ZEM_NO_BROADCAST") || WaitUntil(IsAnnounced));
    EXPECT_TRUE(Disconnects());
    StopUnit();

    // The same folder as before: the name can only come from what the first process stored there.
    StartUnit("unit_host", {"16", Folder.path()});
    EXPECT_EQ(NameAtNextConnection(), "Chapel");
}

TEST_F(cUnitConnectionScenario, ANewNameIsShownAtOnceWhoeverHasGivenIt)
{
    const auto IsCalled = [this](const char *Name) {
        return WaitUntil([&] { return mManager.connectedUnitCaption() == QString(Name) + " (127.0.0.1)"; });
    };
    StartUnit("unit_host", {"16"});
    Connect("127.0.0.1");
    mManager.changeUnitName("Chapel ");
    EXPECT_TRUE(IsCalled("Chapel"));

    cUnitMirror Colleague("Colleague", "127.0.0.1/Box Identification", 0);
    Colleague.Request(M_SET_UNIT_NAME, "Crypt");
    if (qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
        mFinder.UnitSeen({QHostAddress(QHostAddress::LocalHost), "Crypt", "Varrow Find", ""});
    EXPECT_TRUE(IsCalled("Crypt"));
    // Back to the name it had before the colleague's, which must not be mistaken for no change.
    mManager.changeUnitName("Chapel");
    EXPECT_TRUE(IsCalled("Chapel"));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cUnitConnectionScenario, NameAndNetworkSettingsOfOthersAreTakenOver)
{
    StartUnit("unit_host", {"16"});
    Connect("127.0.0.1");
    cUnitMirror Colleague("Colleague", "127.0.0.1/Box Identification", 0);
    bool HasAnswered = false;
    Colleague.OnAnswer(M_REPLY_OK, [&](const cZuNetMessage &) { HasAnswered = true; });
    Colleague.Request(M_SET_UNIT_NAME, "Crypt");
    Colleague.Request(M_SET_NETWORK_SETTINGS, sNetworkSettings{.mIPAddress = "10.0.0.5"});
    // Sent last and on the same connection, so its answer comes after the unit has received both
    // changes.
    Colleague.Request(M_GET_NETWORK_SETTINGS);
    ASSERT_TRUE(WaitUntil([&] { return HasAnswered; }));
    // The address is asked for here, while the name has to have arrived without a question.
    mManager.askForNetworkSettings();
    EXPECT_TRUE(WaitUntil([&] { return mManager.connectedUnitIPAddress() == "10.0.0.5"; }));
    EXPECT_EQ(mManager.connectedUnitName(), "Crypt");
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cUnitConnectionScenario, TheEndOfTheProgramEndsListening)
{
    // A new hub for each call reads the state from the unit itself, apart from the program under
    // test, whose own idea of it would prove nothing.
    const auto UnitListensTo = [](const QList<int> &Point) {
        cParamHub Unit("Witness", "127.0.0.1/Monitor Manager", 3);
        const cParamHubMultiValDriver *Source = Unit.MultiUBYTEDriverForParam(0x1000, 0);
        return WaitUntil([&] { return Source->value() == Point; });
    };
    StartUnit("unit_host", {"16"});
    Connect("127.0.0.1");
    mManager.monitorInputPoint(4, 2);
    EXPECT_TRUE(UnitListensTo({2, 0, 4, 4}));
    // The first program ends while it listens. After the second has connected, the unit must
    // report {0} and no longer the point chosen with (4, 2).
    Restart();
    Connect("127.0.0.1");
    EXPECT_TRUE(UnitListensTo({0}));
}

TEST_F(cUnitConnectionScenario, AfterASilenceOnlyTheUnitsAnswerShowsThatEverythingHasArrived)
{
    StartUnit();
    Connect("127.0.0.1");
    cNetworkConnection &Network = *cNetworkConnection::Instance();
    const UWORD Unit = Network.GetConnectionIDFromHostName("127.0.0.1");
    // Stopped before the warning is given, so that the unit has no chance to answer and end the
    // silence. The warning is emitted by hand to save the wait for a real one.
    kill(pid_t(mUnit.processId()), SIGSTOP);
    emit Network.UnitLowTTLWarning(Unit, true);
    EXPECT_TRUE(WaitUntil([this] { return mManager.unitIsSilent(); }));
    mManager.requestUnitRestart();
    EXPECT_THAT(Dialogs(), ElementsAre(StartsWith("Zem-32 does not answer."))) << "it would restart later";
    emit Network.UnitLowTTLWarning(Unit, false);
    // Gives the withdrawn warning the chance to have an effect. Without it the next check would
    // pass merely because nothing had been handled yet.
    QCoreApplication::processEvents();
    EXPECT_TRUE(mManager.unitIsSilent());
    // From here on the unit can answer, and that answer is what ends the silence.
    kill(pid_t(mUnit.processId()), SIGCONT);
    EXPECT_TRUE(WaitUntil([this] { return !mManager.unitIsSilent(); }));
}

TEST_F(cUnitConnectionScenario, WhoDisconnectsHearsThatTheLastChangesMayBeLost)
{
    StartUnit();
    Connect("127.0.0.1");
    kill(pid_t(mUnit.processId()), SIGSTOP);
    EXPECT_TRUE(Disconnects());
    EXPECT_THAT(Dialogs(), ElementsAre(testing::EndsWith("Your last changes may arrive late or not at all.")));
    kill(pid_t(mUnit.processId()), SIGCONT);
}

TEST_F(cUnitConnectionScenario, WhoClosesTheWindowHearsItToo)
{
    StartUnit();
    Connect("127.0.0.1");
    kill(pid_t(mUnit.processId()), SIGSTOP);
    cNetworkConnection &Network = *cNetworkConnection::Instance();
    emit Network.UnitLowTTLWarning(Network.GetConnectionIDFromHostName("127.0.0.1"), true);
    QWindow Main;
    Main.show();
    // A timer of 0 fires once the event loop runs. Closing the window before that would be too
    // early to end exec(), which returns when the last window is closed.
    QTimer::singleShot(0, [&] {
        mManager.closingMainWindow();
        Main.close();
    });
    QCoreApplication::exec();
    EXPECT_THAT(Dialogs(), ElementsAre(testing::EndsWith("Your last changes may arrive late or not at all.")));
    kill(pid_t(mUnit.processId()), SIGCONT);
}

TEST_F(cUnitConnectionScenario, UnitsThatDoNotFitAreRefused)
{
    struct sUnit {
        QStringList mSays;
        std::string mDialog;
    };
    // The last entry shows which version fits: V1.30 gets as far as the boot status. The first two
    // differ from it in the version, the third only in the type, and the fourth reports a status
    // other than 0.
    const sUnit UNITS[] = {
        {{"Zem-64-Unit V1.20 - Rev. 1", "0"}, "Unable to connect to 127.0.0.1 (Incompatible version)"},
        {{"Zem-64-Unit V2.30 - Rev. 1", "0"}, "Unable to connect to 127.0.0.1 (Incompatible version)"},
        {{"Zem-8-Unit V1.30 - Rev. 1", "0"}, "Unable to connect to 127.0.0.1 (Incompatible version)"},
        {{"Zem-64-Unit V1.30 - Rev. 1", "2"},
         "Error connecting to 127.0.0.1...\nHardware failure: Failed to program Mixer FPGA"},
    };
    for (const sUnit &Unit : UNITS) {
        StartUnit("OtherUnit", Unit.mSays);
        Connect("127.0.0.1");
        EXPECT_THAT(Dialogs(), ElementsAre(Unit.mDialog));
        StopUnit();
    }
}

// One way to lose a unit, and the dialog it must lead to.
struct sEnd {
    // Becomes the end of the test's name, so it has to be unique and made of letters, digits or
    // underscores.
    const char *mName;
    int mSignal;
    /// Before the end of the connecting, too.
    bool mAtOnce;
    std::string mDialog;
};

// The parameter comes on top of the shared fixture, so the tests above run once and this one once
// for each sEnd.
class cLostUnitScenario : public cUnitConnectionScenario, public testing::WithParamInterface<sEnd> { };

TEST_P(cLostUnitScenario, TheNextAttemptWorks)
{
    LoseSilentUnitsSoon();
    StartUnit();
    mManager.connectToUnit("127.0.0.1", "Admin", "");
    // The name is known before connecting is complete, so waiting for it strikes in the middle;
    // the other branch lets connecting finish first.
    if (GetParam().mAtOnce)
        EXPECT_TRUE(WaitUntil([this] { return mManager.connectedUnitName() == "Zem-32"; }));
    else
        EXPECT_TRUE(ConnectionEnds());
    // After SIGKILL the kernel closes the sockets and the application sees the end at once. After
    // SIGSTOP they stay open, and only the missing answers tell.
    kill(pid_t(mUnit.processId()), GetParam().mSignal);
    EXPECT_TRUE(WaitUntil([this] { return !mManager.connectingToUnit() && !mManager.connectedToUnit(); }));
    EXPECT_THAT(Dialogs(), ElementsAre(GetParam().mDialog));
    // Ends a unit that is merely stopped as well, so that the next one can have its port.
    StopUnit();

    StartUnit();
    Connect("127.0.0.1");
    EXPECT_TRUE(mManager.connectedToUnit());
    EXPECT_THAT(Dialogs(), IsEmpty());
}

// Only a unit that falls silent after connecting brings the hint about last changes; during
// connecting the user could not have made any.
INSTANTIATE_TEST_SUITE_P(, cLostUnitScenario,
                         testing::Values(sEnd{"Killed", SIGKILL, false, "Disconnected from Zem-32"},
                                         sEnd{"KilledWhileConnecting", SIGKILL, true, "Disconnected from Zem-32"},
                                         sEnd{"Stopped", SIGSTOP, false,
                                              "Lost connection to Zem-32\nIt did not answer. Your last changes may "
                                              "arrive late or not at all."},
                                         sEnd{"StoppedWhileConnecting", SIGSTOP, true, "Lost connection to Zem-32"}),
                         [](const auto &Info) { return std::string(Info.param.mName); });

} // namespace
