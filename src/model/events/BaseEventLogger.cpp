/*
 * Queues events and requests from any thread and works them off in order on the logger's own.
 * Callers add jobs to mWaiting under the mutex; RunJobs swaps that batch with mRunning and handles
 * it unlocked. Each event is then numbered, put in the list of recent ones and signalled. Too many
 * events are counted instead of queued, and the count is logged after a batch.
 */
#include "BaseEventLogger.h"

#include "base/FormatText.h"

#include <QFile>

#include <cstring>

using namespace EventLogger;
using namespace std::chrono_literals;

namespace {

/// More than all log files hold together.
constexpr std::size_t MOST_WAITING_JOBS = 10000;
/// A flood may begin with twice as many. When it goes on, more than that would keep programs that follow the log from
/// everything else.
constexpr auto TIME_OF_AN_EVENT = 10ms;
// This comes to 200 seconds.
constexpr auto MOST_TIME_AHEAD = 2 * MOST_WAITING_JOBS * TIME_OF_AN_EVENT;
/// The most requests of one kind that wait.
constexpr int MOST_WAITING_REQUESTS = 20;

} // namespace

cBaseEventLogger *cBaseEventLogger::BaseEventLoggerInstance()
{
    return static_cast<cBaseEventLogger *>(cEventLogger::Instance());
}

void cBaseEventLogger::PermanentlyRemoveAllLogs()
{
    RunLaterUnlessFlooded(mWaitingRemovals, &cBaseEventLogger::PermanentlyRemoveAllLogsSlot);
}

void cBaseEventLogger::CopyEventLogs()
{
    RunLaterUnlessFlooded(mWaitingCopies, &cBaseEventLogger::CopyEventLogsSlot);
}

void cBaseEventLogger::ArchiveEventLogs(const char *ArchivePath)
{
    // The path is decoded into a copy now, since the caller's text may be gone when the job runs.
    RunLater([this, Path = QFile::decodeName(ArchivePath)] { ArchiveEventLogsSlot(Path); });
}

void cBaseEventLogger::RequestPriorEventList(UWORD ConnectionId, UWORD DestinationHandle)
{
    RunLater(
        [this, ConnectionId, DestinationHandle] { emit SendPriorEventList(mEvents, ConnectionId, DestinationHandle); });
}

void cBaseEventLogger::AddEvent(const char *Text, eEventLogLevel Level)
{
    // Everything else can wait for the logger's thread. Even local time would need a file, that of the time zone.
    const qint64 Time = QDateTime::currentMSecsSinceEpoch();
    const auto Now = std::chrono::steady_clock::now();
    std::lock_guard Lock(mMutex);
    if (mWaiting.mJobs.size() >= MOST_WAITING_JOBS || mTimeUsed > Now + MOST_TIME_AHEAD) {
        ++mWaiting.mDroppedEvents;
        return;
    }
    // Each event uses up 10 ms, and idle time is not saved beyond the allowance. A burst can thus
    // run about 20000 events ahead, after which 100 a second get through.
    mTimeUsed = std::max(mTimeUsed, Now) + TIME_OF_AN_EVENT;
    mWaiting.mTexts.append(Text, std::strlen(Text) + 1);
    Queue({Time, Level, {}});
}

void cBaseEventLogger::RunLater(std::function<void()> Request)
{
    std::lock_guard Lock(mMutex);
    Queue({0, eHistory, std::move(Request)});
}

void cBaseEventLogger::RunLaterUnlessFlooded(std::atomic<int> &Waiting, void (cBaseEventLogger::*Request)())
{
    if (Waiting >= MOST_WAITING_REQUESTS)
        return;
    ++Waiting;
    RunLater([this, &Waiting, Request] {
        // Counted down before the request runs, so that a call made meanwhile can queue another.
        --Waiting;
        (this->*Request)();
    });
}

void cBaseEventLogger::Queue(sJob Job)
{
    mWaiting.mJobs.push_back(std::move(Job));
    // One call handles the whole batch, so the first job alone posts it. It has to be queued: run
    // directly, RunJobs would lock the mutex already held here.
    if (mWaiting.mJobs.size() == 1)
        QMetaObject::invokeMethod(this, &cBaseEventLogger::RunJobs, Qt::QueuedConnection);
}

void cBaseEventLogger::RunJobs()
{
    {
        std::lock_guard Lock(mMutex);
        // Events reported by a running request land in the other batch, not in the vector being
        // walked.
        std::swap(mWaiting, mRunning);
    }
    const char *Text = mRunning.mTexts.data();
    for (const auto &[Time, Level, Request] : mRunning.mJobs) {
        if (Request) {
            Request();
            continue;
        }
        Log(Time, Level, Text);
        // Requests have no text, so the pointer moves on for events alone.
        Text += std::strlen(Text) + 1;
    }
    if (const int Dropped = std::exchange(mRunning.mDroppedEvents, 0))
        Log(QDateTime::currentMSecsSinceEpoch(), eError, FormatText("Too many events, %d not logged", Dropped).c_str());
    // Clearing readies this batch for the next swap; Queue relies on finding it empty.
    mRunning.mJobs.clear();
    mRunning.mTexts.clear();
}

void cBaseEventLogger::Log(qint64 Time, eEventLogLevel Level, const char *Text)
{
    sTraceEvent Event;
    Event.mDateTime = QDateTime::fromMSecsSinceEpoch(Time);
    Event.mText = CutText(Text, sTraceEvent::MAX_TEXT_LENGTH);
    Event.mLevel = Level;
    Event.mSequenceNumber = mNextSequenceNumber++;
    // Stored before the signal, so receivers find the event in the list.
    InsertEventToList(Event);
    if (Level == eError || Level == eExplicitError)
        mErrorLogged = true;
    emit EventOccurred(Event);
}

void cBaseEventLogger::InsertEventToList(const sTraceEvent &Event)
{
    if (mEvents.size() == MAX_EVENTS)
        mEvents.removeFirst();
    mEvents.append(Event);
}
