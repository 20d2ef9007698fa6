/*
 * Talks to a unit over network connections as editors and runners do: peers log in by challenge,
 * send and fetch the configuration in numbered chunks, resolve paths and wait for notices. The
 * fixture logs mEditor in and leaves mOther connected without a login, so a test decides who
 * mOther becomes. Several tests prove that no notice was sent by making a request and finding its
 * answer to be the next message. Requests and answers number their messages separately: 258 sends
 * a chunk, but coming from the unit it reports a path with a new meaning.
 */
#include "ConfigManagerTest.h"
#include "FailingDisk.h"
#include "FullDisk.h"

#include <QDir>

using testing::ElementsAre;

namespace {

const QByteArray OK = cLayoutsPeer::OK;
const QByteArray FAIL = cLayoutsPeer::FAIL;
// One byte for the device, then the number of resource ids that the runner already has; the ids
// themselves would follow.
const QByteArray DESKTOP = QByteArray(1, 0) + Word(0);
const QByteArray CONFIG_UPDATED = Word(259);
const QByteArray SCENE_CHANGED = Word(260);
// Result 1, then one entry with an empty object and parameter 0.
const QByteArray NOT_RESOLVED = Word(1) + Word(1) + Text("") + Word(0);

// Both of Ann's layouts suit a desktop, and the first that fits wins: "show" in a scene whose name
// begins with Show, otherwise "ann". Admin's only layout fits all scenes, so a change of scene
// gives him nothing new.
const QByteArray HALL = R"(<Config allowUserList="true">
    <Units>
        <Unit nameOrIpAddress="Foyer" password="c2VjcmV0"/>
    </Units>
    <Layouts>
        <Layout name="show" users="Ann" desktop="1" scenes="&quot;Show*&quot;"/>
        <Layout name="ann" users="Ann" desktop="1" allScenes="1"/>
        <Layout name="admin" users="Admin" desktop="1" allScenes="1"/>
    </Layouts>
</Config>)";

// The tests below expect 0 for a stored file, 1 when storing fails, 2 for a chunk out of order or
// overdue, 3 without the right to upload, 4 while another upload is under way and 5 for content
// that is no configuration.
QByteArray UploadStatus(int Code)
{
    return Word(256) + Word(Code);
}

QByteArray Resolved(const char *Object, int Parameter)
{
    return Word(0) + Word(1) + Text(Object) + Word(Parameter);
}

class ConfigManager : public cConfigManagerTest {
protected:
    ConfigManager() { EXPECT_TRUE(mEditor.LogIn()); }

    void NameScene(UWORD Scene, const std::string &Name)
    {
        // The size includes the terminating zero, which is sent along.
        Send("Unit Scene Manager", 268, Scene, std::span(Name.c_str(), Name.size() + 1));
    }

    static bool HasUploadFile()
    {
        // An unfinished upload shows as a file with the configuration's name plus a further
        // extension.
        const QString Name = cFileLocations::CustomControllerConfigFilename();
        return !QDir(cFileLocations::DataDirectory()).entryList({Name + ".*"}, QDir::Files).isEmpty();
    }

    // Members are constructed in this order, so mOther connects second. The tests that speak of
    // connection id 2 rely on it.
    cLayoutsPeer mEditor{Port()};
    cLayoutsPeer mOther{Port()};
};

TEST_F(ConfigManager, AnEditorGetsBackWhatItUploadedAlsoAfterARestart)
{
    mEditor.Send(mEditor.HandleOf("Custom Controller Manager Version"), 256);
    EXPECT_EQ(mEditor.Next(), OK + QByteArray::fromHex("0001010300"));
    Link({0x1002, 0x1000, "Custom Controller Config Manager", "Client", false, true});
    // With no configuration stored, the answer is one empty chunk: part 0, last part 0.
    EXPECT_EQ(mEditor.Ask(257), OK + Word(0) + Word(0));

    for (const QByteArray &File : {QByteArray(), ConfigOfSize(32000), ConfigOfSize(32001), ConfigOfSize(100000)}) {
        EXPECT_EQ(mEditor.Upload(File), 0);
        // EXPECT_EQ would print up to 100000 bytes on a failure; this way only the size appears.
        EXPECT_TRUE(mEditor.Download() == File) << File.size();
    }
    // The 0 came on linking, before there was a file. Each of the four uploads then sent a 1, the
    // empty file included.
    EXPECT_EQ(mClient.Received(0x1000), (std::vector<std::vector<int>>{{0}, {1}, {1}, {1}, {1}}));

    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    cLayoutsPeer Later(Port());
    ASSERT_TRUE(Later.LogIn());
    EXPECT_TRUE(Later.Download() == ConfigOfSize(100000));
}

