/*
 * Checks how the unit's clock is compared with this computer's, set, and moved by hours. A
 * scripted clock is fitted before Start(); each manager is made afterwards and needs a Run() to
 * hear from the unit.
 */
#include "RunningUnitTest.h"
#include "ScriptedClock.h"
#include "TimeZone.h"

#include "app/services/DateTimeUIManager.h"

namespace {

class cDateTimeUIManagerTest : public cRunningUnitTest {
protected:
    cDateTimeUIManagerTest()
    {
        mHardware.mClock = mClock;
        QObject::connect(&mMainView, &cMainView::ShowDialog, [this] { ++mDialogs; });
    }

    // Half an hour before the new year, so that one hour more changes day, month and year at once.
    const std::shared_ptr<cScriptedClock> mClock =
        std::make_shared<cScriptedClock>(QDateTime({2023, 12, 31}, {23, 30}));
    int mDialogs = 0;
};

TEST_F(cDateTimeUIManagerTest, AClockThatIsMinutesOffAsksToBeSet)
{
    Start();
    // One minute off is tolerated, three minutes in either direction are not. The limit of 50
    // seconds below is under the smallest offset, so a clock that was not set fails in every case.
    for (const auto &[Seconds, Questions] : {std::pair(60, 0), {180, 1}, {-180, 1}}) {
        mClock->Set(QDateTime::currentDateTime().addSecs(Seconds));
        cDateTimeUIManager Manager(Context());
        int Asked = 0;
        QObject::connect(&Manager, &cDateTimeUIManager::SyncNeeded, [&] { ++Asked; });
        Run();
        Manager.SyncUnitToLocalTime();
        Run();
        EXPECT_EQ(Asked, Questions) << Seconds;
        EXPECT_LT(std::abs(mClock->Now().secsTo(QDateTime::currentDateTime())), 50);
    }
}

TEST_F(cDateTimeUIManagerTest, OnlyRealTimesAreSetAndHoursRollOver)
{
    Start();
    cDateTimeUIManager Manager(Context());
    Run();
    ExpectErrorTrace("Invalid date or time: 2024-2-31");
    // Refused before anything is sent, so the view does not become busy.
    Manager.setUnitDateTime(2024, 2, 31, 12, 0, 0);
    EXPECT_FALSE(mMainView.IsBusy());

    Manager.setLiveUpdatesActive(true);
    Manager.adjustUnitTimeByHours(1);
    EXPECT_TRUE(mMainView.IsBusy());
    Run();
    EXPECT_FALSE(mMainView.IsBusy());
    EXPECT_EQ(Manager.unitTimeString(), "Mon Jan 1 00:30:00 2024");

    // J100 leaves 29 February out of its count and so is 10 April in 2024 as well.
    Manager.setUnitDateTime(2024, 4, 10, 2, 30, 0);
    Run();
    // This computer's summer time leaves that hour out.
    const cTimeZone Zone("WIN0SUM,J100/2,J300/2");
    EXPECT_EQ(Manager.unitTimeString(), "Wed Apr 10 02:30:00 2024");
    EXPECT_EQ(mDialogs, 0);
}

TEST_F(cDateTimeUIManagerTest, AUnitThatKeepsItsTimeIsNotTakenForSet)
{
    // Takes the scripted clock out again, so the change of the hour can't take effect. The wait
    // has to end all the same, with one dialog.
    mHardware = {};
    Start();
    cDateTimeUIManager Manager(Context());
    Run();
    Manager.adjustUnitTimeByHours(-1);
    Run();
    EXPECT_FALSE(mMainView.IsBusy());
    EXPECT_EQ(mDialogs, 1);
}

} // namespace
