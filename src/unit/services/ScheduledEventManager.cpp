#include "ScheduledEventManager.h"

#include "model/protocol/Playback.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nSchedule;

namespace {

constexpr UBYTE STATUS_VERSION = 1;
constexpr int TICKS_BETWEEN_CHECKS = 25;

struct sAllEvents {
    cScheduledEvent mEvents[NUMBER_OF_EVENTS];

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mEvents); }
};

QTime TimeOf(const cScheduledEvent &Event)
{
    return {Event.mHour, Event.mMinute, Event.mSecond};
}

} // namespace

cScheduledEventManager::cScheduledEventManager(cNonVolatileStorageManager &Storage, const cSystemClock &Clock)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), mClock(Clock), mBlock(Storage, 0xABCC, 0x1EE1),
      mEvents(mBlock.Take<cScheduledEvent>(NUMBER_OF_EVENTS), NUMBER_OF_EVENTS)
{
    if (!mBlock.HoldsValues())
        mBlock.Keep();
    for (cScheduledEvent &Event : mEvents)
        MendFlags(Event.mActive, Event.mRunOnce, Event.mDays);
    SetRecallSafe(true);
    gSystemBuilder->AddLinkCommandToList({RECALL_SCENE.mId, P_SCENE_RECALL, OBJECT.mName, nScenes::OBJECT.mName});
    gSystemBuilder->AddLinkCommandToList(
        {START_PLAYING.mId, nPlayback::START_PLAYING.mId, OBJECT.mName, nPlayback::OBJECT.mName});
    EventsChanged();
}

void cScheduledEventManager::EntrypointMessage(cZuNetMessage &Message)
{
    cScheduledEvent *const Event = EventOf(Message.mMethod);
    if (!Event) {
        cUnitObject::EntrypointMessage(Message);
    } else if (UnpackRecord(Message, *Event)) {
        EventsChanged();
        InformOtherObjects(Message);
    } else {
        ERR_TRACE("Unreadable scheduled event, Method: %d, Length: %d", Message.mMethod, Message.mLength);
    }
}

void cScheduledEventManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                             UWORD SourceMethod)
{
    if (const cScheduledEvent *Event = EventOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, *Event);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cScheduledEventManager::ActionTick()
{
    if (++mTicks < TICKS_BETWEEN_CHECKS)
        return;
    mTicks = 0;
    const QDateTime Time = Now();
    if (Time == mLastCheck)
        return;
    // What was chosen for another day is void, however that day was left: by midnight, by sleep or by hand.
    if (Time < mLastCheck || Time.date() != mDay)
        FindNextEventToday(Time);
    mLastCheck = Time;
    if (!mNext || Time.time() < TimeOf(*mNext))
        return;
    mLastFired = Time;
    ActionEvent(*mNext);
    FindNextEventToday(Time.addSecs(1));
}

void cScheduledEventManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, mEvents);
}

void cScheduledEventManager::SetStatus(const cZuNetMessage &Status, bool)
{
    sAllEvents New;
    if (!UnpackStatus(Status, STATUS_VERSION, "Version number mismatch, Version  = %d", New))
        return;
    for (std::size_t Index = 0; Index < mEvents.size(); ++Index) {
        if (std::exchange(mEvents[Index], New.mEvents[Index]) != New.mEvents[Index])
            InformOfEvent(mEvents[Index]);
    }
    EventsChanged();
}

QDateTime cScheduledEventManager::Now() const
{
    const QDateTime Time = mClock.Now();
    return Time.addMSecs(-Time.time().msec());
}

cScheduledEvent *cScheduledEventManager::EventOf(UWORD Method) const
{
    const auto Index = EVENT.IndexOf(Method);
    return Index ? &mEvents[std::size_t(*Index)] : nullptr;
}

void cScheduledEventManager::EventsChanged()
{
    mLastCheck = Now();
    // An edit in the second in which an event has fired does not fire it again.
    FindNextEventToday(mLastCheck.addSecs(mLastCheck == mLastFired ? 1 : 0));
}

void cScheduledEventManager::FindNextEventToday(const QDateTime &From)
{
    mDay = From.date();
    mNext = nullptr;
    for (cScheduledEvent &Event : mEvents) {
        const QTime Time = TimeOf(Event);
        const bool IsDue = Event.mActive && Event.mDays[mDay.dayOfWeek() - 1] && Time.isValid() && Time >= From.time();
        if (IsDue && (!mNext || Time < TimeOf(*mNext)))
            mNext = &Event;
    }
}

void cScheduledEventManager::ActionEvent(cScheduledEvent &Event)
{
    if (Event.mType == cScheduledEvent::eSceneRecall)
        InformEverybody(RECALL_SCENE.mId, Event.mNumber);
    else if (Event.mType == cScheduledEvent::eAudioPlayback)
        InformEverybody(START_PLAYING.mId, nPlayback::sStartPlaying{UBYTE(Event.mChannel), Event.mNumber});
    else if (Event.mType == cScheduledEvent::eEmailLogs)
        DIAGNOSTIC_TRACE("%s", EMAIL_REQUEST_LOGS_STRING);
    if (Event.mRunOnce) {
        Event.mActive = false;
        InformOfEvent(Event);
    }
}

void cScheduledEventManager::InformOfEvent(const cScheduledEvent &Event)
{
    InformEverybody(EVENT[int(&Event - mEvents.data())].mId, Event);
}
