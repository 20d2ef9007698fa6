/*
 * Runs a cScheduledEventManager on a scripted clock and checks which scenes and tracks it sends
 * out and what it tells its client. Tests store events as byte records with Send(), move the time
 * with PassTo() and read the messages that the recording objects have collected. Start() may be
 * called again within a test: it builds a new manager on reopened storage, so only what was stored
 * outlives it.
 */
#include "ScriptedClock.h"
#include "TimeZone.h"
#include "UnitTest.h"

#include "unit/services/ScheduledEventManager.h"
#include "zunet/objects/SystemBuilder.h"

using namespace testing;

namespace {

/// Days count from 1, a Monday.
QDateTime At(int Day, const char *Time)
{
    return {QDate(2024, 1, Day), QTime::fromString(Time)};
}

/// Recalls the scene on that day of the week, again and again.
std::vector<UBYTE> Recall(UBYTE Scene, int Day, UBYTE Hour, UBYTE Minute = 0, UBYTE Second = 0)
{
    // The record has 17 bytes: the scene at 5, a flag for each day from 7 (Monday) to 13 (Sunday),
    // then hour, minute and second. Recall(2, 1, 13) sets byte 7 and puts 13 into byte 14.
    std::vector<UBYTE> Event = {2, 1, 0, 1, 0, Scene, 0, 0, 0, 0, 0, 0, 0, 0, Hour, Minute, Second};
    Event[std::size_t(6 + Day)] = 1;
    return Event;
}

class cScheduledEventManagerTest : public cUnitTest {
protected:
    cScheduledEventManagerTest() { Start(); }

    void Start()
    {
        // The manager works on *mStorage, so the old one goes before the storage is reopened.
        mManager.reset();
        ReopenStorage();
        mManager = std::make_unique<cScheduledEventManager>(*mStorage, mClock);
        Link({0x1000, 0x1000, "Scheduled Events Manager", "Client"});
        Tick(5);
    }

    void Send(UWORD Method, const std::vector<UBYTE> &Data = {})
    {
        mClient.Send(*mManager, Method, std::span(Data));
        Deliver();
    }

    void PassTo(const QDateTime &Time)
    {
        mClock.Set(Time);
        Tick(50);
    }

    std::vector<int> Status()
    {
        Send(11);
        return mClient.Received(M_REPLY_OK).back();
    }

