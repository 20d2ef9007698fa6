/*
 * Saves the configuration of a unit in another process to a file and restores it, through a proxy
 * that can cut the connection or count round trips. The first scenario takes a good backup,
 * interrupts a second backup and then a restore, and finally restores for good. The second
 * measures how often the program waits for the network. Both change the zones between backup and
 * restore, because otherwise a restore that did nothing would pass.
 */
#include "UnitProcessTest.h"

#include "zunet/objects/SystemBuilder.h"

#include <QTemporaryDir>

#include <csignal>

using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;
using testing::UnorderedElementsAre;

namespace {

constexpr int ANN = 1;

class cConfigurationBackupsScenario : public cUnitProcessTest {
protected:
    /// Some scenes into the copy, the network fails for as long as both sides need to notice.
    void CutOff()
    {
        // Progress above zero shows that the copy is under way; cut earlier, the connection would
        // be lost before there was anything to interrupt.
        EXPECT_TRUE(WaitUntil([this] { return mManager.configProgress() > 0; }));
        mProxy->SwallowAfter(0);
        // A stopped process keeps its sockets open, so no closed connection is reported and the
        // manager has to notice the silence. The unit goes on only after that.
        kill(pid_t(mUnit.processId()), SIGSTOP);
        EXPECT_TRUE(WaitUntil([this] { return !mManager.connectedToUnit(); }));
        kill(pid_t(mUnit.processId()), SIGCONT);
        mProxy->SwallowAfter({});
    }

    /// With the links that follow new zones: their round trips would count as those of the next copy.
    bool Ends()
    {
        return WaitUntil([this] { return !mManager.isBusy() && !gSystemBuilder->IsBusy(); });
    }

    QByteArray Content() const
    {
        QFile File(mBackup.toLocalFile());
        EXPECT_TRUE(File.open(QIODevice::ReadOnly));
        return File.readAll();
    }

    // Has to stay above mBackup, whose initialiser asks it for a path.
    const QTemporaryDir mFolder;
    const QUrl mBackup = QUrl::fromLocalFile(mFolder.filePath("Hall.cfg"));
};

TEST_F(cConfigurationBackupsScenario, AUnitIsSetUpSavedLostAndRestored)
{
    StartUnitBehindProxy();
    LoseSilentUnitsSoon();
    Connect("127.0.0.1");
    mManager.changeUnitName("Hall");
    EXPECT_TRUE(WaitUntil([this] { return mManager.connectedUnitName() == "Hall"; }));
    auto *Users = static_cast<cUIUserProfileManager *>(mManager.userProfileManager());
    EXPECT_TRUE(Users->changeUserName(ANN, "", "Ann"));
    EXPECT_TRUE(Users->changeUserPassword(ANN, "", "stage"));
    EXPECT_TRUE(Users->setUserActive(ANN, "", true));
    // Twenty zones, the first pair joined, two ways for its crossover. Both halves get the ways,
    // which is why the last check reads 2, 2, 0 for the first three zones.
    mManager.setZonesConfig(20, {true}, {2});
    EXPECT_TRUE(Ends());
    mManager.writeConfig(mBackup, 0);
    EXPECT_TRUE(Ends());
    // The interrupted backup below writes to the same path, and must leave exactly these bytes
    // there.
    const QByteArray Backup = Content();

    // Half a backup is none. Either may give up first, the backup or the connection.
    mManager.writeConfig(mBackup, 0);
    CutOff();
    EXPECT_FALSE(mManager.writingConfig());
    EXPECT_EQ(Content(), Backup);
    EXPECT_THAT(Dialogs(),
                UnorderedElementsAre(StartsWith("Lost connection to Hall"), EndsWith("Configuration not saved")));

    Connect("127.0.0.1", "stage", "Ann");
    EXPECT_EQ(mManager.connectedUnitName(), "Hall");
    // Unlike the backup in number, pairs and ways, so that the 20 zones found at the end can only
    // come from the restore.
    mManager.setZonesConfig(32, {}, {});
    EXPECT_TRUE(Ends());
    mManager.restoreConfig(mBackup);
    CutOff();
    EXPECT_FALSE(mManager.restoringConfig());
    EXPECT_THAT(Dialogs(),
                UnorderedElementsAre(StartsWith("Lost connection to Hall"), EndsWith(" to 500, the current settings")));

    Connect("127.0.0.1", "stage", "Ann");
    bool Restored = false;
    // Ends() is satisfied by an operation that failed too; this signal tells a completed restore
    // from one that merely stopped.
    QObject::connect(&mManager, &cSystemManager::completedRestoringConfig, [&] { Restored = true; });
    mManager.restoreConfig(mBackup);
    EXPECT_TRUE(Ends());
    EXPECT_TRUE(Restored);
    EXPECT_EQ(mManager.numberOfZones(), 20);
    EXPECT_EQ(mManager.zonesXOverConfig().mid(0, 3), QList<int>({2, 2, 0}));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cConfigurationBackupsScenario, ASlowNetworkIsWaitedForOnlyAFewTimes)
{
    StartUnitBehindProxy({"32", mFolder.path()});
    Connect(cRoundTripCounter::ADDRESS);
    // Taking the count also starts a new one. The result is dropped here because it belongs to the
    // connecting.
    mProxy->TakeRoundTrips();
    mManager.writeConfig(mBackup, 0);
    EXPECT_TRUE(Ends());
    const int OfBackup = mProxy->TakeRoundTrips();

    // The backup was made with the 32 zones that the last check expects; 20 makes sure that the
    // restore has something to change.
    mManager.setZonesConfig(20, {true}, {2});
    EXPECT_TRUE(Ends());
    mProxy->TakeRoundTrips();
    mManager.restoreConfig(mBackup);
    EXPECT_TRUE(Ends());
    const int OfRestore = mProxy->TakeRoundTrips();

    std::cout << "Round trips of a backup: " << OfBackup << ", of a restore: " << OfRestore << std::endl;
    // The upper bound fails when waits grow with the number of messages. The lower one fails when
    // the counter sees no traffic: 30 is too few, 31 and 60 both pass.
    EXPECT_THAT((std::array{OfBackup, OfRestore}), testing::Each(testing::AllOf(testing::Gt(30), testing::Le(60))));
    EXPECT_EQ(mManager.numberOfZones(), 32);
    EXPECT_THAT(Dialogs(), IsEmpty());
}

} // namespace
