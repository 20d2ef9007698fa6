/*
 * Turns the messages of an event log server into Qt signals and sends requests the other way. Live
 * events that arrive before the list of earlier ones is complete are held back in mPendingEvents,
 * then passed through ProcessEvent, which uses the sequence number to drop what the list already
 * held. Archive parts and failures are queued to the object's own thread, where mDownload lives.
 * The links have to be set up first, as requests go only to linked objects.
 */
#include "EventLogClient.h"

#include "model/protocol/EventLog.h"
#include "zunet/objects/SystemBuilder.h"

namespace {

// Both ends use the same parameter; the first path is the sending side, so the order of the paths
// decides which way messages flow.
void Link(const std::string &Source, const std::string &Destination, UWORD Parameter, bool Sync)
{
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                          .mDestParam = Parameter,
                                          .mSourcePath = Source,
                                          .mDestinationPath = Destination,
                                          .mSync = Sync});
}

} // namespace

cEventLogClient::cEventLogClient(const std::string &Name) : cNetObject(Name, nEventLog::OBJECT.mParameters)
{
}

void cEventLogClient::LinkToServer(const std::string &ServerPath, bool WithEarlierRuns)
{
    mWithEarlierRuns = WithEarlierRuns;
    // The live events are linked ahead of the list: an event that falls in between then comes
    // twice rather than not at all, and the sequence number sorts out the double.
    Link(ServerPath, GetName(), M_EVENT_LOG_NEW_EVENT, false);
    Link(ServerPath, GetName(), M_EVENT_LOG_PRIOR_EVENTS, true);
    Link(ServerPath, GetName(), M_EVENT_LOG_CLEARED, false);
    Link(GetName(), ServerPath, M_EVENT_LOG_REMOVE_ALL, false);
    Link(GetName(), ServerPath, M_EVENT_LOG_ADD_SUPPRESSION_MARKER, false);
}

void cEventLogClient::AddSuppressionMarker()
{
    const cPollLock Lock;
    InformEverybody(M_EVENT_LOG_ADD_SUPPRESSION_MARKER);
}

void cEventLogClient::RemoveAllEvents()
{
    const cPollLock Lock;
    InformEverybody(M_EVENT_LOG_REMOVE_ALL);
}

void cEventLogClient::LinkHistoric(const std::string &ServerPath)
{
    Link(ServerPath, GetName(), M_EVENT_LOG_HISTORIC_EVENTS, true);
    Link(GetName(), ServerPath, M_EVENT_LOG_HISTORIC_EVENTS, false);
}

void cEventLogClient::LinkCopyControls(const std::string &ServerPath)
{
    Link(ServerPath, GetName(), M_EVENT_LOG_COPIED, false);
    Link(GetName(), ServerPath, M_EVENT_LOG_COPY, false);
    Link(GetName(), ServerPath, M_EVENT_LOG_SEND_ARCHIVE, false);
}

void cEventLogClient::SafeCopyEvents()
{
    const cPollLock Lock;
    InformEverybody(M_EVENT_LOG_COPY);
}

bool cEventLogClient::GetEventLogs(const QString &DownloadPath)
{
    const cPollLock Lock;
    // Without a link nobody would answer, and the download would stay pending and block later
    // ones.
    if (mDownload || GetNumberOfInformListItems(M_EVENT_LOG_SEND_ARCHIVE) == 0)
        return false;
    mDownload.emplace(DownloadPath);
    InformEverybody(M_EVENT_LOG_SEND_ARCHIVE);
    return true;
}

