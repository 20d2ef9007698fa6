/*
 * Saves and restores backups through cSystemManager, with an offline unit and real files in a
 * temporary folder. Run gives the unit a root of its own there, Send and StoreScene change its
 * state without the manager, and MakeBackup and ContentOf pack and unpack archives, so a test can
 * compare backups byte for byte or offer a bad one. Ends waits until the manager is at rest, and
 * Dialogs then gives what the user has been told since the last call.
 */
#include "ErrorTraces.h"
#include "FailingDisk.h"
#include "FullDisk.h"
#include "SystemManagerTest.h"

#include "app/backup/ConfigurationBackups.h"
#include "app/context/SilenceWatch.h"
#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/RegistryRouter.h"

#include <QDir>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QThreadPool>

#include <sys/stat.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

namespace {

QByteArray Read(const QString &Path)
{
    QFile File(Path);
    EXPECT_TRUE(File.open(QIODevice::ReadOnly)) << Path.toStdString();
    return File.readAll();
}

void Write(const QString &Path, const QByteArray &Content)
{
    QFile File(Path);
    EXPECT_TRUE(File.open(QIODevice::WriteOnly));
    File.write(Content);
}

// cPortsLock is the first base, so it is built before cSystemManagerTest and destroyed after it.
class cConfigurationBackupsTest : cPortsLock, public cSystemManagerTest {
protected:
    using tContent = std::map<std::string, QByteArray>;

    /// A unit with files of its own.
    void Run(const QString &Unit)
    {
        // The root has to be set before the unit starts, so that it works with the files in there.
        // Running the same name again brings back the same files.
        cFileLocations::SetRoot(mFolder.filePath(Unit));
        mManager.runOfflineMobbet();
        EXPECT_TRUE(ConnectionEnds());
    }

    template <class tValue>
    static void Send(const std::string &Object, UWORD Method, tValue Value)
    {
        const cPollLock Lock;
        cZuNetMessage Message;
        // The value goes in with its type, hence the casts at the callers: UBYTE(1) and UWORD(1)
        // make different messages.
        Message.SetValues(Value);
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = gRegistryRouter->GetObjectHandle(Object);
        Message.mSource = INVALID_HANDLE;
        Message.mMethod = Method;
        EXPECT_NE(Message.mDestination, INVALID_HANDLE) << Object;
        SyscallSendMessage(Message);
    }

    /// The file of the scene, when it is there.
    static QString StoreScene(UWORD SceneNumber)
    {
        // Scenes count from 0 in messages and from 1 in file names, so StoreScene(6) makes "Scene
        // 7.dat". An older file is removed first, or the wait below would be over before the new
        // one is there.
        const QString File = cFileLocations::ScenesDirectory() + QString("Scene %1.dat").arg(SceneNumber + 1);
        QFile::remove(File);
        Send(nScenes::OBJECT.mName, M_SCENE_STORE, SceneNumber);
        EXPECT_TRUE(WaitUntil([&] { return QFile::exists(File); }));
        return File;
    }

    bool Ends()
    {
        // A restore that waits for the user's answer is at rest too, since isBusy is false then.
        // Who expects a question must look for it separately.
        return WaitUntil([this] { return !mManager.isBusy() && !mManager.writingConfig(); });
    }

    QString PathOf(const QString &Backup) const { return mFolder.filePath(Backup + ".cfg"); }
    QUrl Url(const QString &Backup) const { return QUrl::fromLocalFile(PathOf(Backup)); }

    tContent WriteBackup(const QString &Name)
    {
        // The suffix comes by itself.
        mManager.writeConfig(QUrl::fromLocalFile(mFolder.filePath(Name)), 0);
        // This holds as soon as writeConfig returns, so Ends can't be satisfied before the backup
        // has begun.
        EXPECT_TRUE(mManager.writingConfig());
        EXPECT_TRUE(Ends());
        return ContentOf(PathOf(Name));
    }

