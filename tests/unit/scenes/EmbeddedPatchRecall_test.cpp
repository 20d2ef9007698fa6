/*
 * Tests how one scene makes others follow, on this unit or on others in the network. The first
 * fixture runs the recall object alone: requests go in through a recording scene manager, a unit
 * finder supplies names and addresses, and simulated units record what they are told. The second
 * fixture runs a whole unit, where a client hears which scenes are recalled. Time moves only by
 * ticks, 50 to a second, while a delay counts 256 to a second, so a delay of 256 has run out after
 * 51 ticks but not after 50. Log lines number presets from 1, so scene 12 appears as preset 13.
 */
#include "OtherUnits.h"
#include "UnitTest.h"
#include "VelBoxTest.h"

#include "model/scenes/EnginebaySceneHeaderGetter.h"
#include "model/scenes/SceneUploaderDownloader.h"
#include "unit/scenes/EmbeddedPatchRecall.h"
#include "zunet/transport/MultiUnitFinder.h"

using namespace testing;

namespace {

// The terminating zero is part of the span. The span points into Text, so one made from a
// temporary string has to be used up within the same expression.
std::span<const char> Terminated(const std::string &Text)
{
    return {Text.c_str(), Text.size() + 1};
}

class cEmbeddedPatchRecallTest : public cUnitTest {
protected:
    void Recall(const std::string &Target, UWORD Delay = 0, UWORD Scene = 12)
    {
        mScenes.Send(*mRecall, 14, UBYTE(1), Scene, Delay, Terminated(Target));
        Deliver();
    }

    // This only tells the finder that a name was seen at an address. Whether a unit can be reached
    // there is decided separately by mUnits, and several tests live on the difference.
    void Announce(const QString &Name, const char *Address)
    {
        mFinder.UnitSeen({QHostAddress(Address), Name, "Varrow Find", {}});
    }

    // The name given here is the one the unit itself answers with, which may differ from the name
    // announced for its address. The result is the id of the connection, as Told() reports it.
    UWORD AddNamed(const std::string &Name, const std::string &Address)
    {
        mUnits.mNames[Address] = Name;
        return mUnits.Add(Address, {"Box Identification", "Unit Scene Manager"});
    }

    // Five rounds of the finder's timer without an announcement are enough for a unit to count as
    // gone. One that should stay has to be announced again in between.
    void ForgetUnits()
    {
        for (int Second = 0; Second < 5; ++Second)
            mFinder.TimerFired();
    }

    /// The scenes that the other units have been told to recall, each behind its unit's connection.
    std::vector<std::pair<int, int>> Told() const
    {
        std::vector<std::pair<int, int>> Scenes;
        for (const cZuNetMessage &Message : mUnits.mMessages) {
            EXPECT_EQ(Message.mMethod, 0x1002);
            // The message starts with the scene as two bytes, followed by the four-byte number of
            // the recall.
            Scenes.emplace_back(Message.mConnectionId, Message.GetDataBufferUWORD(0));
        }
        return Scenes;
    }