void cEventLogClient::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_EVENT_LOG_NEW_EVENT: {
        sTraceEvent Event;
        Event.UnpackZuNetMessage(Message, 0);
        if (mPriorEventsComplete)
            ProcessEvent(Event);
        else if (!Event.mText.empty())
            mPendingEvents.append(Event);
        break;
    }
    case M_EVENT_LOG_PRIOR_EVENTS:
        // Once the list is complete, further lists are ignored; their events have been emitted
        // already.
        if (!mPriorEventsComplete)
            ProcessPriorEvents(Message);
        break;
    case M_EVENT_LOG_HISTORIC_EVENTS:
        break;
    case M_EVENT_LOG_CLEARED:
        // A cleared log numbers its events from the start again, so with the old mark ProcessEvent
        // would take the new ones for old and drop them.
        mLastSequenceNumber = BEFORE_THE_FIRST;
        emit EventLogsCleared();
        break;
    case M_EVENT_LOG_COPIED:
        emit EventLogsCopied();
        break;
    case M_EVENT_LOG_ARCHIVE_PART:
        QMetaObject::invokeMethod(
            this, [this, Message] { EventLogPartReceived(Message); }, Qt::QueuedConnection);
        break;
    case M_EVENT_LOG_ARCHIVE_FAILED:
        FailDownloadLater();
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cEventLogClient::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    // The base class drops the links of the ended connection. Only a lower count afterwards means
    // that a log which could be sending the archive is gone; other connections leave the download
    // alone.
    const UWORD Logs = GetNumberOfInformListItems(M_EVENT_LOG_SEND_ARCHIVE);
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    if (GetNumberOfInformListItems(M_EVENT_LOG_SEND_ARCHIVE) < Logs)
        FailDownloadLater();
}

void cEventLogClient::ProcessEvent(const sTraceEvent &Event)
{
    // If the last number is 7, another 7 is dropped and 8 goes through. The start value of -1 lets
    // 0 pass.
    if (Event.mSequenceNumber <= mLastSequenceNumber || Event.mText.empty())
        return;
    mLastSequenceNumber = Event.mSequenceNumber;
    emit EventOccurred(Event);
}

void cEventLogClient::ProcessPriorEvents(const cZuNetMessage &Message)
{
    cFieldReader Fields(Message.mData.get(), Message.mLength);
    bool Complete = false;
    UWORD Count = 0;
    Fields.Field(Complete, Count);
    if (!Fields.Complete()) {
        ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", GetName(), Message.mMethod, Message.mLength);
        return;
    }
    QList<sTraceEvent> Events;
    // Ends at the stated count or at the end of the data, whichever comes first. Offset has
    // already moved on when an event is skipped.
    for (UWORD Offset = UWORD(Fields.Offset()); Count > 0 && Offset < Message.mLength; --Count) {
        sTraceEvent Event;
        Offset = Event.UnpackZuNetMessage(Message, Offset);
        if (Event.mText.empty() || (Event.mSequenceNumber < 0 && !mWithEarlierRuns))
            continue;
        // Events of earlier runs are negative and leave the mark at -1: after -2, -1, 0 and 1 it
        // stands at 1.
        mLastSequenceNumber = std::max(mLastSequenceNumber, Event.mSequenceNumber);
        Events.append(Event);
    }
    mPriorEventsComplete = Complete;
    emit PriorEventsOccurred(Events, Complete);
    if (Complete) {
        // Comes after the signal for the list, so that receivers see the events in order. If the
        // list ended with 5 and 5 and 6 were held back, only 6 is emitted.
        for (const sTraceEvent &Event : std::exchange(mPendingEvents, {}))
            ProcessEvent(Event);
    }
}

void cEventLogClient::EventLogPartReceived(const cZuNetMessage &Message)
{
    if (!mDownload) {
        ERR_TRACE("Received unexpected event log data");
        return;
    }
    ULONG Remaining = 0;
    if (!Message.GetValues(Remaining)) {
        EndDownload(false);
        return;
    }

    auto &[File, Failed] = *mDownload;
    if (!Failed && !File.isOpen() && !File.Create()) {
        ERR_TRACE("Unable to open event log temp file");
        Failed = true;
    }
    const qint64 Length = Message.mLength - qint64(sizeof Remaining);
    if (!Failed &&
        File.write(reinterpret_cast<const char *>(Message.mData.get()) + sizeof Remaining, Length) != Length) {
        ERR_TRACE("Unable to write event log temp file");
        // The download stays in place after a failure, so that it swallows the parts still under
        // way; EndDownload follows with the last one.
        Failed = true;
    }
    if (Remaining == 0)
        EndDownload(!Failed && File.Replace());
}

void cEventLogClient::EndDownload(bool Success)
{
    // Several failures may be queued for one download; those that find it ended give no second
    // signal.
    if (!mDownload)
        return;
    mDownload.reset();
    emit EventLogsReceived(Success);
}

void cEventLogClient::FailDownloadLater()
{
    // Queued behind the parts that came earlier, so these are handled first.
    QMetaObject::invokeMethod(
        this, [this] { EndDownload(false); }, Qt::QueuedConnection);
}
