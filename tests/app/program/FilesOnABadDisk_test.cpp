/*
 * Makes the disk refuse a write, a flush or a replacement while an offline unit saves its files,
 * and checks that the files then keep their former content and that the user or the log hears of
 * it. The fixture points the file locations at a temporary folder before it starts the unit, and
 * disconnects before that folder goes. Changes go in through the manager and its backends or as
 * messages to an object of the unit. Their effects may come later, so the tests wait for files,
 * dialogs or idleness before they compare.
 */
#include "ErrorTraces.h"
#include "FailingDisk.h"
#include "SystemManagerTest.h"

#include "app/services/AudioPlaybackBackend.h"
#include "app/services/UIUserProfileManager.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "model/protocol/Scenes.h"
#include "model/scenes/LibraryFile.h"
#include "zunet/objects/RegistryRouter.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

using tContent = std::map<std::string, QByteArray>;

// Maps the name of each file in the folder, hidden ones included, to its bytes. Subfolders are
// left out, and a file that can't be opened is missing from the map. A temporary file left behind
// therefore makes two maps differ just as a changed byte does.
tContent ContentOf(const QString &Folder)
{
    // The unit is not in the middle of one.
    const cPollLock Lock;
    tContent Content;
    for (const QFileInfo &Info : QDir(Folder).entryInfoList(QDir::Files | QDir::Hidden)) {
        QFile File(Info.filePath());
        if (File.open(QIODevice::ReadOnly))
            Content[Info.fileName().toStdString()] = File.readAll();
    }
    return Content;
}

// The lock is the first base, so it is taken before the other base is built and given back after
// that one is destroyed.
class cFilesOnABadDiskTest : cPortsLock, public cSystemManagerTest {
protected:
    cFilesOnABadDiskTest()
    {
        // The root has to be set before the unit starts, so that the unit finds its files in the
        // temporary folder.
        cFileLocations::SetRoot(mFolder.path());
        mManager.runOfflineMobbet();
        EXPECT_TRUE(ConnectionEnds());
    }
    /// The unit writes no more when its folder goes.
    ~cFilesOnABadDiskTest() override { Disconnects(); }

    static void Tell(const char *Object, UWORD Method, const std::string &Data)
    {
        const cPollLock Lock;
        cZuNetMessage Message;
        // The size counts the zero that ends c_str(), so the text arrives terminated. Zeros within
        // Data go along too, because the length is explicit.
        Message.SetValues(std::span(Data.c_str(), Data.size() + 1));
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = gRegistryRouter->GetObjectHandle(Object);
        Message.mSource = INVALID_HANDLE;
        Message.mMethod = Method;
        SyscallSendMessage(Message);
    }

    cAudioPlaybackBackend &Playback() const
    {
        return *static_cast<cAudioPlaybackBackend *>(mManager.audioPlaybackBackend());
    }
    bool IsIdle() const { return !mManager.isBusy() && !Playback().uploadingFiles(); }

    // Members are destroyed before base classes, so this folder goes while the base class is still
    // there. That is why the destructor has to disconnect first.
    const QTemporaryDir mFolder;
};

