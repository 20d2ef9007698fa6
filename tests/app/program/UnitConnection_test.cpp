/*
 * Takes the system manager through its connections: to offline units of each type, to an address
 * where no unit answers, beside other programs and peers, and with a user whose rights change
 * meanwhile. A test starts a connection, waits with ConnectionEnds(), and then compares the
 * manager's properties and the dialogs with what the user should see. Where others take part, a
 * cPeer sends and receives in their place. What a peer or a user's rights bring about comes later,
 * so those checks wait for it.
 */
#include "ErrorTraces.h"
#include "SystemManagerTest.h"

#include "base/FileLocations.h"
#include "base/FileLock.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QTcpServer>

using namespace nZemUnitType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The lock is the first base, so the ports are held from before the other base is built until
// after it is destroyed.
class cUnitConnectionTest : cPortsLock, public cSystemManagerTest { };

// The call that starts a type of unit, with the name and the type that the manager must then
// report.
struct sOfflineUnit {
    void (cSystemManager::*mRun)();
    std::string mName;
    eZemUnitType mType;
};

const sOfflineUnit OFFLINE_UNITS[] = {{&cSystemManager::runOfflineVarrow, "Offline Zem-64", ZEM_64_VARROW},
                                      {&cSystemManager::runOfflineTindle, "Offline Zem-32", ZEM_32_TINDLE},
                                      {&cSystemManager::runOfflineMobbet, "Offline Zem-16", ZEM_16_MOBBET}};

TEST_F(cUnitConnectionTest, RunsEachTypeOfUnitOfflineAgainAndAgain)
{
    // The second round starts each type after the other types have run and ended in the same
    // manager.
    for (int Round = 0; Round < 2; ++Round) {
        for (const sOfflineUnit &Unit : OFFLINE_UNITS) {
            (mManager.*Unit.mRun)();
            // The manager has to be busy as soon as the call returns, before the test lets any
            // events run.
            EXPECT_TRUE(mManager.isBusy());
            EXPECT_TRUE(ConnectionEnds());
            EXPECT_TRUE(mManager.isRunningOffline());
            EXPECT_FALSE(mManager.isBusy());
            EXPECT_EQ(mManager.connectedUnitName().toStdString(), Unit.mName);
            EXPECT_EQ(mManager.connectedUnitType(), Unit.mType);
            EXPECT_EQ(mManager.connectionCompletionPercent(), 100);
            EXPECT_NE(mManager.clockSourceSelectorDriver(), nullptr);
            EXPECT_THAT(Dialogs(), IsEmpty());

            EXPECT_TRUE(Disconnects());
            EXPECT_EQ(mManager.clockSourceSelectorDriver(), nullptr);
            EXPECT_EQ(mManager.connectedUnitName(), "");
            // The number of types is itself no type, and stands for having no unit.
            EXPECT_EQ(mManager.connectedUnitType(), NUMBER_OF_ZEM_UNIT_TYPES);
            EXPECT_THAT(Dialogs(), ElementsAre("Disconnected from " + Unit.mName));
        }
    }
    EXPECT_THAT(mManager.lastConnectedUnits(), IsEmpty());
}

TEST_F(cUnitConnectionTest, BesideAnotherUnitAnOfflineOneSaysThatItTakesNoMIDI)
{
    QTcpServer Other;
    // The port has to be occupied before the unit starts, so the test ends here if listening
    // fails.
    ASSERT_TRUE(Other.listen(QHostAddress::AnyIPv4, 51325));
    mManager.runOfflineMobbet();
    ASSERT_TRUE(ConnectionEnds() && mManager.connectedToUnit());
    EXPECT_TRUE(WaitUntil([this] { return mManager.sslMIDIBackend()->property("activeSecurityLevel") == 2; }));
}

TEST_F(cUnitConnectionTest, ProgressFollowsTheInputsAndEndsWithTheConnecting)
{
    std::vector<int> Percents;
    QObject::connect(&mManager, &cSystemManager::connectionCompletionPercentChanged,
                     [&] { Percents.push_back(mManager.connectionCompletionPercent()); });
    mManager.runOfflineMobbet();
    EXPECT_TRUE(ConnectionEnds());
    EXPECT_TRUE(std::ranges::is_sorted(Percents));
    // The list must hold these five values but may have others between them. Together with the
    // order checked above, the progress never goes back.
    EXPECT_THAT(Percents, testing::IsSupersetOf({0, 68, 84, 98, 100}));
    EXPECT_FALSE(cParamHub::mUpdateCallback) << "meters would count for ever";
}

