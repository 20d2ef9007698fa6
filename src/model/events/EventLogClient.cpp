#include "EventLogClient.h"

#include "model/protocol/EventLog.h"
#include "zunet/objects/SystemBuilder.h"

namespace {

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
    Link(ServerPath, GetName(), M_EVENT_LOG_NEW_EVENT, false);
    Link(ServerPath, GetName(), M_EVENT_LOG_PRIOR_EVENTS, true);
    Link(GetName(), ServerPath, M_EVENT_LOG_ADD_SUPPRESSION_MARKER, false);
}

void cEventLogClient::AddSuppressionMarker()
{
    const cPollLock Lock;
    InformEverybody(M_EVENT_LOG_ADD_SUPPRESSION_MARKER);
}

void cEventLogClient::LinkCopyControls(const std::string &ServerPath)
{
    Link(ServerPath, GetName(), M_EVENT_LOG_COPIED, false);
    Link(GetName(), ServerPath, M_EVENT_LOG_COPY, false);
}

void cEventLogClient::CopyEventLogs()
{
    InformEverybody(M_EVENT_LOG_COPY);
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
        if (!mPriorEventsComplete)
            ProcessPriorEvents(Message);
        break;
    case M_EVENT_LOG_COPIED:
        emit EventLogsCopied();
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cEventLogClient::ProcessEvent(const sTraceEvent &Event)
{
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
    for (UWORD Offset = UWORD(Fields.Offset()); Count > 0 && Offset < Message.mLength; --Count) {
        sTraceEvent Event;
        Offset = Event.UnpackZuNetMessage(Message, Offset);
        if (Event.mText.empty() || (Event.mSequenceNumber < 0 && !mWithEarlierRuns))
            continue;
        mLastSequenceNumber = std::max(mLastSequenceNumber, Event.mSequenceNumber);
        Events.append(Event);
    }
    mPriorEventsComplete = Complete;
    emit PriorEventsOccurred(Events, Complete);
    if (Complete) {
        for (const sTraceEvent &Event : std::exchange(mPendingEvents, {}))
            ProcessEvent(Event);
    }
}
