/*
 * Connects the event logger of this process with subscribers and requesters elsewhere. Signals of
 * the logger are queued to the server's thread, packed into messages and put into mQueue under
 * mMutex; ActionTick takes them out and sends them. Requests arrive in EntrypointMessage or
 * UpdateNewObject and are handed to the logger, while the requester is remembered until the answer
 * comes back. When a connection ends, its requests and its queued messages are forgotten, so a
 * late answer finds no one to go to.
 */
#include "EventLogServer.h"

#include "BaseEventLogger.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "model/protocol/EventLog.h"
#include "zunet/objects/SystemBuilder.h"

#include <QFile>

namespace {

// Whole length of a list message, with the flag and the count in front of the events.
constexpr int MAX_EVENTS_LENGTH = 39999;
// Only the bytes of the archive; PackArchive adds the remaining count in front of them.
constexpr int MAX_ARCHIVE_PART = 39996;
/// The most requests of one connection that wait: each is answered with the whole list.
constexpr int MOST_WAITING_REQUESTS = 4;

// Length is narrowed to UWORD, which is why lists and archives are cut into parts.
cZuNetMessage MakeMessage(UWORD Method, int Length = 0)
{
    cZuNetMessage Message{UWORD(Length)};
    Message.mMethod = Method;
    return Message;
}

// Each round first measures how many events fit, because the message is created with its exact
// length, and then packs just those. The flag is set in the part that reaches the end of the list;
// the client takes it as the sign that the list is complete.
std::vector<cZuNetMessage> PackPriorEvents(const QList<sTraceEvent> &Events)
{
    std::vector<cZuNetMessage> Parts;
    for (auto First = Events.begin(); First != Events.end();) {
        UBYTE IsLast;
        UWORD Count = 0;
        int Length = sizeof IsLast + sizeof Count;
        auto End = First;
        for (; End != Events.end() && Length + End->PackZuNetMessageLength() <= MAX_EVENTS_LENGTH; ++End, ++Count)
            Length += End->PackZuNetMessageLength();
        IsLast = End == Events.end();

        cZuNetMessage &Part = Parts.emplace_back(MakeMessage(M_EVENT_LOG_PRIOR_EVENTS, Length));
        Part.SetDataBufferUBYTE(IsLast, 0);
        Part.SetDataBufferUWORD(Count, sizeof IsLast);
        UWORD Offset = sizeof IsLast + sizeof Count;
        for (; First != End; ++First)
            Offset = First->PackZuNetMessage(Part, Offset);
    }
    return Parts;
}

// Each part starts with the number of bytes that follow in later parts, so zero marks the last. An
// archive of 100000 bytes gives parts of 39996, 39996 and 20008 bytes, with 60004, 20008 and 0
// remaining.
std::vector<cZuNetMessage> PackArchive(const QByteArray &Archive)
{
    std::vector<cZuNetMessage> Parts;
    for (int Sent = 0; Sent < Archive.size();) {
        const QByteArray Bytes = Archive.mid(Sent, MAX_ARCHIVE_PART);
        Sent += Bytes.size();
        const ULONG Remaining = ULONG(Archive.size() - Sent);
        cZuNetMessage &Part =
            Parts.emplace_back(MakeMessage(M_EVENT_LOG_ARCHIVE_PART, int(sizeof Remaining) + Bytes.size()));
        Part.SetDataBufferULONG(Remaining, 0);
        std::copy(Bytes.begin(), Bytes.end(), Part.mData.get() + sizeof Remaining);
    }
    return Parts;
}

} // namespace

cEventLogServer::cEventLogServer(const std::string &Name) : cNetObject(Name, nEventLog::OBJECT.mParameters, true)
{
    const cBaseEventLogger *Logger = cBaseEventLogger::BaseEventLoggerInstance();
    // An empty requester makes the message go to all subscribers.
    const auto TellSubscribers = [this](const cZuNetMessage &Message) {
        std::lock_guard Lock(mMutex);
        Queue({Message}, {});
    };
    const auto OnLogger = [=, this](auto Signal, auto Slot) {
        connect(Logger, Signal, this, Slot, Qt::QueuedConnection);
    };
    OnLogger(&cBaseEventLogger::EventOccurred, [=](const sTraceEvent &Event) {
        cZuNetMessage Message = MakeMessage(M_EVENT_LOG_NEW_EVENT, Event.PackZuNetMessageLength());
        Event.PackZuNetMessage(Message, 0);
        TellSubscribers(Message);
    });
    OnLogger(&cBaseEventLogger::EventLogsCleared, [=] { TellSubscribers(MakeMessage(M_EVENT_LOG_CLEARED)); });
    OnLogger(&cBaseEventLogger::EventLogsCopied, [=] { TellSubscribers(MakeMessage(M_EVENT_LOG_COPIED)); });
    OnLogger(&cBaseEventLogger::EventLogsArchived, &cEventLogServer::LogsArchived);
    OnLogger(&cBaseEventLogger::SendPriorEventList, &cEventLogServer::PriorEventList);
}

