/*
 * Runs a playback manager on a folder of its own and reads its answers from a recording client.
 * Start fills the folder, builds a fresh manager on reopened storage and links the client to what
 * the manager tells under 0x1000 to 0x1004. Send then delivers a message at once, and Tick lets
 * timed work run. An upload begins with a header packet and goes on with message 256.
 */
#include "ScriptedPlayer.h"
#include "UnitTest.h"

#include "base/FileLocations.h"
#include "unit/board/DiskUtilities.h"
#include "unit/services/BoardPlaybackManagers.h"
#include "zunet/objects/SystemBuilder.h"

using namespace testing;

namespace {

constexpr UWORD NEW = 0x100B;
// NEW lets the manager choose the number, RESTORED takes it from the name.
constexpr UWORD RESTORED = 0x100A;

class cPlaybackManagerTest : public cUnitTest {
protected:
    cPlaybackManagerTest()
    {
        cFileLocations::SetRoot(mFolder.filePath("Unit"));
        mTracks.setPath(cFileLocations::AudioFileDirectory());
    }

    void Start(const QStringList &Files = {}, bool Zem64 = false)
    {
        for (const QString &File : Files)
            ReplaceFile(mTracks.filePath(File), QByteArray(51200, 'x'));
        // The manager is built on the storage, so it must go before that is reopened.
        mManager.reset();
        ReopenStorage();
        if (Zem64)
            mManager = std::make_unique<cVarrowPlaybackManager>(*mStorage);
        else
            mManager = std::make_unique<cTindlePlaybackManager>(*mStorage, mPlayer);
        mClient.mMessages.clear();
        for (UWORD Method = 0x1000; Method <= 0x1004; ++Method)
            Link({Method, Method, "Playback Manager", "Client", false, true});
        Tick(5);
    }

    template <class... tValues>
    void Send(UWORD Method, const tValues &...Values)
    {
        mClient.Send(*mManager, Method, Values...);
        Deliver();
    }

    /// The first packet of a file that has one byte in each.
    void SendHeader(UWORD Method, const std::string &Name, UWORD Packets = 1)
    {
        const std::span Text(Name.c_str(), Name.size() + 1);
        // The first field counts the whole header: 2 + 2 + 4 bytes of numbers plus the name with
        // its zero, so 10 for "a". The file size equals the number of packets.
        Send(Method, UWORD(8 + Text.size()), Packets, ULONG(Packets), Text, 'a');
    }

    QStringList Files() const { return QDir(mTracks.path()).entryList(QDir::Files); }
    // Needs at least one such message, as back() on an empty list is undefined.
    std::vector<int> Last(UWORD Method) const { return mClient.Received(Method).back(); }
    UWORD LastAnswer() const { return mClient.mMessages.back().mMethod; }

    QDir mTracks;
    cScriptedPlayer mPlayer;
    cRecordingObject mClient{"Client"};
    std::unique_ptr<cPlaybackManager> mManager;
};

TEST_F(cPlaybackManagerTest, ListsOnlyTracksAndWhatTheyTake)
{
    Start({"00003 - a", "00001 - b", "40000 - c", "notes.txt", "TMP00004 - half"});
    EXPECT_THAT(Last(0x1000), ElementsAre(0, 2, 0, 1, 'b', 0, 0, 3, 'a', 0));
    // Two tracks of 51200 bytes are 102400, or 100 units of 1024. The other files do not count.
    EXPECT_THAT(Last(0x1003), ElementsAre(0, 0, 0, 100, _, _, _, _));
    EXPECT_FALSE(Files().contains("TMP00004 - half"));

    Send(257, UWORD(3));
    Send(257, UWORD(9));
    // Deleting 3 tells a new list, while 9 does not exist and tells none.
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(_, ElementsAre(0, 1, 0, 1, 'b', 0)));
    Send(258);
    EXPECT_THAT(Last(0x1000), ElementsAre(0, 0));
    EXPECT_THAT(Last(0x1003), ElementsAre(0, 0, 0, 0, _, _, _, _));
}

