/*
 * Links objects of this process to those of a unit run as a child process, and checks that values
 * travel both ways and that links end with their connection. The fixture starts the unit, waits
 * until it is ready and found, and records the network's signals in mSignals. The tests then link
 * objects by path, change values and compare each object's whole history. The parameterised test
 * ends the connection in three ways, brings the unit back and looks for leftovers of the old
 * links.
 */
#include "MessagingCoreTest.h"
#include "Peer.h"
#include "ValueObject.h"

#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QProcess>

#include <csignal>
#include <thread>

using testing::ElementsAre;

namespace {

// The é is the single Latin-1 byte here, the form in which the network's signals give the host
// name.
const std::string UNIT = "Caf\xE9";

/// This process and a unit in another.
class cConnectionsScenario : public cMessagingCoreTest {
protected:
    cConnectionsScenario()
    {
        // Makes a slot that notes a signal as text, such as "disconnected 1 " followed by the host
        // name. As mFinder is the context object, the connections end with it.
        const auto Note = [this](const char *What) {
            return [this, What](UWORD ConnectionId, const std::string &HostName) {
                mSignals.push_back(What + std::to_string(ConnectionId) + " " + HostName);
            };
        };
        QObject::connect(&mNetwork, &cNetworkConnection::ConnectionDisconnected, &mFinder, Note("disconnected "));
        QObject::connect(&mNetwork, &cNetworkConnection::LostComms, &mFinder, Note("lost "));
        // The global points to a member of this fixture, so the destructor has to clear it.
        gMultiUnitFinder = &mFinder;
        mFinder.StartFindingUnits("Varrow Find", false);
        mNetwork.InitialiseLostComms(100);
        StartUnit();
    }

    ~cConnectionsScenario() override
    {
        // This is SIGKILL, which ends even a unit that SIGSTOP has halted.
        mUnit.kill();
        mUnit.waitForFinished();
        mNetwork.UninitialiseLostComms();
        gMultiUnitFinder = nullptr;
    }

