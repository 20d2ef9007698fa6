/*
 * Takes audio tracks through upload, backup and restore by way of the system manager, and checks
 * the files, dialogs and error traces that result. The fixture puts all file locations under a
 * temporary root, so tests can read the unit's audio folder directly and also tamper with it. The
 * helpers start an operation and wait until the manager or the playback backend reports its end.
 * Expected error traces are announced before the step that causes them.
 */
#include "ErrorTraces.h"
#include "SystemManagerTest.h"

#include "app/services/AudioPlaybackBackend.h"
#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/objects/RegistryRouter.h"

#include <QRandomGenerator>
#include <QTemporaryDir>

using namespace testing;

namespace {

// Bits that are combined. AUDIO alone adds the backup's tracks to those of the unit; with REPLACE
// the unit's own give way.
constexpr int AUDIO = 1;
constexpr int REPLACE = 8;

// Bases are built in order, so the ports lock is held before the manager exists and until it is
// gone.
class cAudioPhaseTest : cPortsLock, public cSystemManagerTest {
protected:
    using tFiles = std::map<std::string, QByteArray>;

    cAudioPhaseTest()
    {
        cFileLocations::SetRoot(mFolder.filePath("Hall"));
        mManager.runOfflineMobbet();
        EXPECT_TRUE(ConnectionEnds());
        QObject::connect(&mManager, &cSystemManager::completedRestoringConfig, [this] { ++mRestored; });
        QObject::connect(&mManager, &cSystemManager::showRestoreConfigOptions, [this] { mAsks = true; });
    }

    cAudioPlaybackBackend &Playback() { return *static_cast<cAudioPlaybackBackend *>(mManager.audioPlaybackBackend()); }

    void Upload(const QStringList &Names)
    {
        QList<QUrl> Files;
        for (const QString &Name : Names) {
            std::vector<quint32> Noise(25000);
            // The name is the seed, so a name gives the same bytes each time. 25000 numbers make
            // 100000 bytes, of which 99999 are used: an odd size that needs three packets.
            QRandomGenerator(qHash(Name)).fillRange(Noise.data(), std::ssize(Noise));
            ReplaceFile(mFolder.filePath(Name), QByteArray(reinterpret_cast<char *>(Noise.data()), 99999));
            Files.append(QUrl::fromLocalFile(mFolder.filePath(Name)));
        }
        Playback().uploadFiles(Files);
        EXPECT_TRUE(WaitUntil([this] { return !Playback().uploadingFiles(); }));
    }

    static tFiles Tracks()
    {
        tFiles Files;
        for (const QFileInfo &Entry : QDir(cFileLocations::AudioFileDirectory()).entryInfoList(QDir::Files)) {
            QFile File(Entry.filePath());
            File.open(QIODevice::ReadOnly);
            Files[Entry.fileName().toStdString()] = File.readAll();
        }
        return Files;
    }

    void Write()
    {
        mManager.writeConfig(QUrl::fromLocalFile(mBackup), mManager.availableWriteConfigOptions());
        EXPECT_TRUE(WaitUntil([this] { return !mManager.writingConfig(); }));
    }

    void Restore(int Options)
    {
        mManager.restoreConfig(QUrl::fromLocalFile(mBackup));
        // The exchange clears the flag, so that the next restore waits for its own question and
        // not for an old one.
        ASSERT_TRUE(WaitUntil([this] { return std::exchange(mAsks, false); }));
        EXPECT_EQ(mManager.configOptions(), AUDIO);
        mManager.continueRestoreConfig(Options);
        EXPECT_TRUE(WaitUntil([this] { return !mManager.restoringConfig(); }));
    }

    /// The backup, with another file among its audio.
    void Add(const QByteArray &Original, const QString &Name)
    {
        const QTemporaryDir Work;
        // Starting from the original keeps files added by earlier calls from piling up.
        ReplaceFile(mBackup, Original);
        EXPECT_TRUE(cArchiveManager::Extract(mBackup, Work.path()));
        ReplaceFile(Work.filePath("archive/Audio/" + Name), "x");
        const QString Archive = Work.filePath("Backup.tar.gz");
        EXPECT_TRUE(cArchiveManager::ArchiveDirectory(Work.filePath("archive"), Archive, cArchiveManager::eGzip));
        // QFile::copy does not overwrite, so the old backup has to go first.
        EXPECT_TRUE(QFile::remove(mBackup) && QFile::copy(Archive, mBackup));
    }