TEST_F(cPlaybackManagerTest, StoresWhatArrivesUnderItsNumber)
{
    // A new track gets the highest number plus one, so 8 after 7. Behind 32767 there is none left,
    // and it gets a free lower one, here 1.
    const struct {
        const char *mWhat;
        QStringList mBefore;
        UWORD mMethod;
        const char *mName;
        QStringList mAfter;
    } CASES[] = {
        {"the first track", {}, NEW, "a", {"00001 - a"}},
        {"behind the highest", {"00007 - a"}, NEW, "a", {"00007 - a", "00008 - a"}},
        {"in a gap at the end of the numbers", {"32767 - a"}, NEW, "b", {"00001 - b", "32767 - a"}},
        {"a path stays in the folder", {}, NEW, "../../b", {"00001 - b"}},
        {"restored over itself", {"00005 - a"}, RESTORED, "00005 - a", {"00005 - a"}},
        {"restored over another of its number", {"00005 - z"}, RESTORED, "00005 - a", {"00005 - a"}},
    };
    for (const auto &Case : CASES) {
        // Start leaves existing files alone, so those of the case before must go first.
        mTracks.removeRecursively();
        Start(Case.mBefore);
        SendHeader(Case.mMethod, Case.mName);
        EXPECT_EQ(LastAnswer(), M_REPLY_OK) << Case.mWhat;
        EXPECT_EQ(Files(), Case.mAfter) << Case.mWhat;
        EXPECT_EQ(Last(0x1000)[1], Case.mAfter.size()) << Case.mWhat;
    }
    EXPECT_EQ(QFileInfo(mTracks.filePath("00005 - a")).size(), 1);

    ExpectErrorTrace("Could not store the track notes.txt");
    SendHeader(RESTORED, "notes.txt");
    EXPECT_EQ(LastAnswer(), M_REPLY_FAIL);
    EXPECT_THAT(Files(), SizeIs(1));
}

TEST_F(cPlaybackManagerTest, AnUploadThatEndsEarlyLeavesNothingAndTakesNoMore)
{
    const std::pair<const char *, std::function<void()>> ENDS[] = {
        {"cancelled", [&] { Send(256); }},
        {"silent", [&] { Tick(1750); }},
        {"all deleted", [&] { Send(258); }},
    };
    Start();
    for (const auto &[What, End] : ENDS) {
        SendHeader(NEW, "a", 3);
        End();
        // Audio that looks like the beginning of a file.
        SendHeader(256, "b");
        EXPECT_EQ(LastAnswer(), M_REPLY_FAIL) << What;
        EXPECT_THAT(Files(), IsEmpty()) << What;
    }
    SendHeader(NEW, "a", 3);
    // A new header drops the incomplete "a", and "b" is complete with its second packet.
    SendHeader(NEW, "b", 2);
    Send(256, 'b');
    EXPECT_THAT(Files(), ElementsAre("00001 - b"));
}

TEST_F(cPlaybackManagerTest, ATrackIsRefusedByItsHeaderWhenThereIsNoRoom)
{
    Start();
    ExpectErrorTrace("No room for file");
    // The header announces 0xF0000000 bytes, which is 3.75 GiB, though just one has come.
    Send(NEW, UWORD(10), UWORD(60000), ULONG(0xF0000000), 'a', '\0', 'a');
    EXPECT_EQ(LastAnswer(), M_REPLY_FAIL);
    EXPECT_THAT(Files(), IsEmpty());
    SendHeader(NEW, "a");
    EXPECT_EQ(LastAnswer(), M_REPLY_OK);
}

TEST_F(cPlaybackManagerTest, ATrackThatTheListCanNotTellIsRefused)
{
    // Each list entry takes 2 + 244 + 1 = 247 bytes, so 161 tracks and the count take 39769. One
    // more long name would make 40016 and is refused, while "a" adds 4 and fits.
    const QString LongName(244, 'x');
    QStringList Tracks;
    for (int Number = 1; Number <= 161; ++Number)
        Tracks.append(QString("%1 - %2").arg(Number, 5, 10, QChar('0')).arg(LongName));
    Start(Tracks);
    ExpectErrorTrace("No room for file");
    SendHeader(NEW, LongName.toStdString());
    EXPECT_EQ(LastAnswer(), M_REPLY_FAIL);
    SendHeader(RESTORED, Tracks.last().toStdString());
    EXPECT_EQ(LastAnswer(), M_REPLY_OK) << "in the place of another";
    SendHeader(NEW, "a");
    EXPECT_EQ(LastAnswer(), M_REPLY_OK);
    EXPECT_EQ(Last(0x1000)[1], 162);
}