TEST_F(ConfigManager, OnlyAnActiveUserWithItsPasswordLogsInAndOnlyOnceForAChallenge)
{
    AddUser(3, "Ann", "secret");
    AddUser(4, "Bob", "secret", false);
    EXPECT_FALSE(mOther.LogIn("Ann", "wrong"));
    EXPECT_FALSE(mOther.LogIn("Bob", "secret"));
    EXPECT_FALSE(mOther.LogIn("Admin", "secret"));
    // With a name and password attached, 260 is refused. It is sent without a body, as Listener
    // does below, to get a challenge.
    EXPECT_EQ(mOther.Ask(260, Text("Admin") + Text("")), FAIL);

    // A wrong answer uses up the challenge: after "cut" even the matching proofs fail, and the
    // refused 257 confirms that no login came about.
    const QByteArray Spent = mOther.ProofsForNewChallenge("Ann", "secret");
    EXPECT_EQ(mOther.Ask(263, "cut"), FAIL);
    EXPECT_EQ(mOther.Ask(263, Spent), FAIL);
    EXPECT_EQ(mOther.Ask(257), FAIL);

    const QByteArray Recorded = mOther.ProofsForNewChallenge("Ann", "secret");
    EXPECT_EQ(mOther.Ask(263, Recorded), OK);
    // Listener asks for a challenge of its own, which the proofs recorded for another one do not
    // fit.
    cLayoutsPeer Listener(Port());
    Listener.Ask(260);
    EXPECT_EQ(Listener.Ask(263, Recorded), FAIL);
}

TEST_F(ConfigManager, WithoutALoginNothingIsReadReplacedOrToldLater)
{
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    EXPECT_EQ(mOther.Ask(257), FAIL);
    EXPECT_EQ(mOther.Ask(256, DESKTOP), FAIL);
    EXPECT_EQ(mOther.Upload(ConfigOfSize(200)), 3);
    EXPECT_EQ(mOther.Ask(264, Text("Foyer") + Text("127.0.0.1")), FAIL + Word(0));
    EXPECT_EQ(mOther.Ask(265, QByteArray(64, 't') + Text("127.0.0.1")), FAIL);
    EXPECT_EQ(mOther.Ask(266, QByteArray(64, 't')), FAIL);
    mOther.Tell(262);
    mOther.Tell(267, QByteArray(1, 0));
    EXPECT_EQ(mOther.Ask(259, "id.." + Text("mute/ip/5")), Word(257) + "id.." + NOT_RESOLVED);
    EXPECT_EQ(mEditor.Download(), HALL);

    // Pair 2 joins inputs 4 and 5, so mute/ip/5 moves from parameter 28805 to 28804. This and the
    // upload are the two events of which mOther, who asked for notices without a login, must hear
    // nothing.
    cMixerConfiguration Paired(mUnit->GetAudioCore().GetMixerConfiguration());
    Paired.SetInputPairStereo(2, true);
    Configure(Paired);
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    EXPECT_TRUE(mOther.HasHeardNothing());
}