// The blocking call needs a logger whose thread still handles events, and must not be made from
// that thread: it would wait for itself.
cEventLogServer::~cEventLogServer()
{
    Unregister();
    // On the logger's thread, so that it is signalling nothing just then: Qt 5.15 would lose the slot.
    cBaseEventLogger *Logger = cBaseEventLogger::BaseEventLoggerInstance();
    QMetaObject::invokeMethod(
        Logger, [=, this] { disconnect(Logger, nullptr, this, nullptr); }, Qt::BlockingQueuedConnection);
}

void cEventLogServer::LinkToClient(const std::string &ClientPath) const
{
    enum eWay { TO_CLIENT, BOTH_WAYS, TO_SERVER };
    // Both ways means a link from the server to the client plus its reverse. The archive and the
    // suppression marker are not among these links.
    constexpr std::pair<UWORD, eWay> LINKS[] = {
        {M_EVENT_LOG_PRIOR_EVENTS, TO_CLIENT},
        {M_EVENT_LOG_NEW_EVENT, TO_CLIENT},
        {M_EVENT_LOG_SEND_PRIOR_EVENTS, BOTH_WAYS},
        {M_EVENT_LOG_CLEARED, TO_CLIENT},
        {M_EVENT_LOG_REMOVE_ALL, BOTH_WAYS},
        {M_EVENT_LOG_COPIED, TO_CLIENT},
        {M_EVENT_LOG_COPY, TO_SERVER},
    };
    for (const auto &[Parameter, Way] : LINKS) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = Way == TO_SERVER ? ClientPath : GetName(),
                                              .mDestinationPath = Way == TO_SERVER ? GetName() : ClientPath},
                                             Way == BOTH_WAYS);
    }
}

void cEventLogServer::Queue(const tMessages &Messages, const sRequester &Requester)
{
    for (const cZuNetMessage &Message : Messages) {
        cZuNetMessage &Queued = mQueue.emplace_back(Message);
        // Only the copy in the queue is addressed. The connection id decides in ActionTick whether
        // it goes to one receiver or to all.
        Queued.mSource = GetHandle();
        Queued.mConnectionId = Requester.mConnectionId;
        Queued.mDestination = Requester.mHandle;
    }
}

void cEventLogServer::ActionTick()
{
    tMessages Messages;
    {
        std::lock_guard Lock(mMutex);
        // The messages are taken out in one go and sent without the mutex, which is not recursive:
        // a send that led back into this object would otherwise block. What is queued meanwhile
        // waits for the next tick.
        Messages.swap(mQueue);
    }
    for (const cZuNetMessage &Message : Messages) {
        if (Message.mConnectionId == INVALID_CONNECTION)
            InformOtherObjects(Message);
        else
            SyscallSendMessage(Message);
    }
}

void cEventLogServer::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    // The connection's id may soon be another peer's, who did not ask for anything.
    const auto IsEnded = [=](const auto &Entry) { return Entry.mConnectionId == ConnectionId; };
    std::lock_guard Lock(mMutex);
    std::erase_if(mQueue, IsEnded);
    std::erase_if(mPriorEventRequests, IsEnded);
    // mArchiving stays set, as the logger is still at work on the file; LogsArchived resets it and
    // then finds no requester.
    if (IsEnded(mArchiveRequester))
        mArchiveRequester = {};
}

void cEventLogServer::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    // A new subscriber to the list gets it without asking, provided that it receives it under the
    // same parameter.
    if (SourceMethod == M_EVENT_LOG_PRIOR_EVENTS && DestinationMethod == M_EVENT_LOG_PRIOR_EVENTS)
        SendPriorEventList({ConnectionId, Handle});
}

