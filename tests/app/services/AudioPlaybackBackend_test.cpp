/*
 * Drives the playback backend against a unit with a scripted player and checks the track list,
 * failed uploads, the room for backups and the state of a slot. The player is fitted before
 * Start(), and the backend is made after it because it takes the Context(). Calls on the backend
 * only start something: messages and the event loop carry it to the unit and back, so a test calls
 * Run() before it looks. Tests that bypass the backend send their own message and call Tick()
 * alone, which leaves the backend with old news. Dialogs gather in mDialogs as title, line break
 * and text.
 */
#include "RunningUnitTest.h"
#include "ScriptedPlayer.h"

#include "app/services/AudioPlaybackBackend.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/objects/RegistryRouter.h"

using namespace testing;

namespace {

class cAudioPlaybackBackendTest : public cRunningUnitTest {
protected:
    cAudioPlaybackBackendTest()
    {
        mHardware.mAudioPlayer = std::make_shared<cScriptedPlayer>();
        Start();
        mConnectedUnit.mNumberOfPlaybackSlots = 1;
        mBackend.emplace(Context());
        QObject::connect(&mMainView, &cMainView::ShowDialog,
                         [this](const QString &Text, bool, const sDialogKind &Kind) {
                             mDialogs.append(Kind.mTitle + ("\n" + Text));
                         });
        Run();
    }

    QUrl File(const QString &Name, int Size = 100000)
    {
        ReplaceFile(mFolder.filePath(Name), QByteArray(Size, 'x'));
        return QUrl::fromLocalFile(mFolder.filePath(Name));
    }

    // Adds the files to what is already under way and runs until the backend is idle. Ten rounds
    // are the limit, so an upload that hangs fails the test instead of blocking it.
    void Upload(const QList<QUrl> &Files)
    {
        mBackend->uploadFiles(Files);
        for (int Round = 0; Round < 10 && mBackend->uploadingFiles(); ++Round)
            Run();
        EXPECT_FALSE(mBackend->uploadingFiles());
    }

