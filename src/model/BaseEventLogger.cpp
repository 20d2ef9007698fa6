/*
 * Keeps the latest events in a list that is changed and read only by calls queued to the logger's
 * own thread, so it needs no lock. The public methods can thus return before their work is done.
 */
#include "BaseEventLogger.h"

#include <QFile>

using namespace EventLogger;

namespace {

// Queued even when the caller is on the logger's thread. Calls from one thread run in their order.
template <class tFunction>
void RunLater(cBaseEventLogger *Logger, tFunction Function)
{
    QMetaObject::invokeMethod(Logger, std::move(Function), Qt::QueuedConnection);
}

} // namespace

cBaseEventLogger *cBaseEventLogger::BaseEventLoggerInstance()
{
    // The cast is unchecked: the instance must be a cBaseEventLogger. Null stays null.
    return static_cast<cBaseEventLogger *>(cEventLogger::Instance());
}

void cBaseEventLogger::PermanentlyRemoveAllLogs()
{
    RunLater(this, [this] { PermanentlyRemoveAllLogsSlot(); });
}

void cBaseEventLogger::CopyEventLogs()
{
    RunLater(this, [this] { CopyEventLogsSlot(); });
}

void cBaseEventLogger::ArchiveEventLogs(const char *ArchivePath)
{
    // The path is converted now, so the caller's buffer need not outlive this call.
    RunLater(this, [this, Path = QFile::decodeName(ArchivePath)] { ArchiveEventLogsSlot(Path); });
}

void cBaseEventLogger::RequestPriorEventList(UWORD ConnectionId, UWORD DestinationHandle)
{
    RunLater(this, [this, ConnectionId, DestinationHandle] {
        emit SendPriorEventList(mEvents, ConnectionId, DestinationHandle);
    });
}

void cBaseEventLogger::AddEvent(const char *Text, eEventLogLevel Level)
{
    sTraceEvent Event;
    // Local time needs the file with the time zone: that is for the logger's thread.
    Event.mDateTime = QDateTime::currentDateTimeUtc();
    Event.mText = CutText(Text, sTraceEvent::MAX_TEXT_LENGTH);
    Event.mLevel = Level;
    RunLater(this, [this, Event = std::move(Event)]() mutable { AddEventSlot(std::move(Event)); });
}

void cBaseEventLogger::AddEventSlot(sTraceEvent Event)
{
    Event.mDateTime = Event.mDateTime.toLocalTime();
    // Numbers follow the order of arrival here, so with several threads a later number may carry
    // an earlier time.
    Event.mSequenceNumber = mNextSequenceNumber++;
    InsertEventToList(Event);
    if (Event.mLevel == eError || Event.mLevel == eExplicitError)
        mErrorLogged = true;
    emit EventOccurred(Event);
}

void cBaseEventLogger::InsertEventToList(const sTraceEvent &Event)
{
    // A full list loses its oldest event first.
    if (mEvents.size() == MAX_EVENTS)
        mEvents.removeFirst();
    mEvents.append(Event);
}