TEST_F(ConfigManager, WhoMayNotConfigureOnlyRunsLayouts)
{
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    AddUser(3, "Ann", "", true, false);
    const QByteArray Token(64, 't');
    // A token is bound to an address as the unit sees it. TokenHolder connects from the same
    // machine as connection 2, so this address fits it too.
    const QByteArray Here = cNetworkConnection::Instance()->GetHostNameFromConnectionID(2).c_str();
    cLayoutsPeer TokenHolder(Port());
    ASSERT_TRUE(mOther.LogIn("Ann"));
    ASSERT_EQ(mEditor.Ask(265, Token + Text(Here)), OK);
    ASSERT_EQ(TokenHolder.Ask(266, Token), OK);
    for (cLayoutsPeer *Runner : {&mOther, &TokenHolder}) {
        EXPECT_EQ(Runner->Ask(257), FAIL);
        EXPECT_EQ(Runner->Upload(ConfigOfSize(200)), 3);
        EXPECT_EQ(Runner->Ask(265, Token + Text(Here)), FAIL);
        // To an address of its own choice no proof of the other unit's password goes.
        EXPECT_EQ(Runner->Ask(264, Text("Foyer") + Text("127.0.0.1")), FAIL + Word(2) + Text("Foyer"));
        EXPECT_TRUE(Runner->Download(256, DESKTOP).contains("<Layout "));
        EXPECT_EQ(Runner->Ask(259, "id.." + Text("mute/ip/5")), Word(257) + "id.." + Resolved("Mixer", 28805));
    }
    // Somebody else may configure, but he is not the administrator.
    AddUser(3, "Ann", "");
    // Rights are looked up at the time of the request: mOther's old login may read the whole file
    // as soon as its user may configure.
    EXPECT_EQ(mOther.Download(), HALL);
    EXPECT_EQ(mOther.Ask(265, Token + Text(Here)), FAIL);
    AddUser(3, "Ann", "", false);
    EXPECT_EQ(mOther.Ask(256, DESKTOP), FAIL) << "not active any more";
    AddUser(3, "Anna", "");
    EXPECT_EQ(mOther.Download(), HALL) << "only renamed";
    // Here name and password both change, unlike in the renaming above, so the login under id 3 no
    // longer holds.
    AddUser(3, "Bob", "secret");
    EXPECT_EQ(mOther.Ask(257), FAIL) << "somebody else by now";
}

TEST_F(ConfigManager, ARunnerGetsItsUsersLayoutsWithoutPasswordsAndHearsOfNewOnes)
{
    AddUser(3, "Ann", "secret");
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    ASSERT_TRUE(mOther.LogIn("Ann", "secret"));
    // No scene whose name begins with Show is current, so "ann" is chosen and "show" is left out.
    EXPECT_EQ(mOther.Download(256, DESKTOP), R"(<Config allowUserList="true">
    <Units>
        <Unit nameOrIpAddress="Foyer" />
    </Units>
    <Layouts>
        <Layout name="ann" users="Ann" desktop="1" allScenes="1"/>
    </Layouts>
    <Resources>
    </Resources>
</Config>)");

    // All three have the same handle.
    cLayoutsPeer SyncClient(Port());
    ASSERT_TRUE(SyncClient.LogIn());
    SyncClient.Tell(262);
    ASSERT_TRUE(SyncClient.HasHeardNothing());
    mEditor.Tell(262);
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    // mOther never sent 262; having fetched its layouts with 256 is enough to be told.
    EXPECT_EQ(mOther.Next(), CONFIG_UPDATED);
    EXPECT_EQ(SyncClient.Next(), CONFIG_UPDATED);
    // The uploader is not told of its own file although it subscribed. As the handles are equal,
    // only the connection can tell it from the others.
    EXPECT_TRUE(mEditor.HasHeardNothing());
}

TEST_F(ConfigManager, ResourcesAreSentAcrossEnvelopes)
{
    const QByteArray Head = "<C>\n<Layouts>\n<Layout allUsers='1' allScenes='1' desktop='1'>\n"
                            "<Widget resourceId=\"1\" onResourceId=\"2\" offResourceId=\"3\"/>\n</Layout>\n";
    const auto Resource = [](char Id) {
        return "<Resource id=\"" + QByteArray(1, Id) + "\" d='" + QByteArray(40000, Id) + "'/>\n";
    };
    ASSERT_EQ(mEditor.Upload(Head + "</Layouts>\n" + Resource('1') + Resource('2') + Resource('3') + "</C>"), 0);
    // The request names resource 2 as already present, so 1 and 3 are sent. The closing tag of the
    // layouts, uploaded at the start of its line, comes back with four blanks before it.
    EXPECT_TRUE(mEditor.Download(256, QByteArray(1, 0) + Word(1) + Word(2)) ==
                Head + "    </Layouts>\n    <Resources>\n" + Resource('1') + Resource('3') + "    </Resources>\n</C>");
}

