// The layouts of custom controllers in backups of a unit in another process.

#include "ConfigManagerTest.h"
#include "UnitProcessTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The value by which the manager offers the layouts as an option, both when it writes a backup and
// when it restores one.
constexpr int CUSTOM_CONTROLLERS = 4;

// A file that can't be opened reads as empty, so a missing backup differs from any that has
// content.
QByteArray Read(const QString &Path)
{
    QFile File(Path);
    return File.open(QIODevice::ReadOnly) ? File.readAll() : QByteArray();
}

// Each test starts with a connected unit that holds mLayouts, and with a backup in mBackup that
// contains them. The constructor does this, so the members it uses have their initial values by
// then.
class cCustomControllersScenario : public cUnitProcessTest {
protected:
    cCustomControllersScenario()
    {
        // A restore pauses for this question. The slot reads mChoice only when it is asked, so a
        // test sets its choice before it calls restoreConfig().
        QObject::connect(&mManager, &cSystemManager::showRestoreConfigOptions, [this] {
            EXPECT_EQ(mManager.configOptions(), CUSTOM_CONTROLLERS);
            mManager.continueRestoreConfig(mChoice);
        });
        StartUnit("Unit");
        EXPECT_EQ(mManager.availableWriteConfigOptions(), 0);
        EXPECT_EQ(Editor()->Upload(mLayouts), 0);
        // The manager offers the option only once it has learned of the upload; a backup started
        // earlier could not ask for the layouts.
        EXPECT_TRUE(WaitUntil([this] { return mManager.availableWriteConfigOptions() == CUSTOM_CONTROLLERS; }));
        mManager.writeConfig(mBackup, CUSTOM_CONTROLLERS);
        EXPECT_TRUE(Ends());
    }

    // The folder name decides what the unit remembers: a name used before brings its old state
    // back, a new one starts a blank unit.
    void StartUnit(const QString &Folder)
    {
        cUnitProcessTest::StartUnit("unit_host", {"16", mFolder.filePath(Folder)});
        Connect("127.0.0.1");
    }

    // Logs in anew at each call. Used as a temporary, the peer is gone at the end of the
    // statement, so no editor stays connected during a restore.
    static std::unique_ptr<cLayoutsPeer> Editor()
    {
        auto Peer = std::make_unique<cLayoutsPeer>(cNetworkConnection::TCP_PORT, WaitUntil);
        EXPECT_TRUE(Peer->LogIn());
        return Peer;
    }

    bool Ends()
    {
        return WaitUntil(
            [this] { return !mManager.isBusy() && !mManager.writingConfig() && !mManager.restoringConfig(); });
    }

    const QTemporaryDir mFolder;
    const QUrl mBackup = QUrl::fromLocalFile(mFolder.filePath("Hall.cfg"));
    const QByteArray mLayouts = ConfigOfSize(100'000);
    int mChoice = CUSTOM_CONTROLLERS;
};

TEST_F(cCustomControllersScenario, AnyUserRestoresThemIntoAWipedUnitWhenAskedTo)
{
    mManager.disconnectFromUnit();
    ASSERT_TRUE(WaitUntil([this] { return !mManager.connectedToUnit() && !mManager.isBusy(); }));
    StopUnit();
    // Drops the dialogs of the disconnection, so that the final check covers only what follows.
    Dialogs();
    StartUnit("Wiped");
    auto *Users = static_cast<cUIUserProfileManager *>(mManager.userProfileManager());
    ASSERT_TRUE(Users->changeUserName(1, "", "Ann") && Users->changeUserPassword(1, "", "stage") &&
                Users->setUserActive(1, "", true));
    mManager.changeUser("Ann", "stage");

    // Declining comes first and must leave the unit without layouts. In the other order they would
    // already be there, and the 0 would prove nothing.
    for (const int Choice : {0, CUSTOM_CONTROLLERS}) {
        mChoice = Choice;
        mManager.restoreConfig(mBackup);
        EXPECT_TRUE(Ends());
        // EXPECT_TRUE keeps the 100,000 bytes out of a failure message, which EXPECT_EQ would
        // print.
        EXPECT_TRUE(Editor()->Download() == (Choice ? mLayouts : ""));
    }
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cCustomControllersScenario, AUnitThatRefusesThemOrDiesOnTheWayIsReportedAndTheOldBackupStays)
{
    // Points this process at the unit's folder to find the file it keeps the layouts in. A
    // directory of the same name then takes its place, so the unit can't store them.
    cFileLocations::SetRoot(mFolder.filePath("Unit"));
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
    QFile::remove(cFileLocations::CustomControllerConfigPath());
    ASSERT_TRUE(QDir().mkpath(cFileLocations::CustomControllerConfigPath()));
    mManager.restoreConfig(mBackup);
    EXPECT_TRUE(Ends());
    EXPECT_THAT(
        Dialogs(),
        ElementsAre("Error while uploading Custom Controller configuration...\nConfiguration not fully restored\n"
                    "The unit has not stored them. Is its disk full?\nComplete: zones and stereo pairs, presets\n"
                    "Not complete: custom controllers"));

    const QByteArray Backup = Read(mBackup.toLocalFile());
    // Context of the connection below, which ends with it at the end of the test.
    QObject Watcher;
    QObject::connect(&mManager, &cSystemManager::configProgressChanged, &Watcher, [this] {
        constexpr int SCENES_DONE = 90;
        if (mManager.configProgress() >= SCENES_DONE)
            StopUnit();
    });
    mManager.writeConfig(mBackup, CUSTOM_CONTROLLERS);
    // The loss is awaited first, since && evaluates from left to right; Ends() then waits for the
    // manager to give up the backup.
    EXPECT_TRUE(WaitUntil([this] { return !mManager.connectedToUnit(); }) && Ends());
    EXPECT_THAT(Dialogs(), ElementsAre("Disconnected from Zem-16", testing::EndsWith("Configuration not saved")));
    EXPECT_TRUE(Read(mBackup.toLocalFile()) == Backup);
}

} // namespace
