#include "ScheduledEventManager.h"

#include "model/protocol/Playback.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nSchedule;

namespace {

constexpr UBYTE STATUS_VERSION = 1;
constexpr int TICKS_BETWEEN_LOOKS = 25;
/// A look may be late, and a clock be corrected, by so many seconds without a difference to any event.
constexpr int TOLERANCE = 60;

struct sAllEvents {
    cScheduledEvent mEvents[NUMBER_OF_EVENTS];

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mEvents); }
};

/// What the clock on the wall shows, in whole seconds. It has no summer time: UTC only lets us calculate with it.
QDateTime OnTheWall(const QDateTime &Time)
{
    return {Time.date(), QTime(Time.time().hour(), Time.time().minute(), Time.time().second()), Qt::UTC};
}

/// When the event was last due, today or yesterday; invalid when it was not.
QDateTime LastTimeOf(const cScheduledEvent &Event, const QDateTime &Now)
{
    const QTime TimeOfDay(Event.mHour, Event.mMinute, Event.mSecond);
    const QDate Day = Now.date().addDays(TimeOfDay <= Now.time() ? 0 : -1);
    const bool IsDue = Event.mActive && TimeOfDay.isValid() && Event.mDays[Day.dayOfWeek() - 1];
    return IsDue ? QDateTime(Day, TimeOfDay, Qt::UTC) : QDateTime();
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
    SetRecallFlag(NEVER);
    gSystemBuilder->AddLinkCommandToList({RECALL_SCENE.mId, P_SCENE_RECALL, OBJECT.mName, nScenes::OBJECT.mName});
    gSystemBuilder->AddLinkCommandToList(
        {START_PLAYING.mId, nPlayback::START_PLAYING.mId, OBJECT.mName, nPlayback::OBJECT.mName});
    mLastLook = mClock.Now();
    mDoneUntil = OnTheWall(mLastLook);
}

void cScheduledEventManager::EntrypointMessage(cZuNetMessage &Message)
{
    cScheduledEvent *const Event = EventOf(Message.mMethod);
    if (!Event) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    // An edit counts from now on.
    LookAtClock();
    mDoneBefore = {};
    if (UnpackRecord(Message, *Event)) {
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
    if (++mTicks < TICKS_BETWEEN_LOOKS)
        return;
    mTicks = 0;
    LookAtClock();
}

void cScheduledEventManager::LookAtClock()
{
    const QDateTime Time = mClock.Now();
    const QDateTime Now = OnTheWall(Time);
    const QDateTime LastLook = std::exchange(mLastLook, Time);
    // Only a clock that is set back repeats events, not the hour that the end of summer time repeats.
    if (Time.addSecs(TOLERANCE) < LastLook)
        mDoneBefore = std::max(mDoneBefore, std::exchange(mDoneUntil, Now.addSecs(-1)));
    else if (LastLook.addSecs(TOLERANCE) < Time)
        mDoneUntil = std::max(mDoneUntil, std::min(mDoneBefore, Now));

    std::vector<std::pair<QDateTime, cScheduledEvent *>> Due;
    QDateTime LastPreset;
    for (cScheduledEvent &Event : mEvents) {
        const QDateTime When = LastTimeOf(Event, Now);
        if (!When.isValid() || When <= mDoneUntil)
            continue;
        Due.emplace_back(When, &Event);
        if (Event.mType == cScheduledEvent::eSceneRecall && When.date() == Now.date())
            LastPreset = std::max(LastPreset, When);
    }
    mDoneUntil = std::max(mDoneUntil, Now);
    if (!Due.empty())
        mDoneBefore = {};

    std::ranges::stable_sort(Due, {}, [](const auto &Entry) { return Entry.first; });
    for (const auto &[When, Event] : Due) {
        // Of what the clock has jumped over, the day's last preset still holds. The rest is past.
        if (When.secsTo(Now) <= TOLERANCE || (Event->mType == cScheduledEvent::eSceneRecall && When == LastPreset))
            ActionEvent(*Event);
    }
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
    LookAtClock();
    mDoneBefore = {};
    for (std::size_t Index = 0; Index < mEvents.size(); ++Index) {
        if (std::exchange(mEvents[Index], New.mEvents[Index]) != New.mEvents[Index])
            InformOfEvent(mEvents[Index]);
    }
}

cScheduledEvent *cScheduledEventManager::EventOf(UWORD Method) const
{
    const auto Index = EVENT.IndexOf(Method);
    return Index ? &mEvents[std::size_t(*Index)] : nullptr;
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