    const std::string mUnitName = "Hall";
    cApplicationUnitFinder mFinder;
    cOtherUnits mUnits;
    // Plays this unit's own scene manager: it sends the requests and receives the recalls meant
    // for the local unit.
    cRecordingObject mScenes{"Unit Scene Manager"};
    // Optional, so that a test can destroy it and build it anew on the same storage, as a restart
    // would.
    std::optional<cEmbeddedPatchRecall> mRecall{std::in_place, *mStorage, mUnitName};
};

TEST_F(cEmbeddedPatchRecallTest, EachRecallWaitsForItsOwnDelay)
{
    Recall("Local Unit", 512);
    Recall("Local Unit", 256);
    Tick(50);
    EXPECT_THAT(mScenes.Received(0x1002), IsEmpty());
    Tick(50);
    // The request made second comes first, because its delay is shorter. The data is two steps of
    // scene and number: scene 12 with a fresh number, then the scene that caused it, here 0 with
    // number 0.
    EXPECT_THAT(mScenes.Received(0x1002), ElementsAre(ElementsAre(0, 12, _, _, _, _, 0, 0, 0, 0, 0, 0)));
    Tick();
    EXPECT_THAT(mScenes.Received(0x1002), SizeIs(2));
    Tick();
    // The worker goes away once nothing waits any more.
    EXPECT_EQ(mScenes.Find("Embedded Scene Recall Worker 01"), INVALID_HANDLE);
}

TEST_F(cEmbeddedPatchRecallTest, ThereIsAlwaysRoomWhileFewWait)
{
    constexpr int RECALLS = 150;
    for (int i = 0; i < RECALLS; ++i) {
        Recall("Local Unit", 256);
        // Half a second passes per request while each waits one second, so only about two wait at
        // a time although 150 are made. Places have to be given back as recalls finish.
        Tick(25);
    }
    Tick(50);
    EXPECT_THAT(mScenes.Received(0x1002), SizeIs(RECALLS));
}

TEST_F(cEmbeddedPatchRecallTest, UnitsAreToldByNameOrAddressInOrder)
{
    // The unit and the request spell the name in Latin-1, the announcement in Unicode. They have
    // to match all the same.
    const UWORD Cafe = AddNamed("Caf\xE9 M\xFCllergasse", "10.0.0.2");
    const UWORD Bar = mUnits.Add("10.0.0.3", {"Another object", "Unit Scene Manager"});
    Announce("Café Müllergasse", "10.0.0.2");
    // Its own old name.
    Announce("Café Müllergasse", "127.0.0.1");
    Recall("Caf\xE9 M\xFCllergasse");
    Recall("10.0.0.3", 0, 1);
    // Half a second of delay puts scene 3 behind scene 2, although it was requested earlier.
    Recall("10.0.0.3", 128, 3);
    Recall("10.0.0.3", 0, 2);
    // Itself, for which it has just recalled the scene.
    for (const char *Own : {"Hall", "127.0.0.1"})
        Recall(Own, 0, 0);
    Tick(50);
    EXPECT_THAT(Told(), UnorderedElementsAre(Pair(Cafe, 12), Pair(Bar, 1), Pair(Bar, 2), Pair(Bar, 3)));
    EXPECT_EQ(Told().back(), std::pair(int(Bar), 3));
    // A connection is given up again when its unit has been told.
    EXPECT_THAT(mUnits.mLeft, UnorderedElementsAre("10.0.0.2", "10.0.0.3"));
}

TEST_F(cEmbeddedPatchRecallTest, CopiesOfASceneTellAUnitTheSame)
{
    const std::vector<nEmbeddedRecall::sStep> Steps = {{5, 11}, {4, 10}};
    const auto Numbers = [&](std::initializer_list<const char *> Targets) {
        mUnits.mMessages.clear();
        // Stating the cause again starts the count of its recalls anew, so that both calls of this
        // lambda number from the same point.
        mScenes.Send(*mRecall, nEmbeddedRecall::M_CAUSE, std::span(Steps));
        for (const char *Target : Targets) {
            mUnits.Add(Target, {"Unit Scene Manager"});
            Recall(Target);
        }
        Tick(50);
        std::multiset<ULONG> Numbers;
        for (const cZuNetMessage &Message : mUnits.mMessages)
            Numbers.insert(Message.GetDataBufferULONG(2));
        return Numbers;
    };
    const auto First = Numbers({"10.0.0.2", "10.0.0.3"});
    // Two units get the same number for the same scene and cause. A unit reached by two copies of
    // a scene can thus tell that both mean one recall.
    EXPECT_EQ(First.count(*First.begin()), 2);
    const auto Twice = Numbers({"10.0.0.4", "10.0.0.4"});
    // The second request to the same unit gets a number of its own, otherwise the unit would take
    // it for a repetition and skip it.
    EXPECT_EQ(Twice.count(*First.begin()), 1) << "one that a scene holds twice is recalled twice";
    EXPECT_THAT(Twice, SizeIs(2));
}

TEST_F(cEmbeddedPatchRecallTest, AnOfflineUnitChangesNoOthers)
{
    // The old object has to go before the storage is reopened beneath it.
    mRecall.reset();
    ReopenStorage();
    mRecall.emplace(*mStorage, mUnitName, false);
    mUnits.Add("10.0.0.3", {"Unit Scene Manager"});
    Recall("10.0.0.3");
    Recall("Local Unit");
    Tick(50);
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_THAT(mScenes.Received(0x1002), SizeIs(1));
}

TEST_F(cEmbeddedPatchRecallTest, AUnitThatComesLateIsToldOnce)
{
    // Another one has just lost that name.
    AddNamed("Attic", "10.0.0.3");
    Announce("Foyer", "10.0.0.3");
    Recall("Foyer");
    Tick(200);
    ForgetUnits();
    // It announces itself before it can be reached, and is cut off before it has answered.
    Announce("Foyer", "10.0.0.2");
    Tick(100);
    UWORD Foyer = AddNamed("Foyer", "10.0.0.2");
    mUnits.mAnswering = false;
    Tick(100);
    // The connection is lost before the unit has confirmed its name. Nothing has been sent yet, so
    // trying again on a new connection cannot recall the scene twice.
    mUnits.Lose("10.0.0.2");
    mUnits.mAnswering = true;
    Foyer = AddNamed("Foyer", "10.0.0.2");
    Tick(1500);
    EXPECT_THAT(Told(), ElementsAre(Pair(Foyer, 12)));
}

TEST_F(cEmbeddedPatchRecallTest, ASpareIsToldWhenTheUnitThatItReplacesStaysAway)
{
    const UWORD Spare = AddNamed("Foyer", "10.0.0.3");
    for (const char *Address : {"10.0.0.2", "10.0.0.3", "10.0.0.2"})
        Announce("Foyer", Address);
    // After ten minutes without a sign of the first unit, the name belongs to the spare alone. A
    // few seconds would not do: the name would still count as ambiguous.
    for (int Second = 0; Second < 600; ++Second) {
        Announce("Foyer", "10.0.0.3");
        mFinder.TimerFired();
    }
    Recall("Foyer");
    Tick(50);
    EXPECT_THAT(Told(), ElementsAre(Pair(Spare, 12)));
}

TEST_F(cEmbeddedPatchRecallTest, OnceAUnitMayHaveTakenItNoOtherOfItsNameIsTold)
{
    AddNamed("Foyer", "10.0.0.2");
    Announce("Foyer", "10.0.0.2");
    Recall("Foyer", 256);
    // Within this half second the unit can still confirm its name. The recall itself goes out
    // after the full second, when receipts no longer come.
    Tick(25);
    mUnits.mAnswering = false;
    Tick(50);
    EXPECT_THAT(Told(), SizeIs(1));
    mUnits.Lose("10.0.0.2");
    ForgetUnits();
    mUnits.mAnswering = true;
    AddNamed("Foyer", "10.0.0.3");
    Announce("Foyer", "10.0.0.3");
    // The log says "may not have" where the message was sent without a receipt, and "did not"
    // where it is certain that nothing was recalled. A second Foyer must not be told in the
    // uncertain case, or both might recall the scene.
    ExpectErrorTrace("Preset 1 may not have recalled preset 13 on Foyer: it can't be reached");
    Tick(1600);
    EXPECT_THAT(Told(), SizeIs(1));
}

TEST_F(cEmbeddedPatchRecallTest, AfterAPowerCutTheLogTellsWhatWasUnderWay)
{
    mUnits.Add("10.0.0.3", {"Unit Scene Manager"});
    Recall("10.0.0.3", 0, 1);
    // No unit was added at this address, so the recall is still waiting when the power goes.
    Recall("10.0.0.2");
    // Itself: only one of them it has recalled already.
    Recall("Hall", 0, 0);
    Recall("Hall");
    Tick(50);
    const auto Restart = [this] {
        mRecall.reset();
        ReopenStorage();
        mRecall.emplace(*mStorage, mUnitName);
    };
    for (const char *Target : {"10.0.0.2", "Hall"})
        ExpectErrorTrace(std::string("Preset 1 may not have recalled preset 13 on ") + Target +
                         ": this unit was switched off meanwhile");
    Restart();
    // The first restart reports the two open recalls and the second adds nothing, so a report is
    // made once.
    Restart();
}

TEST_F(cEmbeddedPatchRecallTest, WithoutAReceiptNobodyKnows)
{
    mUnits.Add("10.0.0.3", {"Unit Scene Manager"});
    Recall("10.0.0.3", 256);
    Tick(25);
    mUnits.mAnswering = false;
    ExpectErrorTrace("Preset 1 may not have recalled preset 13 on 10.0.0.3: it does not answer");
    Tick(1600);
    // The message is not sent again while the receipt is missing, since the unit may have acted on
    // it.
    EXPECT_THAT(Told(), SizeIs(1));
}

// One target that can't be told, and the reason the log has to give for it. The name becomes part
// of the test's name.
struct sUndelivered {
    const char *mName;
    const char *mTarget;
    const char *mReason;
};

class cUndeliveredRecallTest : public cEmbeddedPatchRecallTest, public WithParamInterface<sUndelivered> { };

// The setup holds all the cases at once, and the parameter picks the target. Each one has to end
// within 1600 ticks, which is 32 seconds, with a single line and without a message to any unit.
TEST_P(cUndeliveredRecallTest, EndsInOneLineOfTheLog)
{
    Announce("Bar", "10.0.0.2");
    Announce("Zem-64", "10.0.0.3");
    Announce("Zem-64", "10.0.0.4");
    // Both are there, and then one is off.
    Announce("Zem-64", "10.0.0.3");
    for (int Second = 0; Second < 5; ++Second) {
        Announce("Zem-64", "10.0.0.4");
        Announce("Bar", "10.0.0.2");
        mFinder.TimerFired();
    }
    // These two are announced after the loop, because the timer rounds in it would have made the
    // finder drop them.
    Announce("Hall", "10.0.0.7");
    Announce("Gate", "10.0.0.6");
    mUnits.Add("10.0.0.4", {"Unit Scene Manager"});
    // It can be connected to but has no scene manager, which counts as unreachable.
    mUnits.Add("10.0.0.5", {"Another object"});
    AddNamed("Attic", "10.0.0.6");
    const std::string Line = std::string("Preset 1 did not recall preset 13 on ") + GetParam().mTarget + ": ";
    ExpectErrorTrace(Line + GetParam().mReason);
    Recall(GetParam().mTarget);
    for (int i = 0; i < 1600; ++i) {
        Tick();
        mUnits.EndLeftConnections();
    }
    EXPECT_THAT(Told(), IsEmpty());
    // 1600 ticks are 32 seconds. Ending the left connections after each tick makes a new attempt
    // necessary each time, so a faster retry would show here.
    EXPECT_LE(mUnits.mConnectionAttempts, 32) << "one in a second";
    EXPECT_EQ(mScenes.Find("Embedded Scene Recall Worker 01"), INVALID_HANDLE);
}

INSTANTIATE_TEST_SUITE_P(, cUndeliveredRecallTest,
                         Values(sUndelivered{"Unknown", "Cellar", "no unit of that name is on the network"},
                                sUndelivered{"Off", "Bar", "it can't be reached"},
                                sUndelivered{"RenamedOrAnotherAtItsAddress", "Gate",
                                             "a unit of another name answers at its IP address"},
                                sUndelivered{"Ambiguous", "Zem-64", "several units have had that name"},
                                sUndelivered{"ItsOwnNameToo", "Hall", "several units have had that name"},
                                sUndelivered{"NoUnit", "10.0.0.5", "it can't be reached"},
                                sUndelivered{"ItselfForAnotherScene", "127.0.0.1", "that is this unit"}),
                         [](const auto &Info) { return std::string(Info.param.mName); });

class cScenesOfAUnitTest : public cVelBoxTest {
protected:
    /// Stores the scene, so that another one follows from it after a delay.
    void StoreWithFollower(UWORD Scene, int Follower, UWORD Delay)
    {
        Send("Unit Scene Manager", 258, Scene);
        Send("Embedded Scene Recall", 256, UWORD(Follower), Delay, Terminated("Local Unit"));
        Send("Unit Scene Manager", 256, Scene, Terminated("Embedded Scene Recall"));
    }

