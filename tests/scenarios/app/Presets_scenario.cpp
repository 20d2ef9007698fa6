/*
 * Checks presets that recall presets of another unit, and how many round trips it takes to read
 * the headers of a unit's presets. For the first, two unit processes run at addresses of their
 * own, joined by a virtual cable, and the application connects to one while its form asks the
 * other for loops and names. A mirror connected straight to the second unit shows whether a recall
 * has arrived there. For the second, a proxy in front of the unit counts.
 */
#include "UnitProcessTest.h"

#include "app/scenes/SceneManagerBackend.h"

#include <QScopedValueRollback>
#include <QTemporaryDir>

#include <csignal>

namespace {

using namespace nEmbeddedRecall;

constexpr char HALL[] = "10.20.31.1";
constexpr char FOYER[] = "10.20.31.2";

/// The hall's unit runs on this machine; the foyer's has a network of its own, with a cable to this one.
class cTwoUnitsScenario : public cUnitProcessTest {
protected:
    // The process id is 0 if SetUp has skipped the test, and then there is no cable to delete.
    // Deleting one end of a veth pair removes the other end with it.
    ~cTwoUnitsScenario() override
    {
        // The namespace takes its time to go, and the next test has the same addresses.
        if (mFoyer.processId() != 0)
            QProcess::execute("ip", {"link", "delete", QString("cable%1").arg(mFoyer.processId())});
        // SIGKILL ends a stopped process too, which is how ASilentUnitGivesTheWarning leaves it.
        mFoyer.kill();
        mFoyer.waitForFinished();
    }

    void SetUp() override
    {
        if (qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
            GTEST_SKIP() << "Needs network namespaces";
        StartUnit("unit_host", {"32", mFolder.filePath("Hall")});
        // The arguments behind the script count from $0: the hall's address, the foyer's, the
        // program and its folder. $PPID is the test, whose namespace gets the other end of the
        // cable. The outer shell expands $$ in the inner command as well, and exec keeps the
        // process id, so the cable's name ends in mFoyer.processId(), by which the destructor
        // finds it.
        constexpr char START[] = R"(
            ip link add foyer type veth peer name cable$$ netns $PPID
            nsenter --net=/proc/$PPID/ns/net sh -ec "ip address add $0/24 dev cable$$; ip link set cable$$ up"
            ip address add $1/24 dev foyer
            ip link set foyer up
            ip link set lo up
            exec "$2" 16 "$3")";
        mFoyer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mFoyer.start("unshare", {"--net", "sh", "-ec", START, HALL, FOYER,
                                 QCoreApplication::applicationDirPath() + "/unit_host", mFolder.filePath("Foyer")});
        ASSERT_TRUE(WaitUntil([this] { return mFoyer.readAllStandardOutput().contains("ready"); }));
    }

    cSceneManagerBackend &Presets() { return *qobject_cast<cSceneManagerBackend *>(mManager.sceneManager()); }
    cEmbeddedRecallFormBackend &Form() { return *Presets().embeddedRecallBackend(); }

    /// As the dialog does: only what is no loop. Presets count from 1.
    int Add(int Host, const char *Address, int Target)
    {
        int Status = -1;
        const QObject Waiting;
        QObject::connect(&Form(), &cEmbeddedRecallFormBackend::loopsChecked, &Waiting,
                         [&](int Found) { Status = Found; });
        // The form counts host presets from 0, but the target is passed on as it is: Add(3, FOYER,
        // 7) sets host 2 and target 7, and the foyer then reports 6 as its current preset.
        Form().setHostScene(Host - 1);
        Form().setCustomIpAddress(Address);
        Form().sceneNumberDriver()->SetNetworkValue(Target);
        Form().delayControlDriver()->SetNetworkValue(64);
        Form().checkForLoops(Host - 1, "Custom");
        EXPECT_TRUE(WaitUntil([&] { return Status >= 0; }));
        if (Status == LS_NO_LOOP) {
            Form().storeEmbeddedRecall(Host - 1, "Custom");
            // Waits for a list of exactly one, so a host preset can be given only one recall this
            // way.
            EXPECT_TRUE(WaitUntil([&] { return Form().embeddedRecalls()->count() == 1; }));
        }
        return Status;
    }