void cEventLogServer::EntrypointMessage(cZuNetMessage &Message)
{
    const sRequester Requester = {Message.mConnectionId, Message.mSource};
    switch (Message.mMethod) {
    case M_EVENT_LOG_SEND_PRIOR_EVENTS:
        SendPriorEventList(Requester);
        break;
    case M_EVENT_LOG_REMOVE_ALL:
        cEventLogger::Instance()->PermanentlyRemoveAllLogs();
        break;
    case M_EVENT_LOG_COPY:
        cEventLogger::Instance()->CopyEventLogs();
        break;
    case M_EVENT_LOG_SEND_ARCHIVE:
        SendArchive(Requester);
        break;
    case M_EVENT_LOG_ADD_SUPPRESSION_MARKER:
        // The marker is reported like any other trace, so it takes its place in the order of the
        // events.
        DIAGNOSTIC_TRACE("%s", EVENT_LOG_SUPPRESSION_MARKER);
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cEventLogServer::SendPriorEventList(const sRequester &Requester)
{
    {
        std::lock_guard Lock(mMutex);
        // Counted per connection, so one busy peer can't use up the share of another. With four
        // waiting, a fifth request is dropped without an answer.
        if (std::ranges::count(mPriorEventRequests, Requester.mConnectionId, &sRequester::mConnectionId) >=
            MOST_WAITING_REQUESTS)
            return;
        // Noted before the logger is asked, since PriorEventList drops an answer that has no entry
        // here.
        mPriorEventRequests.push_back(Requester);
    }
    cBaseEventLogger::BaseEventLoggerInstance()->RequestPriorEventList(Requester.mConnectionId, Requester.mHandle);
}

void cEventLogServer::PriorEventList(const QList<sTraceEvent> &Events, UWORD ConnectionId, UWORD Handle)
{
    const sRequester Requester = {ConnectionId, Handle};
    // Packed before the mutex is taken, to hold it only briefly.
    const tMessages Parts = PackPriorEvents(Events);
    std::lock_guard Lock(mMutex);
    const auto Request = std::find(mPriorEventRequests.begin(), mPriorEventRequests.end(), Requester);
    // The connection ended while the logger was preparing the list.
    if (Request == mPriorEventRequests.end())
        return;
    // Removes one entry only, so that equal requests each get their answer. Erasing and queueing
    // share one lock: ConnectionTerminated finds either the request or its messages.
    mPriorEventRequests.erase(Request);
    Queue(Parts, Requester);
}

void cEventLogServer::SendArchive(const sRequester &Requester)
{
    {
        std::lock_guard Lock(mMutex);
        // There is one temporary file, hence one archive at a time. A second requester is told at
        // once that it failed, and the running one is not disturbed.
        if (mArchiving) {
            Queue({MakeMessage(M_EVENT_LOG_ARCHIVE_FAILED)}, Requester);
            return;
        }
        mArchiving = true;
        mArchiveRequester = Requester;
    }
    cEventLogger::Instance()->ArchiveEventLogs(QFile::encodeName(cFileLocations::EventLogsTarTempFilePath()));
}

void cEventLogServer::LogsArchived(bool Success)
{
    QFile File(cFileLocations::EventLogsTarTempFilePath());
    tMessages Parts;
    if (Success && File.open(QIODevice::ReadOnly)) {
        Parts = PackArchive(File.readAll());
    } else {
        ERR_TRACE("Cannot open logs export file");
        Parts = {MakeMessage(M_EVENT_LOG_ARCHIVE_FAILED)};
    }
    // Has to happen before mArchiving is reset: the next archive uses the same path and might be
    // deleted instead. QFile closes the file before removing it.
    if (File.exists() && !File.remove())
        ERR_TRACE("Unable to remove event logs temp file");

    sRequester Requester;
    {
        std::lock_guard Lock(mMutex);
        // Leaves an empty requester behind for the next archive.
        std::swap(Requester, mArchiveRequester);
        mArchiving = false;
        // Without this check the archive of a requester that has gone would be sent to all
        // subscribers.
        if (Requester != sRequester())
            Queue(Parts, Requester);
    }
    if (Requester == sRequester())
        ERR_TRACE("Invalid reply destination for event log archive");
}