TEST_F(cUnitConnectionTest, StartsOneConnectionAtATime)
{
    mManager.runOfflineMobbet();
    // These two calls come while the first connection is still being made. They must neither
    // replace it nor bring a dialog.
    mManager.runOfflineTindle();
    mManager.connectToUnit("Hall", "Admin", "");
    EXPECT_TRUE(ConnectionEnds());
    // This time the unit is already connected, and a further start has to be ignored as well.
    mManager.runOfflineMobbet();
    EXPECT_EQ(mManager.connectedUnitName(), "Offline Zem-16");
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cUnitConnectionTest, RunsAnOfflineTypeOnlyOnceWithItsFiles)
{
    // Held until the test ends, as another program would hold it. It covers one type only, which
    // is why the other type can still start below.
    const auto OtherProgram = cFileLock::Take(cFileLocations::UnitLockPath(nZemUnitType::ZEM_32_TINDLE));
    EXPECT_TRUE(OtherProgram);
    mManager.runOfflineTindle();
    EXPECT_FALSE(mManager.connectingToUnit());
    EXPECT_THAT(Dialogs(), ElementsAre("Unable to run offline unit of type Zem-32\n"
                                       "Another instance of that offline unit type is already running."));
    mManager.runOfflineMobbet();
    EXPECT_TRUE(ConnectionEnds());
    EXPECT_EQ(mManager.connectedUnitName(), "Offline Zem-16");
}

TEST_F(cUnitConnectionTest, AnOfflineUnitThatKeepsNothingSaysSo)
{
    // Comes before the path is asked for, so that the path is the one for this type of unit.
    cFileLocations::ConfigureForUnitType(ZEM_16_MOBBET);
    const QString Folder = QFileInfo(cFileLocations::NonVolatileFilePath()).path();
    QDir(Folder).removeRecursively();
    // Makes sure that the parent folder exists, as the file that takes the folder's place could
    // not be created without it.
    QDir().mkpath(QFileInfo(Folder).path());
    QFile InTheWay(Folder);
    EXPECT_TRUE(InTheWay.open(QFile::WriteOnly));
    ExpectErrorTrace("Could not create SRAM File: ");
    mManager.runOfflineMobbet();
    EXPECT_TRUE(ConnectionEnds());
    EXPECT_TRUE(mManager.isRunningOffline());
    EXPECT_THAT(Dialogs(), ElementsAre(HasSubstr("forgets everything")));
    // Clears the place again, so that a later unit can make its folder there.
    InTheWay.remove();
}

TEST_F(cUnitConnectionTest, OthersReachTheOfflineUnitWhileItRuns)
{
    mManager.runOfflineMobbet();
    EXPECT_TRUE(ConnectionEnds());
    cPeer Other;
    Other.Find("Box Identification");
    EXPECT_TRUE(WaitUntil([&] { return !Other.mMessages.empty(); }));
    EXPECT_EQ(Other.mMessages[0][0], M_REPLY_OK);

    // The peer is still there when the unit ends and must be told so: one payload with the three
    // letters BYE, and nothing else.
    EXPECT_TRUE(Disconnects());
    EXPECT_TRUE(WaitUntil([&] { return !Other.mPayloads.empty(); }));
    EXPECT_THAT(Other.mPayloads, ElementsAre(ElementsAre('B', 'Y', 'E')));
}

TEST_F(cUnitConnectionTest, LeavesNothingBehindWhenTheProgramEndsMeanwhile)
{
    // Ten moments from 0 to 180 milliseconds, so that the end falls into different stages of the
    // connecting.
    for (int Milliseconds = 0; Milliseconds < 200; Milliseconds += 20) {
        mManager.runOfflineMobbet();
        EXPECT_TRUE(mManager.isBusy());
        for (const QDeadlineTimer End(Milliseconds); !End.hasExpired();)
            QCoreApplication::processEvents(QEventLoop::AllEvents, 1);
        // Follows without a disconnect, as the end must cope with a connection that is still being
        // made.
        Restart();
    }
}