TEST_F(ConfigManager, RunnersHearOfASceneOnlyWhenItGivesThemOtherLayouts)
{
    AddUser(3, "Ann", "");
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    ASSERT_TRUE(mOther.LogIn("Ann"));
    mOther.Download(256, DESKTOP);
    mEditor.Download(256, DESKTOP);
    Send("Unit Scene Manager", 258, UWORD(4));
    Tick(5);
    NameScene(4, "Show 1");
    // 0x1005 is 4101, which is 4097 + 4: the name of the scene with index 4.
    Link({0x1005, 0x1000, "Custom Controller Scene Names", "Client", false, true});

    // A download waits behind the notices for its connection.
    Send("Unit Scene Manager", 0x1000, UWORD(4));
    // After 45 ticks the notice is not yet due, after 55 it is. The download in between would have
    // met a notice sent too early.
    Tick(45);
    EXPECT_EQ(mOther.Download(), HALL);
    Tick(10);
    EXPECT_EQ(mOther.Next(), SCENE_CHANGED);
    EXPECT_TRUE(mOther.Download(256, DESKTOP).contains("name=\"show\""));

    // "Show 2" still matches "Show*", so Ann's layouts stay the same and no notice may come.
    // "Talk" does not match, which takes her back to "ann".
    NameScene(4, "Show 2");
    EXPECT_EQ(mOther.Download(), HALL);
    NameScene(4, "Talk");
    EXPECT_EQ(mOther.Next(), SCENE_CHANGED);
    EXPECT_EQ(mEditor.Download(), HALL);
    EXPECT_THAT(mClient.Received(0x1000),
                ElementsAre(ElementsAre('S', 'h', 'o', 'w', ' ', '1', 0), ElementsAre('S', 'h', 'o', 'w', ' ', '2', 0),
                            ElementsAre('T', 'a', 'l', 'k', 0)));
}

TEST_F(ConfigManager, ARunnerHearsOfTheLayoutsOfWhoIsLoggedInNow)
{
    AddUser(3, "Bob", "");
    // The file has no layout for Bob, so what mOther fetches as Bob contains none, and any layout
    // for Ann is a change.
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    ASSERT_TRUE(mOther.LogIn("Bob"));
    mOther.Download(256, DESKTOP);
    for (const UWORD Scene : {4, 5}) {
        Send("Unit Scene Manager", 258, Scene);
        Tick(5);
        NameScene(Scene, "Show");
    }
    const auto HearsOf = [this](UWORD Scene) {
        Send("Unit Scene Manager", 0x1000, Scene);
        // Longer than the delay of more than 45 ticks before a notice goes out.
        Tick(55);
        return mOther.Next() == SCENE_CHANGED;
    };

    AddUser(3, "Ann", "");
    EXPECT_TRUE(HearsOf(4)) << "renamed";
    AddUser(3, "Bob", "");
    AddUser(4, "Ann", "");
    // Fetching again as Bob resets what the unit compares with, so that the notice for scene 5 can
    // come only from the new login as Ann.
    mOther.Download(256, DESKTOP);
    ASSERT_TRUE(mOther.LogIn("Ann"));
    EXPECT_TRUE(HearsOf(5)) << "somebody else at the same tablet";
}

TEST_F(ConfigManager, SubscribersOfAPathHearWhenItStandsForSomethingElse)
{
    EXPECT_EQ(mEditor.Ask(259, "id.." + Text("mute/ip/5")), Word(257) + "id.." + Resolved("Mixer", 28805));
    // Asking for a path also subscribes to it.
    for (const char *Path : {"mute/ip/6", "mainlevel/ip/5", "mute/zone/7", "amminout/1"})
        mEditor.Ask(259, "id.." + Text(Path));
    // 261 takes one subscription back. The pairing below changes what this path stands for as
    // well, but only mute/ip/5 may be reported.
    mEditor.Tell(261, Text("mainlevel/ip/5"));
    ASSERT_TRUE(mEditor.HasHeardNothing());

    cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
    Configuration.SetInputPairStereo(2, true);
    Configure(Configuration);
    EXPECT_EQ(mEditor.Next(), Word(258) + Text("mute/ip/5") + Resolved("Mixer", 28804));
    // Six zones have the indices 0 to 5, so zone 7 is gone. Configuration still contains the pair,
    // so mute/ip/5 keeps its meaning and is not reported again.
    Configuration.SetNumberOfZones(6);
    Configure(Configuration, true);
    EXPECT_EQ(mEditor.Next(), Word(258) + Text("mute/zone/7") + NOT_RESOLVED);
    // With two mic mixers index 1 exists, and amminout/1 resolves to 4435 + 1.
    Send("Automatic Mic Mixer", 4161, UBYTE(2));
    EXPECT_EQ(mEditor.Next(), Word(258) + Text("amminout/1") + Resolved("Automatic Mic Mixer", 4436));
    EXPECT_TRUE(mEditor.HasHeardNothing());
}