    cScriptedClock mClock{At(1, "12:00:00")};
    cRecordingObject mScenes{"Unit Scene Manager"};
    cRecordingObject mPlayback{"Playback Manager"};
    cRecordingObject mClient{"Client"};
    std::unique_ptr<cScheduledEventManager> mManager;
};

// Small steps of the clock recall all that they pass, in order of time. After a big jump only the
// latest event due that day is recalled, and not if it was also the last one recalled.
TEST_F(cScheduledEventManagerTest, EventsFireOnTheirDayAtTheirTime)
{
    // From 12:00 to 17:00 the clock passes 13:00 and 14:00, and only the event at 14:00 counts.
    // Back by a second and on again repeats nothing, back by an hour does. A jump from 07:00 to
    // 19:00 repeats 18:00 only if another scene was recalled in between.
    const struct {
        const char *mWhat;
        std::vector<std::vector<UBYTE>> mEvents;
        std::vector<QDateTime> mTimes;
        std::vector<int> mRecalled;
    } CASES[] = {
        {"not before", {Recall(1, 1, 18)}, {At(1, "17:59:59")}, {}},
        {"by time, once each",
         {Recall(1, 1, 18), Recall(2, 1, 13), Recall(3, 1, 11)},
         {At(1, "13:00:00"), At(1, "13:00:01"), At(1, "18:00:00")},
         {2, 1}},
        {"two in a second", {Recall(1, 1, 18), Recall(2, 1, 18)}, {At(1, "18:00:00"), At(1, "18:00:01")}, {1, 2}},
        {"a late look",
         {Recall(2, 1, 18, 0, 1), Recall(1, 1, 18), Recall(3, 1, 18, 0, 4)},
         {At(1, "17:59:59"), At(1, "18:00:03"), At(1, "18:00:04")},
         {1, 2, 3}},
        {"across midnight",
         {Recall(1, 2, 0), Recall(2, 1, 23, 59, 59)},
         {At(1, "23:59:59"), At(2, "00:00:00"), At(2, "00:00:01")},
         {2, 1}},
        {"a late look across midnight",
         {Recall(1, 2, 0), Recall(2, 1, 23, 59, 59)},
         {At(1, "23:59:58"), At(2, "00:00:01"), At(2, "00:00:02")},
         {2, 1}},
        {"asleep into the next day",
         {Recall(1, 1, 18), Recall(2, 2, 9)},
         {At(2, "08:00:00"), At(2, "09:00:00"), At(2, "19:00:00")},
         {2}},
        {"set forward over two", {Recall(1, 1, 14), Recall(2, 1, 13)}, {At(1, "17:00:00"), At(1, "17:00:01")}, {1}},
        {"set forward by a week", {Recall(1, 1, 18)}, {At(8, "19:00:00"), At(8, "19:00:01")}, {1}},
        {"set right by a second", {Recall(1, 1, 18)}, {At(1, "18:00:00"), At(1, "17:59:59"), At(1, "18:00:00")}, {1}},
        {"set back by an hour",
         {Recall(1, 1, 18)},
         {At(1, "18:00:00"), At(1, "17:00:00"), At(1, "17:59:59"), At(1, "18:00:00")},
         {1, 1}},
        {"set back by mistake and right again",
         {Recall(1, 1, 18), Recall(2, 1, 20)},
         {At(1, "18:00:00"), At(1, "19:00:00"), At(1, "07:00:00"), At(1, "19:00:00"), At(1, "20:00:00")},
         {1, 2}},
        {"set back and forward over more than before",
         {Recall(1, 1, 18), Recall(2, 1, 20)},
         {At(1, "18:00:00"), At(1, "17:00:00"), At(1, "21:00:00")},
         {1, 2}},
        {"another one came between",
         {Recall(1, 1, 18), Recall(2, 1, 8)},
         {At(1, "18:00:00"), At(1, "07:59:59"), At(1, "08:00:00"), At(1, "19:00:00")},
         {1, 2, 1}},
        {"set back to another day", {Recall(1, 2, 18)}, {At(2, "12:00:00"), At(1, "19:00:00")}, {}},
        {"no such time", {Recall(1, 1, 24), Recall(2, 1, 13)}, {At(1, "13:00:00"), At(1, "23:59:59")}, {2}},
    };
    for (auto Case : CASES) {
        mClock.Set(At(1, "12:00:00"));
        // Fills all three slots, so that nothing is left of the case before. The jump by a week
        // passes this filler on Sunday, too, but Monday's scene 1 is later and wins.
        Case.mEvents.resize(3, Recall(9, 7, 0));
        for (UWORD Index = 0; Index < 3; ++Index)
            Send(0x1000 + Index, Case.mEvents[Index]);
        mScenes.mMessages.clear();
        for (const QDateTime &Time : Case.mTimes)
            PassTo(Time);
        std::vector<int> Recalled;
        for (const auto &Scene : mScenes.Received(0x1000))
            Recalled.push_back(Scene[1]);
        EXPECT_EQ(Recalled, Case.mRecalled) << Case.mWhat;
    }
}

TEST_F(cScheduledEventManagerTest, SummerTimeNeitherLosesNorRepeatsAPreset)
{
    // UTC+1 in winter and UTC+2 in summer, changing on the last Sundays of March, at 02:00, and
    // October, at 03:00 local time.
    const cTimeZone Zone("CET-1CEST,M3.5.0,M10.5.0/3");
    // The steps are even in UTC while the local time jumps. The events are at 02:15, 02:45 and
    // 03:15 local time.
    const auto PassOn = [this](const char *Begin, int Minutes) {
        const QDateTime Start = QDateTime::fromString(Begin, Qt::ISODate);
        mClock.Set(Start);
        // Both are Sundays.
        for (UWORD Index = 0; Index < 3; ++Index)
            Send(0x1000 + Index, Recall(UBYTE(Index), 7, 2 + Index / 2, 15 + 30 * (Index % 2)));
        mScenes.mMessages.clear();
        std::vector<int> Recalled;
        for (int Minute = 1; Minute <= Minutes; ++Minute)
            PassTo(Start.addSecs(60 * Minute));
        for (const auto &Scene : mScenes.Received(0x1000))
            Recalled.push_back(Scene[1]);
        return Recalled;
    };
    // In March 02:15 and 02:45 are jumped over together, so only the later one, 1, is recalled. In
    // October both times come twice, but each event is recalled once.
    EXPECT_THAT(PassOn("2024-03-31T00:30:00Z", 60), ElementsAre(1, 2)) << "02:00 to 03:00 is left out";
    EXPECT_THAT(PassOn("2024-10-26T23:30:00Z", 180), ElementsAre(0, 1, 2)) << "02:00 to 03:00 comes twice";
}

TEST_F(cScheduledEventManagerTest, AnEditDoesNotFireAnEventAgain)
{
    Send(0x1000, Recall(1, 1, 18));
    PassTo(At(1, "18:00:00"));
    // The clock still stands at 18:00:00, the second of the event just recalled.
    Send(0x1001, Recall(2, 2, 18));
    PassTo(At(1, "18:00:01"));
    EXPECT_THAT(mScenes.Received(0x1000), SizeIs(1));
}

TEST_F(cScheduledEventManagerTest, ATrackForOnceSurvivesARestartAndThenTurnsInactive)
{
    Send(0x1000, {2, 1, 1, 2, 1, 4, 1, 1, 0, 0, 0, 0, 0, 0, 18, 0, 0});
    // From here on the event can only come from the storage.
    Start();
    PassTo(At(1, "18:00:00"));
    EXPECT_THAT(mPlayback.Received(0x1006), ElementsAre(ElementsAre(1, 1, 4)));
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(2, 0, 1, 2, 1, 4, 1, 1, 0, 0, 0, 0, 0, 0, 18, 0, 0)));
}

TEST_F(cScheduledEventManagerTest, AStatusIsTakenWholeOrNotAtAll)
{
    // Records of the first version have 16 bytes: the one before the days is missing, so the days
    // and the time lie one byte lower.
    std::vector<UBYTE> FirstVersion = {1};
    for (int Event = 0; Event < 50; ++Event)
        FirstVersion.insert(FirstVersion.end(), {1, 1, 0, 1, 0, 5, 1, 0, 0, 0, 0, 0, 0, 18, 0, 0});
    const std::vector<int> Empty = Status();
    EXPECT_THAT(Empty, SizeIs(851));

    std::vector<UBYTE> Damaged = FirstVersion;
    // Spoils the first byte of the second record; the good first record must not be taken either.
    Damaged[1 + 16] = 3;
    ExpectErrorTrace("Version Mismatch");
    ExpectErrorTrace("Scheduled Events Manager");
    Send(10, Damaged);
    EXPECT_EQ(Status(), Empty);

    Send(10, FirstVersion);
    // Brings nothing new, so the client hears of the event just once.
    Send(10, FirstVersion);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAreArray(Recall(5, 1, 18))));
}

} // namespace