    void StartUnit()
    {
        // Only the error channel is forwarded; standard output stays readable for UnitSays.
        mUnit.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mUnit.start(QCoreApplication::applicationDirPath() + "/AnnouncedUnit", QStringList());
        EXPECT_TRUE(UnitSays("ready"));
        // Without broadcasts the finder is told by hand, with the name and details that the unit
        // would have announced.
        if (qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
            mFinder.UnitSeen({QHostAddress(QHostAddress::LocalHost), "Café", "Varrow Find", "V1"});
        EXPECT_TRUE(WaitUntil([&] { return !mFinder.GetFoundUnits().isEmpty(); }));
    }

    // Each poll takes the output out of the buffer, so texts have to be awaited in the order in
    // which the unit prints them.
    bool UnitSays(const char *Text)
    {
        return WaitUntil([&] { return mUnit.readAllStandardOutput().contains(Text); });
    }

    /// Delivers until the object has had these values and no others.
    static void ExpectValues(const cValueObject &Object, const std::vector<UBYTE> &Values)
    {
        // The result is not needed, as the comparison below fails if values are missing. It also
        // fails on surplus values that have come by then; later ones show in the next call, since
        // mValues is never cleared.
        WaitUntil([&] {
            Tick();
            return Object.mValues.size() >= Values.size();
        });
        EXPECT_EQ(Object.mValues, Values) << Object.GetName();
    }

    // With mSync the destination is told the source's present value at once: a new object linked
    // to a gain of 7 goes from {0} to {0, 7}.
    static void Follow(const std::string &Source, const std::string &Destination, bool Datagram, bool Bidirectional)
    {
        Link({.mSourceParam = VALUE,
              .mDestParam = VALUE,
              .mSourcePath = Source,
              .mDestinationPath = Destination,
              .mDataGram = Datagram,
              .mSync = true},
             Bidirectional);
    }

    cNetworkConnection &mNetwork = *cNetworkConnection::Instance();
    cMultiUnitFinder mFinder;
    QProcess mUnit;
    std::vector<std::string> mSignals;
    // The unit's cFollower links to this name, so it can't be changed here alone.
    cValueObject mPanel{"Panel"};
    cValueObject mRemote{"Remote"};
    cValueObject mWitness{"Witness"};
    cValueObject mCheck{"Check"};
};

// Panel and Remote are both linked to Gain, so a change to one reaches the other through the unit.
// The exact histories also show that no change comes back to the object that made it.
TEST_F(cConnectionsScenario, TwoProcessesFollowEachOther)
{
    EXPECT_EQ(mFinder.GetFoundUnits().first().mDetails, "V1");
    Follow(UNIT + "/Gain", "Panel", false, true);
    Follow(UNIT + "/Gain", "Remote", true, true);
    ExpectValues(mPanel, {0, 7});
    ExpectValues(mRemote, {0, 7});

    mPanel.Change(8);
    ExpectValues(mRemote, {0, 7, 8});
    mRemote.Change(9);
    ExpectValues(mPanel, {0, 7, 8, 9});

    // The unit finds an object of this process by path, too.
    Follow(UNIT + "/Follower", "Witness", false, false);
    // Linking to Follower makes the unit link Follower to this process's Panel. Follower sends no
    // value of its own to a new subscriber, so the first that Witness gets is Panel's 9, not
    // Follower's initial 0.
    ExpectValues(mWitness, {0, 9});
    mPanel.Change(10);
    ExpectValues(mWitness, {0, 9, 10});

    mNetwork.DisconnectFromHost(UNIT);
    EXPECT_TRUE(UnitSays("connection ended"));
}

struct sEnd {
    // Becomes the name of the test, so letters, digits and underscores only.
    const char *mName;
    std::function<void(QProcess &Unit)> mEnd;
    // True if the unit still runs but no longer answers, which adds a "lost" signal after the
    // "disconnected" one.
    bool mLostComms;
    /// The unit's gain after it has come back.
    UBYTE mGain;
};

class cEndOfConnectionScenario : public cConnectionsScenario, public testing::WithParamInterface<sEnd> { };

TEST_P(cEndOfConnectionScenario, LeavesNothingBehind)
{
    Follow(UNIT + "/Gain", "Panel", false, true);
    Follow(UNIT + "/Gain", "Remote", true, true);
    ExpectValues(mRemote, {0, 7});
    mPanel.Change(8);
    ExpectValues(mRemote, {0, 7, 8});

    GetParam().mEnd(mUnit);
    std::vector<std::string> Signals = {"disconnected 1 " + UNIT};
    if (GetParam().mLostComms)
        Signals.push_back("lost 1 " + UNIT);
    EXPECT_TRUE(WaitUntil([&] { return mSignals.size() == Signals.size() && mNetwork.GetNumberOfConnections() == 0; }));
    EXPECT_EQ(mSignals, Signals);
    // A unit that was killed or told to leave may still count as running for a moment. A halted
    // one would never finish, so it is not waited for.
    if (mUnit.state() == QProcess::Running && !GetParam().mLostComms)
        EXPECT_TRUE(mUnit.waitForFinished());
    if (mUnit.state() == QProcess::NotRunning) {
        StartUnit();
    } else {
        // The halted unit learns of the end only once it runs again. It is the same process, so
        // its Gain is still 8, while a restarted one begins with 7.
        kill(pid_t(mUnit.processId()), SIGCONT);
        EXPECT_TRUE(UnitSays("connection ended"));
    }

    // The next connection has the same id, and nothing of the old links is left at either end.
    mPanel.Change(9);
    // Panel became 9 while nothing should have linked it to Gain. This link brings the connection
    // back and lets Follower fetch that 9.
    Follow(UNIT + "/Follower", "Witness", false, false);
    ExpectValues(mWitness, {0, 9});
    EXPECT_EQ(mNetwork.GetConnectionIDFromHostName(UNIT), 1);
    mRemote.Change(10);
    Follow(UNIT + "/Gain", "Check", false, false);
    // Had an old link survived, Gain would have taken the 9 from Panel or the 10 from Remote, and
    // Check would show it.
    ExpectValues(mCheck, {0, GetParam().mGain});
    ExpectValues(mPanel, {0, 7, 8, 9});
}

// Closing standard input lets the unit quit in order, and SIGKILL ends it abruptly. SIGSTOP leaves
// its sockets open, so only the watch for lost communication can notice.
INSTANTIATE_TEST_SUITE_P(, cEndOfConnectionScenario,
                         testing::Values(sEnd{"Goodbye", [](QProcess &Unit) { Unit.closeWriteChannel(); }, false, 7},
                                         sEnd{"Killed", [](QProcess &Unit) { Unit.kill(); }, false, 7},
                                         sEnd{"Stopped", [](QProcess &Unit) { kill(pid_t(Unit.processId()), SIGSTOP); },
                                              true, 8}),
                         [](const auto &Info) { return std::string(Info.param.mName); });

} // namespace