    QStringList mDialogs;
    std::optional<cAudioPlaybackBackend> mBackend;
};

TEST_F(cAudioPlaybackBackendTest, UploadedFilesAreListedAndNamed)
{
    // The umlauts show that names keep their letters on the way, and "%1" would be replaced if a
    // name went through a further QString::arg(). Nothing has run yet when the next two lines
    // look, so the first file is still the current one.
    mBackend->uploadFiles({File("Welcome.wav"), File("Grüße 100%1.mp3", 2400)});
    EXPECT_EQ(mBackend->uploadingFileName(), "Welcome.wav");
    EXPECT_EQ(mBackend->filesRemaining(), 1);
    // An empty list adds no file and only waits for the two above.
    Upload({});
    EXPECT_THAT(mBackend->trackListStringsWithID(), ElementsAre("1: Welcome.wav", "2: Grüße 100%1.mp3"));
    // 100000 + 2400 bytes are 102400, exactly 100 times 1024.
    EXPECT_EQ(mBackend->kBytesUsed(), 100);

    // Track numbers are not handed out anew: after this, track 2 is still 2 but moves up to
    // position 0, and number 1 gets a label that says it was deleted. Number 0 stands for no
    // choice.
    mBackend->deleteTrack(1);
    Run();
    Run();
    const cTrackNameBackend &Names = Context().mTracks;
    EXPECT_EQ(Names.labelForUniqueIndex(0), "No track chosen");
    EXPECT_EQ(Names.labelForUniqueIndex(1), "1: <Track deleted>");
    EXPECT_EQ(Names.titleForUniqueIndex(2), "Grüße 100%1.mp3");
    EXPECT_EQ(mBackend->positionForUniqueIndex(2), 0);
    mBackend->deleteAllTracks();
    Run();
    Run();
    EXPECT_THAT(mBackend->trackListStrings(), IsEmpty());
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cAudioPlaybackBackendTest, AListThatSomebodyElseHasChangedWhileTheUnitWasSilentIsNotDeleted)
{
    Upload({File("a.wav"), File("b.wav")});
    // Goes to the Playback Manager directly, so mBackend learns of it only through the unit's
    // news.
    cZuNetMessage DeleteFirst;
    DeleteFirst.mMethod = 0x101;
    DeleteFirst.SetValues(UWORD(1));
    Context().mCommands.Send("Playback Manager", DeleteFirst);
    // The news waits for the event loop.
    Tick(2);
    // At this point the backend still lists a.wav and b.wav while the unit holds b.wav alone. The
    // wish to delete everything rests on the old list, so b.wav has to survive and the user gets
    // one dialog.
    mConnectedUnit.mIsSilent = true;
    mBackend->deleteAllTracks();
    Run();
    Run();
    EXPECT_THAT(mBackend->trackListStrings(), ElementsAre("b.wav"));
    EXPECT_THAT(mDialogs, SizeIs(1));
}

TEST_F(cAudioPlaybackBackendTest, AFailedUploadSaysSoAndTheNextOneWorks)
{
    ExpectErrorTrace("Could not open file");
    // A file that can't be read ends the whole upload: a.wav is there already, c.wav and d.wav are
    // the "2 files after it".
    Upload({File("a.wav"), QUrl::fromLocalFile(mFolder.filePath("gone.wav")), File("c.wav"), File("d.wav")});
    EXPECT_THAT(mDialogs, ElementsAre("Upload failed\n\"gone.wav\" is not on the unit, nor are the 2 files after it.\n"
                                      "It can't be read: No such file or directory."));
    // An empty file is only left out, and d.wav behind it still arrives.
    Upload({File("c.wav"), File("empty.wav", 0), File("d.wav")});
    EXPECT_THAT(mDialogs, ElementsAre(_, "Upload failed\nEmpty files are not uploaded: empty.wav"));
    EXPECT_THAT(mBackend->trackListStrings(), ElementsAre("a.wav", "c.wav", "d.wav"));
}

TEST_F(cAudioPlaybackBackendTest, WhatDoesNotFitIsNotSentAndCostsNoTrack)
{
    Upload({File("a.wav")});
    const QUrl Huge = File("huge.wav");
    // 2700 MiB are 2831155200 bytes, more than a signed 32-bit number holds (2147483647), hence
    // also the LL. The size is set without writing that much data.
    ASSERT_TRUE(QFile::resize(Huge.toLocalFile(), 2700LL << 20));
    QObject::connect(&*mBackend, &cAudioPlaybackBackend::notEnoughSpace, [this] { mDialogs.append("No space"); });
    Upload({File("b.wav"), Huge});
    // The signal writes into the same list as the dialogs, so a single entry also proves that no
    // dialog came up.
    EXPECT_THAT(mDialogs, ElementsAre("No space"));

    ExpectErrorTrace("Unable to restore config audio");
    EXPECT_FALSE(mBackend->NoRoomForBackup({Huge.toLocalFile()}, true).isEmpty());
}

TEST_F(cAudioPlaybackBackendTest, ABackupIsOnlyPromisedRoomThatTheUnitSurelyHas)
{
    const QString Track = File("a.wav").toLocalFile();
    ASSERT_TRUE(QFile::resize(Track, 10 << 20));
    // Plays the unit's part by sending the backend a disk usage, then asks whether a backup of the
    // 10 MiB track (10240 kB) fits. The first number is what is in use, the second what is free.
    // Without Replace only the free part counts; with it the used part counts too, as 10239 + 1 =
    // 10240 shows.
    const auto HasRoom = [&](nPlayback::sDiskUsage Usage, bool Replace) {
        cZuNetMessage Told;
        Told.SetValues(Usage);
        Told.mConnectionId = LOCAL_CONNECTION;
        Told.mDestination = gRegistryRouter->GetObjectHandle("SM Audio Playback");
        Told.mMethod = nPlayback::DISK_USAGE.mId;
        SyscallSendMessage(Told);
        Run();
        return mBackend->NoRoomForBackup({Track}, Replace).isEmpty();
    };
    EXPECT_TRUE(HasRoom({0, 10240}, false));
    EXPECT_TRUE(HasRoom({10239, 1}, true));
    // With nothing free, part of what is in use may lie in the reserve, so 50000 kB are not
    // counted: 60240 - 50000 = 10240 just fits, while 60239 below leaves 10239.
    EXPECT_TRUE(HasRoom({60240, 0}, true)) << "the reserve may be empty, too";
    ExpectErrorTrace("Unable to restore config audio");
    EXPECT_FALSE(HasRoom({10240, 10239}, false));
    EXPECT_FALSE(HasRoom({10238, 1}, true));
    EXPECT_FALSE(HasRoom({60239, 0}, true));
}

TEST_F(cAudioPlaybackBackendTest, ASlotShowsWhatTheUnitPlays)
{
    Upload({File("a.wav"), File("b.wav")});
    auto *Slot = static_cast<QQmlObjectListModel<cPlayingTrack> *>(mBackend->currentlyPlaying())->itemAt(0);
    const auto StateAfterwards = [&] {
        Run();
        return Slot->property("playState").toInt();
    };
    // No track has been chosen for the slot yet, so it stays stopped. The steps below show the
    // states: 0 plays, 1 is paused, 2 is stopped.
    Slot->playPause();
    EXPECT_EQ(StateAfterwards(), 2);
    mBackend->startPlayingTrack(0, 1);
    EXPECT_EQ(StateAfterwards(), 0);
    EXPECT_EQ(Slot->property("name"), "a.wav");
    Slot->playPause();
    EXPECT_EQ(StateAfterwards(), 1);
    // A paused track still occupies its slot, and the unit has only one.
    EXPECT_TRUE(mBackend->currentlyPlayingMaximum());
    Slot->stop();
    EXPECT_EQ(StateAfterwards(), 2);
    EXPECT_EQ(mBackend->currentlyPlayingCount(), 0);

    // After an outage it may play somebody else's track.
    const auto SomebodyElsePlays = [this](UWORD Track) {
        // Starts a track in slot 0 behind the backend's back. Tick() without Run() leaves the slot
        // showing the former state when the next call is made.
        cZuNetMessage Play;
        Play.mMethod = 0x1006;
        Play.SetValues(nPlayback::sStartPlaying{0, Track});
        Context().mCommands.Send("Playback Manager", Play);
        Tick(2);
    };
    mConnectedUnit.mIsSilent = true;
    mBackend->startPlayingTrack(0, 1);
    Run();
    EXPECT_EQ(StateAfterwards(), 0);
    SomebodyElsePlays(2);
    // This stop is meant for a.wav, which the slot still shows. It must not silence b.wav; only
    // the second stop, made when b.wav is on display, does.
    Slot->stop();
    Run();
    EXPECT_EQ(StateAfterwards(), 0);
    EXPECT_EQ(Slot->property("name"), "b.wav");
    Slot->stop();
    Run();
    EXPECT_EQ(StateAfterwards(), 2);
    SomebodyElsePlays(2);
    // The same the other way round: the slot looked free when this was asked, so b.wav keeps
    // playing.
    mBackend->startPlayingTrack(0, 1);
    Run();
    EXPECT_EQ(StateAfterwards(), 0);
    EXPECT_EQ(Slot->property("name"), "b.wav");
}

} // namespace