    QTemporaryDir mFolder;
    QProcess mFoyer;
};

TEST_F(cTwoUnitsScenario, APresetRecallsOneOnAnotherUnitAndALoopIsRefused)
{
    Connect(HALL);
    Presets().Scene(2)->setNameFromUI("Evening");
    EXPECT_EQ(Add(3, FOYER, 7), LS_NO_LOOP);
    {
        cUnitMirror Foyer("Foyer", std::string(FOYER) + "/Unit Scene Manager", 13);
        int Current = -1;
        Foyer.Follow(
            UWORD(0x1005), [&](UWORD Scene) { Current = Scene; }, cUnitMirror::eFromUnit);
        ASSERT_TRUE(WaitUntil([&] { return Current == 0xFFFF; }));
        bool IsStored = false;
        // Set before the request goes out, so that the answer cannot come too early to be noticed.
        Foyer.OnAnswer(M_REPLY_OK, [&](const cZuNetMessage &) { IsStored = true; });
        Foyer.Request(M_SCENE_STORE, UWORD(6));
        ASSERT_TRUE(WaitUntil([&] { return IsStored; }));
        Presets().Scene(2)->recall();
        EXPECT_TRUE(WaitUntil([&] { return Current == 6; }));
    }
    mManager.disconnectFromUnit();
    ASSERT_TRUE(Disconnects());

    Connect(FOYER);
    // The hall's preset 3 already recalls the foyer's 7. With 7 recalling 3 the two would call
    // each other for ever.
    EXPECT_EQ(Add(7, HALL, 3), LS_LOOP_DETECTED);
    Form().newUnitSelected(1);
    EXPECT_TRUE(WaitUntil([&] { return Form().selectedSceneName() == "Evening"; }));
    Form().close();
    EXPECT_TRUE(WaitUntil([] { return !DoesNetworkConnectionExist(HALL); }));
}

TEST_F(cTwoUnitsScenario, ASilentUnitGivesTheWarning)
{
    Connect(HALL);
    // The limit is static and would outlast the test: the rollback puts the old value back at the
    // end of the scope.
    const QScopedValueRollback Limit(cEmbeddedRecallReader::mLimit, std::chrono::milliseconds(100));
    // A stopped process keeps its sockets, and the kernel still accepts connections for it, but
    // nothing is answered. That differs from the address below, where no one accepts.
    kill(pid_t(mFoyer.processId()), SIGSTOP);
    EXPECT_EQ(Add(1, FOYER, 1), LS_WARNING);
    EXPECT_EQ(Add(1, "10.20.30.99", 1), LS_WARNING) << "nobody is there";
}

using cPresetsScenario = cUnitProcessTest;

TEST_F(cPresetsScenario, AllHeadersTakeFewRoundTrips)
{
    StartUnitBehindProxy();
    // The path leads through the proxy, or else its counter would see nothing of these requests.
    cSceneNameBackend Names({.mPathPrefix = std::string(cRoundTripCounter::ADDRESS) + "/"});
    int Headers = 0;
    QObject::connect(&Names, &cSceneNameBackend::HeaderReceived, [&] { ++Headers; });
    ASSERT_TRUE(WaitUntil([&] { return Headers == 500; }));
    const int RoundTrips = mProxy->TakeRoundTrips();
    std::cout << "Round trips of 500 headers: " << RoundTrips << std::endl;
    // One question at a time would take 500 round trips; 40 allow for no fewer than 12.5 headers a
    // trip on average.
    EXPECT_LE(RoundTrips, 40);
}

} // namespace