TEST_F(ConfigManager, PathsCountFromBeforeTheLoginButOnlySoMany)
{
    cLayoutsPeer Greedy(Port());
    // A hundred paths use up what is remembered for a connection before its login, so the one that
    // Greedy asks for next is not kept.
    for (int i = 0; i < 100; ++i)
        Greedy.Ask(259, "id.." + Text(QByteArray::number(i)));
    for (cLayoutsPeer *Peer : {&Greedy, &mOther}) {
        Peer->Ask(259, "id.." + Text("mute/ip/5"));
        ASSERT_TRUE(Peer->LogIn());
    }
    cMixerConfiguration Paired(mUnit->GetAudioCore().GetMixerConfiguration());
    Paired.SetInputPairStereo(2, true);
    Configure(Paired);
    EXPECT_EQ(mOther.Next(), Word(258) + Text("mute/ip/5") + Resolved("Mixer", 28804));
    EXPECT_TRUE(Greedy.HasHeardNothing());
}

TEST_F(ConfigManager, AProgramThatStaysConnectedCanAlwaysMakeAnotherBackup)
{
    mEditor.Ask(259, "id.." + Text("mute/ip/5"));
    // Each round logs in under another sender handle on the same connection. The 150 logins must
    // neither reach a limit nor push out the path asked for under the first handle.
    for (int Backup = 0; Backup < 150; ++Backup) {
        ++mEditor.mSender;
        ASSERT_TRUE(mEditor.LogIn()) << Backup;
    }
    cMixerConfiguration Paired(mUnit->GetAudioCore().GetMixerConfiguration());
    Paired.SetInputPairStereo(2, true);
    Configure(Paired);
    EXPECT_EQ(mEditor.Next(), Word(258) + Text("mute/ip/5") + Resolved("Mixer", 28804));
}

/// Its unit calls others, on the port where other tests take connections.
class cTokenRequestsTest : cPortsLock, public ConfigManager { };

TEST_F(cTokenRequestsTest, AFloodIsRefusedAtOnce)
{
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    const QByteArray Request = Text("Foyer") + Text("127.0.0.9");
    // Linux keeps one entry per thread in this directory. QDir counts "." and ".." too, which
    // cancels out in the comparison.
    const auto Threads = [] { return QDir("/proc/self/task").count(); };
    const auto Before = Threads();
    for (int i = 0; i < 14; ++i)
        mEditor.Tell(264, Request);
    EXPECT_EQ(mEditor.Ask(264, Request), FAIL + Word(2) + Text("Foyer"));
    EXPECT_LE(Threads(), Before + 4);
}

TEST_F(ConfigManager, WhatAConnectionAskedForEndsWithIt)
{
    // PutConfig stores the file without an upload. Its size keeps the hundred downloads below from
    // being finished when the connection is cut.
    PutConfig(ConfigOfSize(20'000'000));
    mEditor.Ask(259, "id.." + Text("mute/ip/5"));
    mEditor.Tell(262);
    mEditor.Tell(267, QByteArray(1, 0));
    // Chunk 0 of an upload whose last part is 1, so the upload stays half done.
    EXPECT_EQ(mEditor.Ask(258, Word(0) + Word(1) + "<C>"), Word(261) + Word(0) + Word(1));
    const QByteArray Proofs = mEditor.ProofsForNewChallenge("Admin", "");
    for (int i = 0; i < 100; ++i)
        mEditor.Tell(257);
    mEditor.Next();
    mEditor.mSocket.abort();
    ASSERT_TRUE(HasConnections(1));
    EXPECT_FALSE(HasUploadFile());

    // It has the same connection id and the same handle.
    cLayoutsPeer Successor(Port());
    EXPECT_EQ(Successor.Ask(263, Proofs), FAIL);
    EXPECT_EQ(Successor.Ask(257), FAIL);
    ASSERT_TRUE(Successor.LogIn());
    ASSERT_TRUE(mOther.LogIn());
    // Status 0 shows that the half upload no longer blocks others. This upload and the pairing
    // would each send Successor a notice if it had inherited the subscriptions, and its download
    // would then not return HALL.
    EXPECT_EQ(mOther.Upload(HALL), 0);
    cMixerConfiguration Paired(mUnit->GetAudioCore().GetMixerConfiguration());
    Paired.SetInputPairStereo(2, true);
    Configure(Paired);
    EXPECT_EQ(Successor.Download(), HALL);
}