    // Takes a whole path, where PathOf takes a name. The files lie in a folder "archive" inside
    // the backup, and the unpacked copy is deleted with Folder.
    tContent ContentOf(const QString &Backup) const
    {
        const QTemporaryDir Folder;
        EXPECT_TRUE(cArchiveManager::Extract(Backup, Folder.path()));
        tContent Content;
        const QDir Unpacked(Folder.filePath("archive"));
        for (const QString &Name : Unpacked.entryList(QDir::Files))
            Content[Name.toStdString()] = Read(Unpacked.filePath(Name));
        return Content;
    }

    void MakeBackup(const QString &Name, const tContent &Content) const
    {
        const QTemporaryDir Folder;
        QDir(Folder.path()).mkdir("archive");
        for (const auto &[File, Bytes] : Content)
            Write(Folder.filePath("archive/" + QString::fromStdString(File)), Bytes);
        const QString Archive = Folder.filePath("Backup.tar.gz");
        EXPECT_TRUE(cArchiveManager::ArchiveDirectory(Folder.filePath("archive"), Archive, cArchiveManager::eGzip));
        // QFile::copy does not overwrite, so a backup of the same name has to go first.
        QFile::remove(PathOf(Name));
        EXPECT_TRUE(QFile::copy(Archive, PathOf(Name)));
    }

    const QTemporaryDir mFolder;
};

TEST_F(cConfigurationBackupsTest, ABackupMakesAnotherUnitTheSame)
{
    Run("Hall");
    Send("Limiter, Zone 02", 0x1000, UWORD(0x7000));
    Send("Gate Input Channel 04 - Intermediate", 0x1000, UBYTE(1));
    Send("Remo8 Manager 02", 4173, ULONG(0x03010007));
    Send("IP Controller Holder", 4113, std::span("Terrace", 8));
    // An entry stands for a pair of inputs: the first and third make 1/2 and 5/6 stereo. Mixer.cfg
    // has them as SmSmmmmm below, eight letters for 16 inputs.
    mManager.setInputsStereoConfig({true, false, true});
    ASSERT_TRUE(WaitUntil([&] { return mManager.inputsStereoConfig().value(2); }));
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(7));
    const tContent Hall = WriteBackup("Hall");
    // 500 presets, the current settings, and the version, unit type and mixer files make 504.
    EXPECT_THAT(Hall, SizeIs(504));
    EXPECT_EQ(Hall.at("Version.txt"), "4\nV1.30 - Rev. 75914\n");
    EXPECT_EQ(Hall.at("UnitType_Zem-16-Unit.txt"), "");
    EXPECT_EQ(Hall.at("Mixer.cfg"), "MixerConfigV1\nSmSmmmmm\nmmmmmmmm\n16\n0000000000000000\n");
    EXPECT_TRUE(std::ranges::any_of(Hall, [](const auto &File) { return File.second.contains("Terrace"); }));
    // Scene 7 of the message is Scene8.dat. It has been stored and its neighbour has not, so it
    // must be the larger one.
    EXPECT_GT(Hall.at("Scene8.dat").size(), Hall.at("Scene7.dat").size());
    EXPECT_TRUE(Disconnects());
    Dialogs();

    // The other unit has fewer zones, and a scene that the first one does not have.
    Run("Bar");
    mManager.setZonesConfig(10, {false, true}, {3});
    EXPECT_TRUE(Ends());
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(1));
    int Restored = 0;
    QObject::connect(&mManager, &cSystemManager::completedRestoringConfig, [&] { ++Restored; });
    // The handler below runs in the middle of the restore, when the zones go from 10 to 16. The
    // point chosen here must not be reported any more by then.
    mManager.monitorInputPoint(0, 3);
    QObject::connect(&mManager, &cSystemManager::numberOfZonesChanged,
                     [&] { EXPECT_FALSE(mManager.monitorPointInfo().contains("Post Gate")); });
    mManager.restoreConfig(Url("Hall"));
    EXPECT_TRUE(mManager.restoringConfig());
    EXPECT_TRUE(Ends());
    EXPECT_FALSE(mManager.restoringConfig());
    EXPECT_EQ(Restored, 1);
    const tContent Same = WriteBackup("Bar");
    for (const auto &[File, Bytes] : Hall)
        EXPECT_TRUE(Same.at(File) == Bytes) << File;

    mManager.restoreConfig(Url("Hall"));
    EXPECT_TRUE(Disconnects());
    EXPECT_FALSE(mManager.restoringConfig());
    // A second one tells what has been restored, if that had begun.
    const auto Disconnected = "Disconnected from Offline Zem-16";
    EXPECT_THAT(Dialogs(),
                testing::AnyOf(ElementsAre(Disconnected),
                               ElementsAre(Disconnected, StartsWith("Error while restoring configuration"))));
}

