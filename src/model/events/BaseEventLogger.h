#pragma once

#include "TraceEvent.h"

#include "base/EventLogger.h"
#include "base/ThreadController.h"

#include <chrono>
#include <functional>
#include <mutex>
#include <vector>

/// Takes reports and requests from any thread and works on them on its own, one after another. Of a flood it
/// logs what it can, and how many events it left out.
class cBaseEventLogger : public cThreadWorker, public cEventLogger {
    Q_OBJECT

public:
    static constexpr int MAX_EVENTS = 1000;

    /// The logger of this program. Its files carry the number of the running instance.
    static cBaseEventLogger *CreateEventLogger();
    /// Null, with a notice on Qt's debug output, while there is no event logger.
    static cBaseEventLogger *BaseEventLoggerInstance();

    void EventLoggerReportEvent(const char *Text) override { AddEvent(Text, EventLogger::eEvent); }
    void EventLoggerReportNotification(const char *Text) override { AddEvent(Text, EventLogger::eNotification); }
    void EventLoggerReportErrorEvent(const char *Text) override { AddEvent(Text, EventLogger::eError); }
    void EventLoggerReportExplicitErrorEvent(const char *Text) override { AddEvent(Text, EventLogger::eExplicitError); }
    void EventLoggerReportHistory(const char *Text) override { AddEvent(Text, EventLogger::eHistory); }
    bool CheckIfErrorLogged() override { return mErrorLogged; }
    void PermanentlyRemoveAllLogs() override;
    void CopyEventLogs() override;
    void ArchiveEventLogs(const char *ArchivePath) override;
    /// SendPriorEventList answers, with the same address.
    void RequestPriorEventList(UWORD ConnectionId, UWORD DestinationHandle);

signals:
    void EventOccurred(const sTraceEvent &Event);
    void EventLogsCleared();
    void EventLogsCopied();
    void EventLogsArchived(bool Success);
    void SendPriorEventList(const QList<sTraceEvent> &Events, UWORD ConnectionId, UWORD DestinationHandle);

protected:
    virtual void InsertEventToList(const sTraceEvent &Event);
    virtual void PermanentlyRemoveAllLogsSlot() = 0;
    virtual void CopyEventLogsSlot() = 0;
    virtual void ArchiveEventLogsSlot(const QString &ArchivePath) = 0;

    void RunLater(std::function<void()> Request);

    /// The most recent events, oldest first.
    QList<sTraceEvent> mEvents;
    SLONG mNextSequenceNumber = 0;
    std::atomic<bool> mErrorLogged = false;

private:
    /// An event whose text is the next one of the texts, or a request.
    struct sJob {
        qint64 mTime;
        EventLogger::eEventLogLevel mLevel;
        std::function<void()> mRequest;
    };
    struct sJobs {
        std::vector<sJob> mJobs;
        std::string mTexts;
        int mDroppedEvents = 0;
    };

    void AddEvent(const char *Text, EventLogger::eEventLogLevel Level);
    /// For requests that those of their kind which wait already will fulfil.
    void RunLaterUnlessFlooded(std::atomic<int> &Waiting, void (cBaseEventLogger::*Request)());
    /// Under the mutex.
    void Queue(sJob Job);
    void RunJobs();
    void Log(qint64 Time, EventLogger::eEventLogLevel Level, const char *Text);

    std::atomic<int> mWaitingRemovals = 0;
    std::atomic<int> mWaitingCopies = 0;
    std::mutex mMutex;
    /// By the events so far.
    std::chrono::steady_clock::time_point mTimeUsed;
    sJobs mWaiting;
    /// Takes turns with the other: most of what a report costs would be new memory.
    sJobs mRunning;
};