TEST_F(ConfigManager, AClientThatPausesInALargeDownloadHoldsUpNobodyAndGetsTheFileThatItAskedFor)
{
    const QByteArray Large = ConfigOfSize(12'000'000);
    PutConfig(Large);
    ASSERT_TRUE(mOther.LogIn());
    // With a small read buffer and its signals blocked the peer stops reading, so the data backs
    // up until the unit's connection 2 is congested.
    mOther.mSocket.setReadBufferSize(1000);
    mOther.mSocket.blockSignals(true);
    mOther.Tell(257);
    ASSERT_TRUE(DeliverUntil([] { return NetworkIsCongested(2); }));

    EXPECT_EQ(mEditor.Upload(HALL), 0);
    EXPECT_EQ(mEditor.Download(), HALL);

    mOther.mSocket.blockSignals(false);
    mOther.mSocket.setReadBufferSize(0);
    // The bytes have to add up to the large file although HALL has replaced it meanwhile. Each
    // envelope starts with 5 other bytes: the status and two words for part and last part.
    int Missing = Large.size();
    EXPECT_TRUE(DeliverUntil([&] {
        for (const std::vector<int> &Envelope : std::exchange(mOther.mMessages, {}))
            Missing -= int(Envelope.size()) - 5;
        return Missing == 0;
    }));
}

TEST_F(ConfigManager, AChunkOutOfOrderIsRefusedAndNotWritten)
{
    ExpectErrorTrace("Unexpected sequence number");
    ExpectErrorTrace("Received unexpected");
    ASSERT_TRUE(mOther.LogIn());
    // With no upload begun, this chunk gets no answer; the next message already acknowledges chunk
    // 0.
    mEditor.Tell(258, Word(1) + Word(2) + "early");
    EXPECT_EQ(mEditor.Ask(258, Word(0) + Word(2) + HALL.left(10)), Word(261) + Word(0) + Word(2));
    // Part 1 of 2 is due. 2 of 2 skips it, 3 of 2 lies past the end, and 1 of 1 changes the
    // announced last part. The refusals leave the upload open, so it can be completed below.
    for (const auto &[Part, Last] : {std::pair(2, 2), {3, 2}, {1, 1}})
        EXPECT_EQ(mEditor.Ask(258, Word(Part) + Word(Last) + "wrong"), UploadStatus(2));
    // Starting afresh is refused as well while an upload is under way, even to the peer that began
    // it.
    EXPECT_EQ(mEditor.Ask(258, Word(0) + Word(0)), UploadStatus(4));
    mOther.Tell(258, Word(1) + Word(2) + "foreign");
    EXPECT_EQ(mOther.Upload(HALL), 4);
    EXPECT_EQ(mOther.Download(), "");

    mEditor.Ask(258, Word(1) + Word(2) + HALL.mid(10, 10));
    mEditor.Ask(258, Word(2) + Word(2) + HALL.mid(20));
    EXPECT_EQ(mEditor.Next(true), UploadStatus(0));
    EXPECT_EQ(mOther.Download(), HALL);
}

