#include "BaseEventLogger.h"

#include <QFile>

#include <cstring>

using namespace EventLogger;

cBaseEventLogger *cBaseEventLogger::BaseEventLoggerInstance()
{
    return static_cast<cBaseEventLogger *>(cEventLogger::Instance());
}

void cBaseEventLogger::PermanentlyRemoveAllLogs()
{
    RunLater([this] { PermanentlyRemoveAllLogsSlot(); });
}

void cBaseEventLogger::CopyEventLogs()
{
    RunLater([this] { CopyEventLogsSlot(); });
}

void cBaseEventLogger::ArchiveEventLogs(const char *ArchivePath)
{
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
    std::lock_guard Lock(mMutex);
    mWaiting.mTexts.append(Text, std::strlen(Text) + 1);
    Queue({Time, Level, {}});
}

void cBaseEventLogger::RunLater(std::function<void()> Request)
{
    std::lock_guard Lock(mMutex);
    Queue({0, eHistory, std::move(Request)});
}

void cBaseEventLogger::Queue(sJob Job)
{
    mWaiting.mJobs.push_back(std::move(Job));
    if (mWaiting.mJobs.size() == 1)
        QMetaObject::invokeMethod(this, &cBaseEventLogger::RunJobs, Qt::QueuedConnection);
}

void cBaseEventLogger::RunJobs()
{
    {
        std::lock_guard Lock(mMutex);
        std::swap(mWaiting, mRunning);
    }
    const char *Text = mRunning.mTexts.data();
    for (const auto &[Time, Level, Request] : mRunning.mJobs) {
        if (Request) {
            Request();
            continue;
        }
        sTraceEvent Event;
        Event.mDateTime = QDateTime::fromMSecsSinceEpoch(Time);
        Event.mText = CutText(Text, sTraceEvent::MAX_TEXT_LENGTH);
        Event.mLevel = Level;
        Event.mSequenceNumber = mNextSequenceNumber++;
        InsertEventToList(Event);
        if (Level == eError || Level == eExplicitError)
            mErrorLogged = true;
        emit EventOccurred(Event);
        Text += std::strlen(Text) + 1;
    }
    mRunning.mJobs.clear();
    mRunning.mTexts.clear();
}

void cBaseEventLogger::InsertEventToList(const sTraceEvent &Event)
{
    if (mEvents.size() == MAX_EVENTS)
        mEvents.removeFirst();
    mEvents.append(Event);
}