    /// From scene 0 follows 7, from 1 follows 8. The client hears what follows.
    void StartWithTwoFollowers()
    {
        Start(nZemUnitType::ZEM_16_MOBBET);
        for (const UWORD Scene : {0, 1}) {
            Send("Unit Scene Manager", 258, UWORD(Scene + 7));
            StoreWithFollower(Scene, Scene + 7, 256);
        }
        // 0x1006 reports the scenes that follow from others, not those recalled by hand. Tests
        // that link 0x1005 instead hear both kinds.
        Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
        mClient.mMessages.clear();
    }
};

TEST_F(cScenesOfAUnitTest, ASceneRecallsTheOneThatWasAddedToItAsOftenAsItWasAdded)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(7));
    for (const UWORD Delay : {0, 128, 256})
        StoreWithFollower(0, 7, Delay);
    Link({0x1005, 0x1000, "Unit Scene Manager", "Client"});
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(5);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 0), ElementsAre(0, 7)));
    Tick(50);
    EXPECT_THAT(mClient.Received(0x1000),
                ElementsAre(ElementsAre(0, 0), ElementsAre(0, 7), ElementsAre(0, 7), ElementsAre(0, 7)));
}

TEST_F(cScenesOfAUnitTest, ASceneFollowsAgainByWayOfAnotherButNeverFromItself)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(7));
    // Scene, follower and delay. Scenes 7 and 8 follow at once, 8 again after 100, and each 8
    // brings a 7 150 later: the first at 150, the second at 100 + 150 = 250. The last two rows
    // would lead back to a scene already on the way there, so they never come.
    constexpr int FOLLOWERS[][3] = {{0, 7, 0}, {0, 8, 0}, {0, 8, 100}, {8, 7, 150}, {8, 8, 0}, {8, 0, 0}};
    for (const auto &[Scene, Follower, Delay] : FOLLOWERS)
        StoreWithFollower(UWORD(Scene), Follower, UWORD(Delay));
    cUnitSceneSafesOrRecallFilter Nothing;
    std::ranges::fill(Nothing.Entries(), false);
    // Scene 8 gets a filter with every entry off. What follows from it has to come nonetheless.
    Send("Unit Scene Manager", 272, UWORD(8), Nothing);
    Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(90);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 7), ElementsAre(0, 8), ElementsAre(0, 8),
                                                      ElementsAre(0, 7), ElementsAre(0, 7)));
}