TEST_F(cFilesOnABadDiskTest, WhatIsWrittenIsWholeOrAsBefore)
{
    const QString Exports = mFolder.filePath("Exports");
    QDir().mkpath(Exports);
    const auto Url = [&](const QString &Name) { return QUrl::fromLocalFile(Exports + '/' + Name); };
    auto &Libraries = *qobject_cast<cLibraryManager *>(mManager.libraryManager());

    const struct {
        const char *mWhat;
        QString mFolder;
        std::function<void(const QString &)> mWrite;
    } Kinds[] = {
        {"a user", cFileLocations::UserProfilesDirectory(),
         [&](const QString &New) {
             static_cast<cUIUserProfileManager *>(mManager.userProfileManager())->changeComment(1, New);
         }},
        {"the unit's name", cFileLocations::PersistentDataDirectory(),
         [&](const QString &New) { mManager.changeUnitName(New); }},
        {"a preset", cFileLocations::ScenesDirectory(),
         [&](const QString &New) {
             // The length 2 is given because the first byte is zero: a string made from the bare
             // literal would end there and be empty.
             Tell(nScenes::OBJECT.mName, M_SCENE_SET_NAME, std::string("\0\3", 2) + New.toStdString());
         }},
        {"a track", cFileLocations::AudioFileDirectory(),
         [&](const QString &New) {
             QFile Track(mFolder.filePath(New + ".mp3"));
             if (!Track.exists()) {
                 Track.open(QIODevice::WriteOnly | QIODevice::Append);
                 Track.write("sound");
                 Track.close();
             }
             Playback().uploadFiles({QUrl::fromLocalFile(Track.fileName())});
         }},
        {"a library entry", cFileLocations::UserLibraryPath() + "Gate",
         [&](const QString &New) {
             Libraries.storeLibraryEntry(0, -1, -1, true, nLibraryEntryType::LIBRARY_ENTRY_GATE, New);
         }},
        {"a library archive", Exports,
         [&](const QString &New) {
             Libraries.selectAllUserLibraries();
             Libraries.exportUserLibraries(Url(New));
         }},
        {"a log", Exports, [&](const QString &New) { mManager.writeEventLogs(Url(New + ".txt")); }},
        {"a backup", Exports, [&](const QString &New) { mManager.writeConfig(Url(New), 0); }},
    };
    ExpectErrorTrace("");
    for (const auto &Kind : Kinds) {
        SCOPED_TRACE(Kind.mWhat);
        // This need not be empty: the archive, the log and the backup share one folder, so the log
        // starts with the archive already there.
        const tContent Empty = ContentOf(Kind.mFolder);
        Kind.mWrite("Old");
        // A changed folder may still be halfway through a save, so the reference is taken only
        // when the manager is idle too.
        ASSERT_TRUE(WaitUntil([&] { return ContentOf(Kind.mFolder) != Empty && IsIdle(); }));
        const tContent Old = ContentOf(Kind.mFolder);
        for (const auto Failure : {cFailingDisk::eWrite, cFailingDisk::eFlush, cFailingDisk::eReplace}) {
            SCOPED_TRACE(Failure);
            {
                // The failure is confined to this block; the comparison after it runs when the
                // object is gone.
                const cFailingDisk Disk(Failure);
                // The number makes each text a new one, so a write that got through would differ
                // from the old content.
                Kind.mWrite("New " + QString::number(Failure));
                // The folder has its old number of files from the start, so without this wait the
                // next one could pass before anything was tried.
                ASSERT_TRUE(WaitUntil([] { return cFailingDisk::Refusals() > 0; }));
                // Only the number of files is awaited. Wrong bytes then fail the comparison below
                // at once instead of running into a timeout.
                ASSERT_TRUE(WaitUntil([&] { return ContentOf(Kind.mFolder).size() == Old.size() && IsIdle(); }));
            }
            EXPECT_TRUE(ContentOf(Kind.mFolder) == Old);
        }
    }
}

TEST_F(cFilesOnABadDiskTest, TheUserIsToldWhatTheUnitCouldNotSave)
{
    using testing::HasSubstr;
    const auto ChangeNetwork = [this](const char *Address) {
        mManager.changeNetworkConfig(false, Address, "255.0.0.0", "10.0.0.1", "8.8.8.8", "");
    };
    ChangeNetwork("10.0.0.5");
    const QString Servers = cFileLocations::DNSSettingsFilePath();
    ASSERT_TRUE(WaitUntil([&] { return QFile::exists(Servers); }));
    ExpectErrorTrace("");
    // Twice: what was refused can be tried again.
    for (int Try = 0; Try < 2; ++Try) {
        const cFailingDisk Disk(cFailingDisk::eWrite);
        mManager.changeUnitName("Chapel");
        ChangeNetwork("10.0.0.6");
        std::vector<std::string> Told;
        // The two dialogs may come in different polls, so they are gathered until both are there.
        ASSERT_TRUE(WaitUntil([&] {
            std::ranges::move(Dialogs(), std::back_inserter(Told));
            return Told.size() == 2;
        }));
        EXPECT_THAT(Told, testing::ElementsAre(HasSubstr("its new name"), HasSubstr("its new network settings")));
        EXPECT_EQ(mManager.connectedUnitIPAddress(), "10.0.0.5");
    }
    mManager.changeUnitName("Chapel");
    ChangeNetwork("10.0.0.6");
    QFile Name(cFileLocations::UnitNameFilePath());
    EXPECT_TRUE(WaitUntil([&] {
        // A QFile that is open can't be opened again, and only a fresh open sees a file that has
        // replaced the former one.
        Name.close();
        return Name.open(QIODevice::ReadOnly) && Name.readAll() == "Chapel";
    }));
    EXPECT_EQ(mManager.connectedUnitIPAddress(), "10.0.0.6");
}

TEST_F(cFilesOnABadDiskTest, TheLogSaysThatSettingsAreNoLongerSaved)
{
    ExpectErrorTrace("This offline unit can't save settings");
    const cFailingDisk Disk(cFailingDisk::eFlush);
    QFile Memory(cFileLocations::NonVolatileFilePath());
    ASSERT_TRUE(Memory.open(QIODevice::ReadWrite));
    // A time can be set only on an open file, hence the open before it. A day ahead differs from
    // any time that the unit's own writing has given the file so far.
    Memory.setFileTime(QDateTime::currentDateTime().addDays(1), QFile::FileModificationTime);
    Disconnects();
}

} // namespace
