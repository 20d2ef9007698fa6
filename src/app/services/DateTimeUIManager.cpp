/*
 * Reads the unit's clock, sets it, and checks that the new time was taken. Every reading goes
 * through RequestTime, which counts it in mOpenRequests, and ends in TimeReceived. The first
 * answer is compared with this computer's clock; later ones settle a time that Set has left in
 * mTimeSet. Until that first answer, nothing can be set.
 */
#include "DateTimeUIManager.h"

#include "base/Trace.h"

using namespace nDateTime;

namespace {

constexpr int POLL_MILLISECONDS = 200;
/// A clock that has just been set is no further from that time, however slow the network.
constexpr int TAKEN_WITHIN_SECONDS = 30;

} // namespace

cDateTimeUIManager::cDateTimeUIManager(cPageContext &Context)
    : mMainView(Context.mMainView), mMirror("SM DateTime Manager", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    mMirror.OnAnswer(M_REPLY_OK, [this](const sDateTime &Time) { TimeReceived(Time); });
    mMirror.OnAnswer(M_REPLY_FAIL, [this] {
        // One refusal drops all open requests. Answers that still come are ignored, as
        // TimeReceived finds the count at 0.
        mOpenRequests = 0;
        mTimeSet.reset();
        mBusy.Set(false);
    });
    mPollTimer.setInterval(POLL_MILLISECONDS);
    connect(&mPollTimer, &QTimer::timeout, this, &cDateTimeUIManager::Poll);
    RequestTime();
    Context.mShown.dateTimeManager = this;
}

void cDateTimeUIManager::setLiveUpdatesActive(bool Active)
{
    if (Active == liveUpdatesActive())
        return;
    if (Active) {
        mPollTimer.start();
        // Asks at once instead of after the first interval.
        Poll();
    } else {
        mPollTimer.stop();
    }
    emit liveUpdatesActiveChanged();
}

void cDateTimeUIManager::setUnitDateTime(int Year, int Month, int Day, int Hour, int Minute, int Second)
{
    // A year that UWORD can't hold is refused here, as it would otherwise be sent as another year.
    if (Year == UWORD(Year) && QDate::isValid(Year, Month, Day) && QTime::isValid(Hour, Minute, Second))
        Set({{Year, Month, Day}, {Hour, Minute, Second}, Qt::UTC});
    else
        ERR_TRACE("Invalid date or time: %d-%d-%d %d:%d:%d", Year, Month, Day, Hour, Minute, Second);
}

// Counts from a time that is still being set, so quick presses add up: 10:00 and twice +1 give
// 12:00, though the unit has not answered yet.
void cDateTimeUIManager::adjustUnitTimeByHours(int Hours)
{
    // The clock is reckoned as if in UTC, where every day has all its hours.
    if (mTime.IsValid())
        Set(mTimeSet.value_or(mTime).In(Qt::UTC).addSecs(Hours * qint64(3600)));
}

void cDateTimeUIManager::SyncUnitToLocalTime()
{
    DIAGNOSTIC_TRACE("Synced Unit Time");
    Set(QDateTime::currentDateTime());
}

void cDateTimeUIManager::Set(const QDateTime &Time)
{
    if (!mHasAnswered)
        return;
    mTimeSet = sDateTime::Of(Time);
    mBusy.Set(true);
    mMirror.Request(M_STORE_DATE_TIME, *mTimeSet);
    // Read back after storing, for CheckTimeWasTaken.
    RequestTime();
}

void cDateTimeUIManager::RequestTime()
{
    ++mOpenRequests;
    mMirror.Request(M_GET_DATE_TIME);
}

// At most one poll is open, so a slow unit does not gather a queue of them.
void cDateTimeUIManager::Poll()
{
    if (mHasAnswered && mOpenRequests == 0)
        RequestTime();
}

void cDateTimeUIManager::TimeReceived(const sDateTime &Time)
{
    if (mOpenRequests == 0)
        return;
    --mOpenRequests;
    mTime = Time;
    emit timeChanged();
    // An answer to a poll sent before the new time still carries the old one. With that poll open,
    // Set raises the count to 2, and only the answer that brings it to 0 is checked.
    if (!std::exchange(mHasAnswered, true))
        CheckUnitTimeAutoSync();
    else if (mTimeSet && mOpenRequests == 0)
        CheckTimeWasTaken();
}

void cDateTimeUIManager::CheckUnitTimeAutoSync()
{
    const qint64 Difference = mTime.In(Qt::LocalTime).toSecsSinceEpoch() - QDateTime::currentSecsSinceEpoch();
    if (std::abs(Difference) <= AUTO_TIME_SYNC_MAX_DISCREPANCY_SECONDS)
        return;
    DIAGNOSTIC_TRACE("Unit time differs from local time by %lld seconds", std::abs(Difference));
    emit SyncNeeded();
}

void cDateTimeUIManager::CheckTimeWasTaken()
{
    // Both are read as UTC, so that a change to summer time can't add an hour. 30 seconds off
    // still passes, 31 does not.
    const bool Taken = std::abs(mTimeSet->In(Qt::UTC).secsTo(mTime.In(Qt::UTC))) <= TAKEN_WITHIN_SECONDS;
    mTimeSet.reset();
    mBusy.Set(false);
    if (!Taken)
        emit mMainView.ShowDialog(tr("A unit that runs on a computer goes by that computer's clock."), false,
                                  {tr("The unit has not taken the new time")});
}