TEST_F(cScenesOfAUnitTest, TheLogTellsThatASceneWhichShouldFollowIsEmpty)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    StoreWithFollower(0, 7, 0);
    ExpectErrorTrace("Preset 1 did not recall preset 8 on Local Unit: it is empty or damaged there");
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(50);
}

TEST_F(cScenesOfAUnitTest, UndoingARecallEndsOnlyWhatWouldFollowFromIt)
{
    StartWithTwoFollowers();
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Send("Unit Scene Manager", 0x1000, UWORD(1));
    Send("Unit Scene Manager", 273);
    Tick(55);
    // The undo takes back the recall of scene 1, so 8 never follows. Scene 0 was recalled before
    // that and keeps its 7.
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 7)));
}

TEST_F(cScenesOfAUnitTest, WhatFollowsFromASceneWaitsAnewWhenThatIsRecalledAgain)
{
    StartWithTwoFollowers();
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Send("Unit Scene Manager", 0x1000, UWORD(1));
    Tick(40);
    // This comes at 0.8 seconds, shortly before 7 is due, and starts its second anew. 55 ticks
    // after the first recall just 8 has arrived, and 55 ticks after this one 7 has, once and not
    // twice.
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(15);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 8)));
    Tick(40);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 8), ElementsAre(0, 7)));

    mClient.mMessages.clear();
    for (int Recall = 0; Recall < 2; ++Recall)
        Send("Unit Scene Manager", 0x1000, UWORD(0));
    // Undoing the second recall does not revive the wait that it had replaced.
    Send("Unit Scene Manager", 273);
    Tick(55);
    EXPECT_THAT(mClient.Received(0x1000), testing::IsEmpty()) << "undone";
}