TEST_F(cUnitConnectionTest, ReportsAnAddressWhereNoUnitIs)
{
    mManager.connectToUnit("127.0.0.1", "Admin", "");
    // While no name is known, the address has to stand in for it.
    EXPECT_EQ(mManager.connectedUnitNameOrAddress(), "127.0.0.1");
    EXPECT_TRUE(ConnectionEnds());
    EXPECT_THAT(Dialogs(), ElementsAre("Unable to connect to 127.0.0.1 (Timed out)"));
    EXPECT_FALSE(mManager.isBusy());
}

TEST_F(cUnitConnectionTest, RightsThatAnAdministratorWithdrawsAreGoneAtOnce)
{
    mManager.runOfflineMobbet();
    ASSERT_TRUE(ConnectionEnds());
    auto *Users = qobject_cast<cUIUserProfileManager *>(mManager.userProfileManager());
    // Users are counted from zero, so 1 is the one called User 2.
    ASSERT_TRUE(Users->setUserActive(1, "", true));
    mManager.changeUser("User 2", "");
    auto *Permissions = qobject_cast<cUserPermissionsQuery *>(mManager.currentUserPermissions());
    EXPECT_TRUE(Permissions->hasPermission(cUserProfile::CONFIG_PERMISSION));

    cPeer Administrator;
    Administrator.Find("User Profile Manager");
    ASSERT_TRUE(WaitUntil([&] { return !Administrator.mMessages.empty(); }));
    // The handle is in the second and third byte of the reply, the high byte first: 0x01 and 0x2C
    // would give 0x012C.
    const auto Handle = UWORD(Administrator.mMessages[0][1] << 8 | Administrator.mMessages[0][2]);
    // Sends the whole profile of User 2, so a call that means to change one of the two values has
    // to repeat the other.
    const auto Allow = [&](bool Active, bool Configure) {
        Administrator.Send(Handle, 0x1001,
                           cUserProfile("User 2", "", cEncryption::GetBlankPassword(), {Configure}, Active));
    };
    int Closings = 0;
    QObject::connect(&mManager, &cSystemManager::forceCloseAllPopups, [&] { ++Closings; });
    // Losing one permission closes the dialogs but leaves the user connected.
    Allow(true, false);
    EXPECT_TRUE(WaitUntil([&] { return !Permissions->hasPermission(cUserProfile::CONFIG_PERMISSION); }));
    EXPECT_TRUE(mManager.connectedToUnit());
    EXPECT_EQ(Closings, 1);
    Allow(true, true);
    EXPECT_TRUE(WaitUntil([&] { return Permissions->hasPermission(cUserProfile::CONFIG_PERMISSION); }));
    EXPECT_EQ(Closings, 1) << "who may do more now loses the dialog that he is filling in";
    // A restore, for instance.
    mManager.setBusy(true);
    // The user is no longer active, but the manager is busy: the dialogs close at once, while the
    // connection has to last until the manager is free.
    Allow(false, true);
    EXPECT_TRUE(WaitUntil([&] { return Closings == 2; }));
    // One more turn of the events, so that a disconnection that comes too early would show in the
    // next check.
    QCoreApplication::processEvents();
    EXPECT_TRUE(mManager.connectedToUnit());
    mManager.setBusy(false);
    EXPECT_TRUE(WaitUntil([&] { return !mManager.connectedToUnit(); }));
    EXPECT_THAT(Dialogs(),
                ElementsAre("User 2 may not use Offline Zem-16 any more. Its administrator can change that."));
}

TEST_F(cUnitConnectionTest, OpensAnOfflineUnitThatHasAPasswordForOthers)
{
    mManager.runOfflineMobbet();
    ASSERT_TRUE(ConnectionEnds());
    auto *Users = qobject_cast<cUIUserProfileManager *>(mManager.userProfileManager());
    ASSERT_TRUE(Users->changeUserPassword(0, "", "secret"));
    // The unit has it when it tells it.
    const ULONG Blank = cEncryption::EncryptPassword("");
    // Disconnecting before the password has arrived would let the second start meet a unit without
    // one.
    ASSERT_TRUE(WaitUntil([&] { return Users->GetAdministratorPassword() != Blank; }));
    ASSERT_TRUE(Disconnects());
    Dialogs();

    // No password is given or asked for here, and the unit must open all the same.
    mManager.runOfflineMobbet();
    ASSERT_TRUE(ConnectionEnds());
    EXPECT_TRUE(mManager.isRunningOffline());
    EXPECT_TRUE(Disconnects());
}

} // namespace
