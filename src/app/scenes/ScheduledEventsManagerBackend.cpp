/*
 * Keeps one row object per event of the unit's schedule in step with the unit and sends edits
 * back. Records arrive through the mirror and end in the row's Show(). An edit goes the other way:
 * it is compared with what the user saw, merged with the present event, shown at once and then
 * sent.
 */
#include "ScheduledEventsManagerBackend.h"

using namespace nSchedule;

namespace {

/// Whether the event has another time of day, or none of the days that it had.
bool IsMoved(const cScheduledEvent &From, const cScheduledEvent &To)
{
    const auto TimeOf = [](const cScheduledEvent &Event) {
        return std::tie(Event.mHour, Event.mMinute, Event.mSecond);
    };
    // The days count as moved when no day is set in both. From Mo and Tu to We is a move; from Mo
    // and Tu to Tu and We is not, as Tu stays.
    return TimeOf(From) != TimeOf(To) ||
           std::ranges::equal(From.mDays, To.mDays, [](bool Was, bool Is) { return !Was || !Is; });
}

// What identifies an event's purpose. Time, days and the active flag are left out, so somebody
// else's change to those doesn't make an edit outdated.
std::pair<SLONG, UWORD> ActOf(const cScheduledEvent &Event)
{
    return {Event.mType, Event.mNumber};
}

} // namespace

cScheduledEventsManagerBackend::cScheduledEventsManagerBackend(cPageContext &Context)
    : mContext(Context), mMirror("SM Scheduled Event Manager", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    for (int Number = 0; Number < NUMBER_OF_EVENTS; ++Number) {
        // Rows are appended in the order of their numbers, since updateEvent() uses the event
        // number as index into the list.
        auto *Backend = new cScheduledEventBackend(Context, Number);
        mEvents.append(Backend);
        mMirror.FollowRecord<cScheduledEvent>(EVENT[Number], [Backend](const cZuNetMessage &Message) {
            // An event that can't be read shows as empty.
            cScheduledEvent Event;
            UnpackRecord(Message, Event);
            Backend->Show(Event);
        });
    }
    Context.mShown.scheduledEventsManager = this;
}

void cScheduledEventsManagerBackend::updateEvent(int EventNumber, bool Active, bool Once, bool Monday, bool Tuesday,
                                                 bool Wednesday, bool Thursday, bool Friday, bool Saturday, bool Sunday,
                                                 int Scene, int Track, int Channel, bool EmailLogs, int Hour,
                                                 int Minute, int Second, const QVariant &Seen)
{
    cScheduledEventBackend *const Backend = mEvents.itemAt(EventNumber);
    if (!Backend)
        return;
    const auto Type = Scene >= 0   ? cScheduledEvent::eSceneRecall
                      : Track >= 0 ? cScheduledEvent::eAudioPlayback
                      : EmailLogs  ? cScheduledEvent::eEmailLogs
                                   : cScheduledEvent::eNothing;
    // With neither scene nor track the number is 0, as -1 would turn into 65535. An event that
    // plays no track keeps the channel it has.
    const cScheduledEvent Event{.mActive = Active,
                                .mRunOnce = Once,
                                .mType = Type,
                                .mNumber = UWORD(Scene >= 0 ? Scene : std::max(Track, 0)),
                                .mChannel = Type == cScheduledEvent::eAudioPlayback ? Channel : Backend->Get().mChannel,
                                .mDays = {Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday},
                                .mHour = UBYTE(Hour),
                                .mMinute = UBYTE(Minute),
                                .mSecond = UBYTE(Second)};
    // Without Seen the present event stands in for it, so the comparison of acts below passes at
    // this point.
    auto Before = Seen.isValid() ? Seen.value<cScheduledEvent>() : Backend->Get();
    // An event for once that has happened meanwhile is still to come at its new time.
    if (Active && Once && IsMoved(Before, Event))
        Before.mActive = false;
    // Two who add events may both take the first free one.
    const auto Act = [=] { return ActOf(Backend->Get()); };
    if (Act() != ActOf(Before))
        return mContext.mCatchUp.TellOutdated();
    // Act reads the row anew at each call, and so does the merge, so changes that arrived in the
    // meantime are included. Show() comes after TakeOver(), because it overwrites the event that
    // the merge reads. The mirror gets Before and Event, not the merged one, which is only for
    // display.
    mContext.mCatchUp.IfStill(Act, [=, this] {
        cScheduledEvent Shown = Event;
        TakeOver(Shown, Before, Backend->Get());
        Backend->Show(Shown);
        mMirror.EditRecord(EVENT[EventNumber], Before, Event);
    });
}

QObject *cScheduledEventsManagerBackend::createSceneGridSelection(int SceneNumber)
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Preset"),
                                                  .mResultObject = this,
                                                  .mGridType = eSceneGrid,
                                                  .mCurrentScene = SceneNumber,
                                                  .mAllScenes = true});
}

QObject *cScheduledEventsManagerBackend::createTrackGridSelection(int TrackNumber)
{
    return mContext.mTracks.CreateGridSelection(this, eTrackGrid, TrackNumber);
}

void cScheduledEventsManagerBackend::gridItemChosen(int GridType, int Number, int)
{
    // Both grids report here, told apart by the type they were created with.
    if (GridType == eTrackGrid)
        emit trackSelected(Number);
    else
        emit sceneSelected(Number);
}