TEST_F(cConfigurationBackupsTest, AFailedBackupLeavesTheOldFile)
{
    const std::string NOT_SAVED = "Error while saving configuration...\nConfiguration not saved";
    const std::string FAILURE = NOT_SAVED + "\nNothing more could be written to ";

    Run("Hall");
    Write(PathOf("Old"), "old");
    ExpectErrorTrace("Could not write file");
    {
        // The backup is put together under the temporary path, so the error names that one and not
        // the folder of Old.cfg. The limit ends with the block.
        const cFullDisk Disk(1000);
        mManager.writeConfig(Url("Old"), 0);
        EXPECT_TRUE(Ends());
        EXPECT_THAT(Dialogs(), ElementsAre(StartsWith(FAILURE + QDir::tempPath().toStdString())));
    }
    mManager.writeConfig(Url("missing/Old"), 0);
    EXPECT_TRUE(Ends());
    EXPECT_THAT(Dialogs(),
                ElementsAre(FAILURE + mFolder.filePath("missing: No such file or directory.").toStdString()));
    AllowErrorTrace("This offline unit can't save settings");
    for (const auto Failure : {cFailingDisk::eFlush, cFailingDisk::eReplace}) {
        const cFailingDisk Disk(Failure);
        mManager.writeConfig(Url("Old"), 0);
        EXPECT_TRUE(Ends());
        EXPECT_THAT(Dialogs(), ElementsAre(StartsWith(FAILURE)));
    }

    // However fast the unit is: the backup looks for its end by a timer, and these are only posted events.
    mManager.writeConfig(Url("Old"), 0);
    mManager.disconnectFromUnit();
    while (mManager.connectedToUnit())
        QCoreApplication::sendPostedEvents();
    EXPECT_FALSE(mManager.writingConfig());
    EXPECT_THAT(Dialogs(), ElementsAre("Disconnected from Offline Zem-16", NOT_SAVED));
    EXPECT_EQ(Read(PathOf("Old")), "old");

    Run("Hall");
    EXPECT_THAT(WriteBackup("Old"), SizeIs(504));
    // The failures above may leave neither half a backup beside Old.cfg nor a work folder in the
    // temporary path.
    EXPECT_EQ(QDir(mFolder.path()).entryList(QDir::Files), QStringList("Old.cfg"));
    EXPECT_TRUE(QDir::temp().entryList({"systemmanager*"}).isEmpty());
}