    const QTemporaryDir mFolder;
    // Its initializer uses mFolder, which must therefore be declared before it.
    const QString mBackup = mFolder.filePath("Hall.cfg");
    int mRestored = 0;
    bool mAsks = false;
};

TEST_F(cAudioPhaseTest, TracksComeBackUnderTheirNumbersByteForByte)
{
    // Without tracks there is nothing to offer for a backup.
    EXPECT_EQ(mManager.availableWriteConfigOptions(), 0);
    Upload({"Old.wav", "Grüße.wav", "Gong.MP3"});
    // Leaves a gap at number 1, so the restore has to keep the numbers 2 and 3 and not count
    // afresh.
    Playback().deleteTrack(1);
    EXPECT_TRUE(WaitUntil([this] { return Playback().trackListStrings().size() == 2; }));
    const tFiles Saved = Tracks();
    EXPECT_THAT(Saved, ElementsAre(Key("00002 - Grüße.wav"), Key("00003 - Gong.MP3")));
    Write();

    Playback().deleteAllTracks();
    EXPECT_TRUE(WaitUntil([this] { return Playback().trackListStrings().isEmpty(); }));
    Upload({"New.wav"});
    // Without AUDIO the restore ends normally but leaves the tracks alone. It is one of the three
    // counted at the end.
    Restore(0);
    EXPECT_THAT(Tracks(), ElementsAre(Key("00001 - New.wav")));
    Restore(AUDIO | REPLACE);
    EXPECT_TRUE(Tracks() == Saved);
    // The numbers 2 and 3 are taken by the same tracks, so without REPLACE the copies come in as 4
    // and 5.
    Restore(AUDIO);
    EXPECT_THAT(Playback().trackListStringsWithID(),
                ElementsAre("2: Grüße.wav", "3: Gong.MP3", "4: Grüße.wav", "5: Gong.MP3"));
    EXPECT_EQ(mRestored, 3);
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cAudioPhaseTest, ARestoreThatLosesATrackIsNotCalledComplete)
{
    Upload({"Gong.wav"});
    Write();
    QFile File(mBackup);
    File.open(QIODevice::ReadOnly);
    const QByteArray Original = File.readAll();

    ExpectErrorTrace("Could not store the track no number.wav");
    ExpectErrorTrace("Failure during file transfer");
    const std::string Refused = "uploading audio to unit...\nConfiguration not fully restored\nThe unit ";
    const std::string Missing = "\nComplete: zones and stereo pairs, presets\nAudio files that are not restored: ";
    // Three ways to lose a track: the unit refuses a name without a number, two files share number
    // 1 so that only one is kept, and a file is of a kind the unit can't play. In each case the
    // dialog must still say what was restored completely.
    for (const auto &[Name, Message] :
         {std::pair("no number.wav", Refused +
                                         "has refused it. Is its disk full, or is somebody else uploading to it?" +
                                         Missing + "no number.wav"),
          {"00001 - same number.wav", Refused + "has only 1 of 2. It keeps one of those with the same number." +
                                          "\nComplete: zones and stereo pairs, presets"},
          {"00002 - of a Zem-64.flac",
           "This unit can't play some of the audio files...\nConfiguration not fully restored" + Missing +
               "00002 - of a Zem-64.flac"}}) {
        Add(Original, Name);
        Restore(AUDIO | REPLACE);
        EXPECT_THAT(Dialogs(), ElementsAre(EndsWith(Message))) << Name;
    }
    // The other parts were restored each time, yet completion must not have been signalled once.
    EXPECT_EQ(mRestored, 0);
}

TEST_F(cAudioPhaseTest, ATrackOfTheUnitStaysUntilItsRoomIsNeededOrAllOthersHaveCome)
{
    Upload({"Gong.wav"});
    Write();
    QFile File(mBackup);
    File.open(QIODevice::ReadOnly);
    const QByteArray Whole = File.readAll();

    // It leaves less room than a track needs.
    constexpr qint64 QUOTA = 0x280000LL * 1024;
    QFile Large(cFileLocations::AudioFileDirectory() + "/00003 - Large.wav");
    // Resizing gives the file its length without writing the bytes. Of the 250000 it leaves,
    // Gong.wav and Other.wav take 99999 each, so 50002 remain, too few for another track.
    ASSERT_TRUE(Large.open(QIODevice::WriteOnly) && Large.resize(QUOTA - 250000));
    Upload({"Other.wav"});
    ASSERT_THAT(Playback().trackListStringsWithID(), ElementsAre("1: Gong.wav", "2: Other.wav", "3: Large.wav"));

    ExpectErrorTrace("Could not store the track no number.wav");
    ExpectErrorTrace("Failure during file transfer");
    Add(Whole, "no number.wav");
    Restore(AUDIO | REPLACE);
    // Other.wav had to make room. Large.wav stays because one track of the backup did not arrive.
    EXPECT_THAT(Playback().trackListStringsWithID(), ElementsAre("1: Gong.wav", "3: Large.wav"));
    EXPECT_THAT(Dialogs(), SizeIs(1));

    ReplaceFile(mBackup, Whole);
    Restore(AUDIO | REPLACE);
    // This time the whole backup has come, so the track that is not in it goes as well.
    EXPECT_THAT(Playback().trackListStringsWithID(), ElementsAre("1: Gong.wav"));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cAudioPhaseTest, TracksGiveWayToThoseOfABackupWhenTheListIsFull)
{
    // With "00001 - " in front and the suffix behind, the file name has 252 bytes, just within the
    // 255 that a name may have.
    const QString LongName = QString(240, 'x') + ".wav";
    Upload({LongName});
    Write();
    const QDir Tracks(cFileLocations::AudioFileDirectory());
    // The backup keeps the long name, so putting track 1 back takes more of the list than the
    // short name frees.
    QFile::rename(Tracks.filePath("00001 - " + LongName), Tracks.filePath("00001 - a.wav"));
    // Adds 161 tracks of one byte each: their long names fill the list, while the disk hardly
    // notices them.
    for (int Number = 3; Number <= 163; ++Number)
        ReplaceFile(Tracks.filePath(QString("%1 - %2").arg(Number, 5, 10, QChar('0')).arg(LongName)), "x");
    Upload({"b.wav"});

    // The full list shows up as missing room, since the receiver has only its room rule to turn a
    // file away.
    ExpectErrorTrace("No room for file");
    ExpectErrorTrace("Failure during file transfer");
    Upload({LongName});
    EXPECT_THAT(Dialogs(), ElementsAre(HasSubstr("The unit's list of tracks is full.")));
    Restore(AUDIO | REPLACE);
    EXPECT_THAT(Playback().trackListStringsWithID(), ElementsAre("1: " + LongName));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cAudioPhaseTest, TheUnitIsAskedForItsRoomBeforeItsTracksGo)
{
    Upload({"Gong.wav"});
    Write();
    // What it said some time ago: others write to its disk, too.
    {
        const cPollLock Lock;
        cZuNetMessage Old;
        // A report of an empty allowance, addressed to the manager's playback object as if the
        // local unit had sent it.
        Old.SetValues(nPlayback::sDiskUsage{0, 0});
        Old.mConnectionId = LOCAL_CONNECTION;
        Old.mDestination = gRegistryRouter->GetObjectHandle("SM Audio Playback");
        Old.mMethod = nPlayback::DISK_USAGE.mId;
        SyscallSendMessage(Old);
    }
    // The restore may start only once the outdated report has arrived, or the test would prove
    // nothing.
    ASSERT_TRUE(WaitUntil([this] { return Playback().kBytesFree() == 0; }));
    Restore(AUDIO | REPLACE);
    // Going by the outdated 0 bytes, the restore would find no room for Gong.wav. Success shows
    // that it asked again.
    EXPECT_EQ(mRestored, 1);
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cAudioPhaseTest, ABackupWithoutOneOfItsTracksIsNotSaved)
{
    Upload({"Gong.wav"});
    // The unit still lists it.
    QFile::remove(cFileLocations::AudioFileDirectory() + "/00001 - Gong.wav");
    Write();
    EXPECT_THAT(Dialogs(),
                ElementsAre(StartsWith("Error while downloading audio from unit...\nConfiguration not saved")));
    // A failed backup must not leave a partial file that looks like a good one.
    EXPECT_FALSE(QFile::exists(mBackup));
}

} // namespace