TEST_F(cPlaybackManagerTest, SendsOneTrackBackAtATime)
{
    Start({"00002 - a"});
    Send(0x1008, UWORD(3));
    EXPECT_THAT(mClient.Received(256), ElementsAre(IsEmpty()));
    // The 51200 bytes do not fit one packet of 40000, so track 2 is still under way and both later
    // requests get no answer.
    Send(0x1008, UWORD(2));
    Send(0x1008, UWORD(3));
    Tick();
    Send(0x1008, UWORD(2));
    Tick();
    EXPECT_THAT(mClient.Received(256), ElementsAre(IsEmpty(), SizeIs(40000)));
}

TEST_F(cPlaybackManagerTest, ThePlayerIsStartedPausedAndFollowed)
{
    Start({"00002 - a", "00007 - b"});
    Send(0x1006, UBYTE(0), UWORD(2));
    Send(0x1006, UBYTE(0), UWORD(3));
    Send(0x1006, UBYTE(1), UWORD(7));
    Send(0x1007, UBYTE(0), UBYTE(1));
    Tick(2);
    mPlayer.Stop();
    Tick();
    EXPECT_THAT(mPlayer.mPlayed, ElementsAre("00002 - a", "00007 - b"));
    // Counted from 0, bytes 1 and 2 are the track and byte 4 is the state: 0 playing, 1 paused, 2
    // stopped. Asking for the missing track 3 stops track 2 but keeps its name.
    EXPECT_THAT(mClient.Received(0x1002),
                ElementsAre(ElementsAre(0, 0, 0, 0, 2, 0), ElementsAre(0, 0, 2, 0, 0, 'a', 0),
                            ElementsAre(0, 0, 2, 0, 2, 'a', 0), ElementsAre(0, 0, 7, 1, 0, 'b', 0),
                            ElementsAre(0, 0, 7, 1, 1, 'b', 0), ElementsAre(0, 0, 7, 1, 2, 'b', 0)));
}

TEST_F(cPlaybackManagerTest, ATrackThatIsDeletedStops)
{
    Start({"00002 - a", "00007 - b"});
    Send(0x1006, UBYTE(0), UWORD(7));
    // Track 2 is not the one playing, so its deletion must leave the state at 0.
    Send(nPlayback::M_DELETE_TRACK, UWORD(2));
    Tick();
    EXPECT_THAT(Last(0x1002), ElementsAre(0, 0, 7, 0, 0, 'b', 0));
    Send(nPlayback::M_DELETE_TRACK, UWORD(7));
    Tick();
    EXPECT_THAT(Last(0x1002), ElementsAre(0, 0, 7, 0, 2, 'b', 0));
}

TEST_F(cPlaybackManagerTest, OnlyARecallStartsTheTrackOfAScene)
{
    Start({"00007 - b"});
    // Message 10 sets the scene without starting it. Message 14 recalls it, but number 0 starts
    // nothing.
    Send(10, UBYTE(1), UWORD(7), UBYTE(1), false);
    Send(14, UBYTE(1), UWORD(0), UBYTE(0), false);
    EXPECT_THAT(mPlayer.mPlayed, IsEmpty());
    Send(14, UBYTE(1), UWORD(7), UBYTE(1), false);
    EXPECT_THAT(mPlayer.mPlayed, SizeIs(1));
    EXPECT_THAT(Last(0x1004), ElementsAre(0, 7, 1));
}

TEST_F(cPlaybackManagerTest, OnlyAZem64KeepsSplitMono)
{
    Start();
    Send(0x1001, true);
    EXPECT_THAT(Last(0x1001), ElementsAre(0));

    Start({}, true);
    EXPECT_THAT(mClient.Received(0x1002), SizeIs(3));
    Send(10, UBYTE(1), UWORD(7), UBYTE(1), true);
    Send(14, UBYTE(1), UWORD(8), UBYTE(1), false);
    Send(11);
    // Track 8 comes from the recall, the last 1 from message 10: the false in the recall does not
    // touch split mono.
    EXPECT_THAT(Last(M_REPLY_OK), ElementsAre(1, 0, 8, 1, 1));
    // The manager is new after this, so the setting can only come back from storage.
    Start({}, true);
    EXPECT_THAT(Last(0x1001), ElementsAre(1)) << "after a restart";
}

} // namespace