TEST_F(cConfigurationBackupsTest, ABackupNeedsNoOtherDiskThanItsOwn)
{
    Run("Hall");
    // The array is null when TMPDIR was not set, which differs from empty, and decides below
    // whether it is unset or put back.
    const QByteArray Temporary = qgetenv("TMPDIR");
    // No files can be made in /proc, so the backup has to be put together in the folder where it
    // is saved. Up to the line that puts TMPDIR back the checks are EXPECT, since an ASSERT would
    // leave the test with the changed value in place.
    qputenv("TMPDIR", "/proc");
    ExpectErrorTrace("Could not write file");
    {
        const cFullDisk Disk(1000);
        mManager.writeConfig(Url("Hall"), 0);
        EXPECT_TRUE(Ends());
        EXPECT_THAT(Dialogs(), ElementsAre(testing::HasSubstr("written to " + mFolder.path().toStdString())));
    }
    mManager.writeConfig(Url("Hall"), 0);
    EXPECT_TRUE(Ends());
    Temporary.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", Temporary);
    EXPECT_THAT(Dialogs(), IsEmpty());
    EXPECT_THAT(ContentOf(PathOf("Hall")), SizeIs(504));
    EXPECT_EQ(QDir(mFolder.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({"Hall", "Hall.cfg"}));
}

TEST_F(cConfigurationBackupsTest, WhatIsNoSoundBackupChangesNothing)
{
    const std::string DAMAGED = "Unable to restore configuration - Damaged file";
    const std::string INCOMPATIBLE = "Unable to restore configuration - Incompatible version";
    // The cases with version 4 get past the version check, so it is their other file that has to
    // be found damaged.
    const struct {
        const char *mWhat;
        tContent mContent;
        std::string mDialog;
    } CASES[] = {
        {"no version", {}, INCOMPATIBLE},
        {"a version that never was", {{"Version.txt", "2\n"}}, INCOMPATIBLE},
        {"a damaged scene", {{"Version.txt", "4\n"}, {"Scene3.dat", "\1"}}, DAMAGED},
        {"no zones", {{"Version.txt", "4\n"}, {"Mixer.cfg", "MixerConfigV1\nmm\nmm\n\n00\n"}}, DAMAGED},
        {"negative zones", {{"Version.txt", "4\n"}, {"Mixer.cfg", "MixerConfigV1\nmm\nmm\n-1\n00\n"}}, DAMAGED},
    };

    Run("Hall");
    const QString Scene = StoreScene(1);
    ExpectErrorTrace("");
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mWhat);
        MakeBackup("Bad", Case.mContent);
        mManager.restoreConfig(Url("Bad"));
        EXPECT_TRUE(Ends());
        EXPECT_THAT(Dialogs(), ElementsAre(Case.mDialog));
    }
    MakeBackup("Bad", {{"Version.txt", "4\n"}});
    QFile::resize(PathOf("Bad"), 100);
    const std::string Missing = PathOf("missing").toStdString() + " can't be read: No such file or directory.";
    for (const auto &[Backup, Dialog] :
         {std::pair("Bad", DAMAGED), {"missing", "Unable to restore configuration - " + Missing}}) {
        mManager.restoreConfig(Url(Backup));
        EXPECT_TRUE(Ends());
        EXPECT_THAT(Dialogs(), ElementsAre(Dialog));
    }
    // A restore that got through would have deleted this preset, as none of these backups contains
    // it.
    EXPECT_TRUE(QFile::exists(Scene));
    EXPECT_FALSE(mManager.restoringConfig());
}

TEST_F(cConfigurationBackupsTest, AShareThatHangsEndsTheRestore)
{
    Run("Hall");
    // Who opens a pipe waits for its other end.
    ASSERT_EQ(mkfifo(QFile::encodeName(PathOf("Hall")), 0600), 0);
    const QScopedValueRollback Limit(cSilenceWatch::mLimit, std::chrono::milliseconds(1));
    mManager.restoreConfig(Url("Hall"));
    EXPECT_TRUE(Ends());
    EXPECT_FALSE(mManager.restoringConfig());
    EXPECT_THAT(Dialogs(), ElementsAre(mFolder.path().toStdString() + " does not answer."));

    // When it is back, nothing comes of it.
    ExpectErrorTrace("");
    {
        // Opening this end releases the reader that is stuck, and closing it gives the reader an
        // end of file. Without that, waitForDone below would not return.
        QFile OtherEnd(PathOf("Hall"));
        ASSERT_TRUE(OtherEnd.open(QIODevice::WriteOnly));
        QFile::remove(PathOf("Hall"));
    }
    // The worker has to finish first, and then what it has posted must be delivered. An empty list
    // of dialogs proves nothing before both have happened.
    QThreadPool::globalInstance()->waitForDone();
    QCoreApplication::processEvents();
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cConfigurationBackupsTest, TheUserDecidesWhetherABackupOfAnotherModelIsRestored)
{
    Run("Hall");
    const QString Scene = StoreScene(1);
    MakeBackup(
        "Large",
        {{"Version.txt", "152\n"}, {"UnitType_Zem-32-Unit.txt", ""}, {"Mixer.cfg", "MixerConfigV1\nS\nm\n32\n4444\n"}});
    int Questions = 0;
    QObject::connect(&mManager, &cSystemManager::showRestoreConfigOptions, [&] { ++Questions; });

    mManager.restoreConfig(Url("Large"));
    EXPECT_TRUE(WaitUntil([&] { return Questions == 1; }));
    EXPECT_EQ(mManager.configOptions(), nConfigOptionsNameSpace::CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM32);
    EXPECT_TRUE(mManager.restoringConfig());
    EXPECT_FALSE(mManager.isBusy());
    mManager.cancelRestoreConfig();
    EXPECT_FALSE(mManager.restoringConfig());
    // An answer that comes after the cancellation must not start anything.
    mManager.continueRestoreConfig(0);
    EXPECT_FALSE(mManager.isBusy());
    EXPECT_TRUE(QFile::exists(Scene));

    // A scene that the backup does not have goes; zones are made to fit.
    mManager.restoreConfig(Url("Large"));
    EXPECT_TRUE(WaitUntil([&] { return Questions == 2; }));
    mManager.continueRestoreConfig(0);
    EXPECT_TRUE(Ends());
    EXPECT_FALSE(QFile::exists(Scene));
    EXPECT_EQ(mManager.inputsStereoConfig().value(0), true);
    EXPECT_EQ(mManager.numberOfZones(), 16);
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cConfigurationBackupsTest, ADamagedPresetIsNamedAndTheOldBackupStays)
{
    Run("Hall");
    const QString Scene = StoreScene(6);
    // One byte less damages the sentinel, and that is enough to refuse the whole backup. Scene 6
    // is preset 7 to the user.
    QFile::resize(Scene, QFileInfo(Scene).size() - 1);
    Write(PathOf("Old"), "old");
    ExpectErrorTrace("Invalid Scene SentinelData");
    mManager.writeConfig(Url("Old"), 0);
    EXPECT_TRUE(Ends());
    EXPECT_THAT(Dialogs(),
                ElementsAre("Error while saving configuration...\nConfiguration not saved\n"
                            "Preset 7 is damaged on the unit. Store it again or delete it, then save again."));
    EXPECT_EQ(Read(PathOf("Old")), "old");
}