TEST_F(ConfigManager, AnUploadThatFailsLeavesTheOldConfigurationAndBlocksNobody)
{
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    const auto OldOneStays = [this] { return !HasUploadFile() && mEditor.Download() == HALL; };

    mEditor.Ask(258, Word(0) + Word(1) + "<C>");
    // An upload may pause for 1499 ticks; the tick after that ends it with status 2.
    Tick(1499);
    EXPECT_TRUE(mEditor.HasHeardNothing());
    Tick();
    EXPECT_EQ(mEditor.Next(), UploadStatus(2));
    EXPECT_TRUE(OldOneStays());

    {
        ExpectErrorTrace("Failed to write to temp file");
        // The file is one byte larger than this disk takes.
        const cFullDisk FullDisk(40000);
        EXPECT_EQ(mEditor.Upload(ConfigOfSize(40001)), 1);
    }
    EXPECT_TRUE(OldOneStays());
    ExpectErrorTrace("Unable to move temp file");
    for (const auto Failure : {cFailingDisk::eFlush, cFailingDisk::eReplace}) {
        const cFailingDisk Disk(Failure);
        EXPECT_EQ(mEditor.Upload(ConfigOfSize(200)), 1);
        EXPECT_TRUE(OldOneStays());
    }

    ExpectErrorTrace("Uploaded file is no custom controller configuration");
    // No XML, XML with another root element, and a configuration without its last three
    // characters.
    for (const QByteArray &File : {QByteArray("a picture"), QByteArray("<html></html>"), HALL.chopped(3)}) {
        EXPECT_EQ(mEditor.Upload(File), 5);
        EXPECT_TRUE(OldOneStays());
    }
    EXPECT_EQ(mEditor.Upload(ConfigOfSize(200)), 0);
}

TEST_F(ConfigManager, RequestsOfTheWrongSizeAndStoredFilesThatAreNoConfigurationAreRefused)
{
    ExpectErrorTrace("Unexpected message size");
    EXPECT_EQ(mEditor.Ask(257, "x"), FAIL);
    // The first request ends within the count, the second announces more ids than follow, and the
    // third has an id too many after a count of 0.
    for (const char *Request : {"0100", "010002000100", "0100000001"})
        EXPECT_EQ(mEditor.Ask(256, QByteArray::fromHex(Request)), FAIL);
    // An empty path and surplus bytes after a path get no answer at all, not even a refusal.
    mEditor.Tell(259, "id.." + Text(""));
    mEditor.Tell(259, "id.." + Text("custmidi") + "x");
    EXPECT_TRUE(mEditor.HasHeardNothing());

    ExpectErrorTrace("Problem getting top level tag");
    ExpectErrorTrace("has no list of layouts");
    for (const char *File : {"a picture", "<C>\n</C>"}) {
        // Stored directly, since an upload would refuse such content.
        PutConfig(File);
        EXPECT_EQ(mEditor.Ask(256, DESKTOP), FAIL);
    }
}

TEST_F(ConfigManager, UsersAreListedOnlyWhenTheConfigurationAllowsIt)
{
    AddUser(3, "Al", "secret");
    AddUser(4, "Bob", "", false);
    UWORD Method = 0x1000;
    const auto Users = [&] {
        // Each call links a new method number, so element 0 is the list as sent on linking.
        Link({0x1000, ++Method, "Custom Controller User List Server", "Client", false, true});
        return mClient.Received(Method).at(0);
    };
    EXPECT_THAT(Users(), ElementsAre(0));
    ASSERT_EQ(mEditor.Upload(HALL), 0);
    // The number of users, then each name with its terminating zero and one more byte, which is 1
    // for Al, who has a password. Bob is not active and is left out.
    EXPECT_THAT(Users(), ElementsAre(2, 'A', 'd', 'm', 'i', 'n', 0, 0, 'A', 'l', 0, 1));
    ASSERT_EQ(mEditor.Upload(QByteArray(HALL).replace("true", "True")), 0);
    EXPECT_THAT(Users(), ElementsAre(0));
}

TEST_F(ConfigManager, ATokenWorksOnceAndOnlyFromItsAddress)
{
    const QByteArray Here = cNetworkConnection::Instance()->GetHostNameFromConnectionID(2).c_str();
    const QByteArray Mine(64, 'a'), Foreign(64, 'b');
    EXPECT_EQ(mEditor.Ask(265, Mine + Text(Here)), OK);
    EXPECT_EQ(mEditor.Ask(265, Foreign + Text("10.0.0.9")), OK);
    EXPECT_EQ(mOther.Ask(266, Foreign), FAIL);
    // A token cut short is refused without spending the whole one, which works right after it.
    EXPECT_EQ(mOther.Ask(266, Mine.left(63)), FAIL);
    EXPECT_EQ(mOther.Ask(266, Mine), OK);
    EXPECT_EQ(mOther.Download(256, DESKTOP), "");
    EXPECT_EQ(mOther.Ask(266, Mine), FAIL);
}

} // namespace
