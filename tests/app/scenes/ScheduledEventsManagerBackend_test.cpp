/*
 * Tests the schedule of a running unit whose clock and audio player are scripted, so that events
 * happen when a test moves the clock. Update writes one row through the backend, Row puts what it
 * shows into a single text, and Reconnect replaces the backend, so what is shown afterwards must
 * come from the unit. The tests cover what a row says, when it fires, and what happens when it
 * changes while being edited.
 */
#include "RunningUnitTest.h"
#include "ScriptedClock.h"
#include "ScriptedPlayer.h"

#include "app/scenes/ScheduledEventsManagerBackend.h"
#include "unit/board/DiskUtilities.h"

using namespace testing;

namespace {

class cScheduledEventsManagerBackendTest : public cRunningUnitTest {
protected:
    // Clock, player and folder are in place before Start, so the unit runs with them from the
    // beginning. The backend comes last, as it needs a unit to talk to.
    cScheduledEventsManagerBackendTest()
    {
        mHardware.mClock = mClock;
        mHardware.mAudioPlayer = mPlayer;
        cFileLocations::SetRoot(mFolder.path());
        cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
        // Gives track 4 the name "Gong". Track 5 has no file and is therefore shown as deleted.
        ReplaceFile(cFileLocations::AudioFileDirectory() + "/00004 - Gong", "x");
        Start();
        Reconnect();
    }

    void Reconnect()
    {
        // The former backend is destroyed first, so nothing it remembered can reach the new one.
        mSchedule.emplace(Context());
        Run();
    }

    cScheduledEventBackend &Event() { return *mSchedule->events()->itemAt(49); }
    std::string Row()
    {
        const cScheduledEventBackend &Row = Event();
        return QStringList{Row.isActiveString(), Row.eventDescription(), Row.timeString(), Row.daysString()}
            .join('|')
            .toStdString();
    }

    /// At 18:00:05; the days are bits from Monday.
    void Update(bool Once, int Days, int Scene, int Track, bool EmailLogs = false)
    {
        // Each bit becomes one flag: 31 is 1+2+4+8+16, Monday to Friday, 64 is Sunday and 127 the
        // whole week.
        mSchedule->updateEvent(49, true, Once, Days & 1, Days & 2, Days & 4, Days & 8, Days & 16, Days & 32, Days & 64,
                               Scene, Track, 1, EmailLogs, 18, 0, 5);
        Run();
        Run();
    }