TEST_F(cConfigurationBackupsTest, AUnitWhoseDiskIsFullHasNotBeenRestored)
{
    Run("Hall");
    StoreScene(0);
    tContent Content = WriteBackup("Hall");
    // Makes the unit's preset differ from the one in the backup, so that Newer shows at the end
    // which of the two is left.
    Send("Gate Input Channel 02", 0x1000, UBYTE(1));
    const QString Scene = StoreScene(0);
    const QByteArray Newer = Read(Scene);
    // The question for another model's backup leaves time to fill the disk.
    Content.erase("UnitType_Zem-16-Unit.txt");
    MakeBackup("Hall", Content);
    mManager.restoreConfig(Url("Hall"));
    EXPECT_TRUE(Ends());

    ExpectErrorTrace("Could not write file");
    // Begins after the backup has been read, and lasts to the end of the test, so it is the
    // restore itself that runs out of space.
    const cFullDisk Disk(30000);
    mManager.continueRestoreConfig(0);
    EXPECT_TRUE(Ends());
    EXPECT_THAT(
        Dialogs(),
        ElementsAre("Error while restoring configuration...\nConfiguration not fully restored\n"
                    "Presets that the unit has not stored: 1. Is its disk full?\nComplete: zones and stereo pairs\n"
                    "Presets out of the backup: 2 to 500, the current settings\nPresets as they were: 1"));
    EXPECT_EQ(Read(Scene), Newer);
}

TEST_F(cConfigurationBackupsTest, ALastZoneThatLostItsPartnerKeepsItsWays)
{
    Run("Hall");
    // 13 zones are given in seven pairs. The S is for zones 13 and 14, of which the second does
    // not exist, but zone 13 must still get its crossover setting, the 2 at the thirteenth digit.
    MakeBackup("Odd", {{"Version.txt", "4\n"},
                       {"UnitType_Zem-16-Unit.txt", ""},
                       {"Mixer.cfg", "MixerConfigV1\nm\nmmmmmmS\n13\n00000000000022\n"}});
    mManager.restoreConfig(Url("Odd"));
    EXPECT_TRUE(Ends());
    EXPECT_THAT(Dialogs(), IsEmpty());
    EXPECT_EQ(mManager.numberOfZones(), 13);
    EXPECT_EQ(mManager.zonesXOverConfig().value(12), 2);
}

} // namespace