TEST_F(cScenesOfAUnitTest, SoDoesWhatFollowsByWayOfAnother)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(7));
    StoreWithFollower(0, 8, 0);
    StoreWithFollower(8, 7, 256);
    Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
    for (int Recall = 0; Recall < 2; ++Recall) {
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        Tick(40);
    }
    // The first 8 would have brought 7 after 50 ticks. The second 8 came at tick 40 and moved that
    // to tick 90, so it is missing at 80 and there at 120.
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 8), ElementsAre(0, 8)));
    Tick(40);
    EXPECT_THAT(mClient.Received(0x1000), SizeIs(3));
}

TEST_F(cScenesOfAUnitTest, NothingFollowsInAUnitThatHasBeenRestored)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(7));
    StoreWithFollower(0, 7, 256);
    Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
    const UWORD Scenes = mClient.Find("Unit Scene Manager");
    cUnitScene Backup;
    ExpectErrorTrace("Preset 1 did not recall preset 8 on Local Unit: a backup was restored meanwhile");
    // The first round shows that 7 does follow without a restore. The second restores while 7 is
    // still waiting, which drops it with a log line.
    for (const bool IsRestored : {false, true}) {
        mClient.mMessages.clear();
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        if (IsRestored)
            cSceneUploaderDownloader(Backup).SendScene(LOCAL_CONNECTION, Scenes, 0xFFFE);
        Tick(55);
        EXPECT_THAT(mClient.Received(0x1000), testing::SizeIs(IsRestored ? 0 : 1));
    }
}