    /// A Monday.
    const std::shared_ptr<cScriptedClock> mClock = std::make_shared<cScriptedClock>(QDateTime({2024, 1, 1}, {18, 0}));
    const std::shared_ptr<cScriptedPlayer> mPlayer = std::make_shared<cScriptedPlayer>();
    std::optional<cScheduledEventsManagerBackend> mSchedule;
};

TEST_F(cScheduledEventsManagerBackendTest, TheUnitKeepsWhatARowSays)
{
    // Where a preset and a track are both given, the preset is shown. Preset 1 was not stored and
    // track 5 has no file, so both rows lack their target; a row without any target does not count
    // as lacking one.
    const struct {
        bool mOnce;
        int mDays, mScene, mTrack;
        bool mEmailLogs;
        const char *mRow;
        bool mLacksTarget = false;
    } CASES[] = {
        {false, 31, 0, 4, true, "Repeat|Preset 1| 18:00:05|MoTuWeThFr----", true},
        {true, 127, -1, 4, true, "Once|Track 4 (Gong)| 18:00:05|Every day"},
        {true, 64, -1, 5, false, "Once|Track 5 (<Track deleted>)| 18:00:05|------------Su", true},
        {false, 0, -1, -1, true, "Repeat|Email Logs| 18:00:05|No days"},
        {false, 0, -1, -1, false, "Repeat|| 18:00:05|No days"},
    };
    EXPECT_EQ(Row(), "Inactive|| 00:00:00|No days");
    for (const auto &Case : CASES) {
        Update(Case.mOnce, Case.mDays, Case.mScene, Case.mTrack, Case.mEmailLogs);
        EXPECT_EQ(Row(), Case.mRow);
        Reconnect();
        EXPECT_EQ(Row(), Case.mRow) << "from the unit";
        EXPECT_EQ(Event().lacksTarget(), Case.mLacksTarget) << Case.mRow;
    }
}

TEST_F(cScheduledEventsManagerBackendTest, ATrackForOncePlaysAndTurnsInactive)
{
    Update(true, 1, -1, 4);
    // Moves the clock from 18:00:00 to 18:00:05 on the Monday, the very second of the event.
    // Afterwards the row is inactive but keeps its track, time and day.
    mClock->Set(mClock->Now().addSecs(5));
    Run(30);
    EXPECT_THAT(mPlayer->mPlayed, ElementsAre("00004 - Gong"));
    EXPECT_EQ(Row(), "Inactive|Track 4 (Gong)| 18:00:05|Mo------------");
}

TEST_F(cScheduledEventsManagerBackendTest, AnEventThatHappensWhileItIsEditedIsArmedAgainOnlyWhenItIsMoved)
{
    // The first case adds Tuesday but keeps Monday at 18:00:05, which has just happened, so it
    // stays inactive. The second moves it to 18:15:05 and the third from Monday to Tuesday, and
    // both are armed again.
    const struct {
        bool mMonday, mTuesday;
        int mMinute;
        const char *mRow;
    } CASES[] = {{true, true, 0, "Inactive|Track 4 (Gong)| 18:00:05|MoTu----------"},
                 {true, false, 15, "Once|Track 4 (Gong)| 18:15:05|Mo------------"},
                 {false, true, 0, "Once|Track 4 (Gong)| 18:00:05|--Tu----------"}};
    const QDateTime Begin = mClock->Now();
    for (const auto &[Monday, Tuesday, Minute, Expected] : CASES) {
        // Back to 17:00, so that the event lies ahead again in each round.
        mClock->Set(Begin.addSecs(-3600));
        Run(30);
        Update(true, 1, -1, 4);
        // What the editor saw when it was opened, with the event still active. It is handed over
        // with the edit, after the event has happened, to tell the user's changes from the unit's.
        const QVariant Seen = Event().present();
        mClock->Set(Begin.addSecs(5));
        Run(30);
        EXPECT_FALSE(Event().isActive());
        mSchedule->updateEvent(49, true, true, Monday, Tuesday, false, false, false, false, false, -1, 4, 1, false, 18,
                               Minute, 5, Seen);
        Run();
        Run();
        EXPECT_EQ(Row(), Expected);
    }
}

TEST_F(cScheduledEventsManagerBackendTest, AnEventIsMovedWithoutWaitingForTheUnit)
{
    Update(false, 1, -1, 4);
    mSchedule->updateEvent(49, true, false, true, false, false, false, false, false, false, -1, 4, 1, false, 18, 2, 5,
                           Event().present());
    // Read before Run, so the row must show the new time without an answer. Reconnect then proves
    // that the unit has it too.
    EXPECT_EQ(Row(), "Repeat|Track 4 (Gong)| 18:02:05|Mo------------");
    Run();
    Reconnect();
    EXPECT_EQ(Row(), "Repeat|Track 4 (Gong)| 18:02:05|Mo------------") << "from the unit";
}

TEST_F(cScheduledEventsManagerBackendTest, ARowThatSomebodyElseHasFilledIsLeftToHim)
{
    cUnitMirror Other("Other", Context().Path(nSchedule::OBJECT.mName), nSchedule::OBJECT.mParameters);
    Other.LinkToUnit(nSchedule::EVENT[49]);
    Run();
    mConnectedUnit.mIsSilent = true;
    Other.Send(nSchedule::EVENT[49], cScheduledEvent{.mActive = true, .mType = cScheduledEvent::eEmailLogs});
    // The news waits for the event loop.
    Tick(2);
    // Made with the empty row in mind, while the other one's event is already there. That event
    // must stay whole: neither Preset 1 nor 18:00:05 may appear in it.
    Update(false, 31, 0, -1);
    EXPECT_EQ(Row(), "Repeat|Email Logs| 00:00:00|No days");
}

} // namespace
