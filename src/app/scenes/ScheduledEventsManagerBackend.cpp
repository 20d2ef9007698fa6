#include "ScheduledEventsManagerBackend.h"

using namespace nSchedule;

cScheduledEventsManagerBackend::cScheduledEventsManagerBackend(cPageContext &Context)
    : mContext(Context), mMirror("SM Scheduled Event Manager", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    for (int Number = 0; Number < NUMBER_OF_EVENTS; ++Number) {
        auto *Backend = new cScheduledEventBackend(Context, Number);
        mEvents.append(Backend);
        mMirror.FollowRecord<cScheduledEvent>(EVENT[Number], [Backend](const cZuNetMessage &Message) {
            // One that can't be read shows as empty.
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
    const cScheduledEvent Event{.mActive = Active,
                                .mRunOnce = Once,
                                .mType = Type,
                                .mNumber = UWORD(Scene >= 0 ? Scene : std::max(Track, 0)),
                                .mChannel = Type == cScheduledEvent::eAudioPlayback ? Channel : Backend->Get().mChannel,
                                .mDays = {Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday},
                                .mHour = UBYTE(Hour),
                                .mMinute = UBYTE(Minute),
                                .mSecond = UBYTE(Second)};
    const auto Before = Seen.isValid() ? Seen.value<cScheduledEvent>() : Backend->Get();
    cScheduledEvent Shown = Event;
    TakeOverParts(Shown, Before, Backend->Get());
    Backend->Show(Shown);
    mMirror.EditRecord(EVENT[EventNumber], Before, Event);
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
    if (GridType == eTrackGrid)
        emit trackSelected(Number);
    else
        emit sceneSelected(Number);
}