TEST_F(cScenesOfAUnitTest, RecallsThatLeadBackToTheirSceneEnd)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    for (const UWORD Scene : {0, 1})
        StoreWithFollower(Scene, 1 - Scene, 0);
    Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
    for (int Recall = 0; Recall < 2; ++Recall) {
        mClient.mMessages.clear();
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        Tick(50);
        // Scene 1 follows from 0, and the way back to 0 ends there. The second round shows that a
        // new recall by hand is not held up by the numbers of the first.
        EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 1)));
    }
    for (const UWORD Scene : {5, 6})
        Send("Unit Scene Manager", 258, Scene);
    const struct {
        const char *mName;
        /// Scene 5 comes first.
        std::vector<nEmbeddedRecall::sStep> mSteps;
        // The rows build on each other and fit one rule: a recall is refused when any step of its
        // list carries a number that this unit has already recalled. {5, 16} is new, for example,
        // but {5, 14} behind it was recalled one accepted row earlier.
        bool mIsRecalled;
    } ROWS[] = {{"first", {{5, 11}, {5, 10}}, true},
                {"its receipt is lost", {{5, 11}, {5, 10}}, false},
                {"a second time", {{5, 12}, {5, 10}}, true},
                {"a copy on another unit", {{5, 13}, {5, 11}, {5, 10}}, false},
                {"by way of another scene", {{5, 14}, {6, 15}, {5, 10}}, true},
                {"over other units", {{5, 16}, {6, 17}, {5, 14}, {6, 15}, {5, 10}}, false},
                {"somebody's next recall", {{5, 21}, {5, 20}}, true}};
    for (const bool IsRestarted : {false, true}) {
        if (IsRestarted) {
            Stop();
            Start(nZemUnitType::ZEM_16_MOBBET);
            Link({0x1006, 0x1000, "Unit Scene Manager", "Client"});
        }
        for (const auto &Row : ROWS) {
            mClient.mMessages.clear();
            Send("Unit Scene Manager", 0x1002, std::span(Row.mSteps));
            // After the restart even the rows accepted before are refused, so the recalled numbers
            // have to survive it.
            EXPECT_EQ(mClient.Received(0x1000).size(), Row.mIsRecalled && !IsRestarted) << Row.mName;
        }
    }
    // Older ones tell no more than the scene.
    for (int Recall = 0; Recall < 2; ++Recall)
        Send("Unit Scene Manager", 0x1002, UWORD(5));
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 5), ElementsAre(0, 5)));
}

TEST_F(cScenesOfAUnitTest, AGetterFetchesAllHeadersAndThenThoseThatChange)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(499));
    std::vector<UWORD> Arrived;
    const cEnginebaySceneHeaderGetter Getter("Getter", [&](UWORD Scene) { Arrived.push_back(Scene); },
                                             {.mRequestsAtOnce = 7});
    WaitForLinks();
    // Storing scene 499 makes 500 headers arrive, 0 to 499. Seven at once do not divide that
    // evenly (71 * 7 = 497), so the last three must not get lost.
    EXPECT_THAT(Arrived, SizeIs(500));
    EXPECT_EQ(Getter.GetSceneHeader(499)->mName, "Preset 500");
    EXPECT_EQ(Getter.GetSceneHeader(500), nullptr);

    Arrived.clear();
    Send("Unit Scene Manager", 268, UWORD(7), Terminated("Evening"));
    // A change brings just its own header, not the whole list again.
    EXPECT_THAT(Arrived, ElementsAre(7));
    EXPECT_EQ(Getter.GetSceneHeader(7)->mName, "Evening");
}

TEST_F(cScenesOfAUnitTest, AGetterGoesOnAfterARefusal)
{
    cRecordingObject Scenes("Unit Scene Manager");
    const cEnginebaySceneHeaderGetter Getter("Getter", [](UWORD) {}, {});
    Deliver();
    Scenes.Send(Getter, M_REPLY_FAIL);
    Deliver();
    // The refusal of scene 0 counts as an answer, so the getter asks for scene 1 instead of
    // stopping or asking again.
    EXPECT_THAT(Scenes.Received(260), ElementsAre(ElementsAre(0, 0), ElementsAre(0, 1)));
}

} // namespace
