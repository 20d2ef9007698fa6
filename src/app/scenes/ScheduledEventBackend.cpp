/*
 * Holds a copy of one scheduled event and works out the texts and flags of its row each time they
 * are read. Preset and track names are looked up on each read, so a change of names raises the
 * same signal as a new event.
 */
#include "ScheduledEventBackend.h"

#include "app/context/PageContext.h"

cScheduledEventBackend::cScheduledEventBackend(const cPageContext &Context, int EventNumber)
    : mContext(Context), mEventNumber(EventNumber)
{
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, &cScheduledEventBackend::eventChanged);
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, &cScheduledEventBackend::eventChanged);
}

void cScheduledEventBackend::Show(const cScheduledEvent &Event)
{
    if (std::exchange(mEvent, Event) != Event)
        emit eventChanged();
}

bool cScheduledEventBackend::LacksTarget() const
{
    // The number means a preset or a track depending on the type, so the type is tested first.
    return (mEvent.mType == cScheduledEvent::eSceneRecall && !mContext.mPresets.Header(mEvent.mNumber).mHasData) ||
           (mEvent.mType == cScheduledEvent::eAudioPlayback && !mContext.mTracks.has(mEvent.mNumber));
}

QString cScheduledEventBackend::Days() const
{
    const QString NAMES[] = {tr("Mo"), tr("Tu"), tr("We"), tr("Th"), tr("Fr"), tr("Sa"), tr("Su")};

    QString Text;
    for (std::size_t Day = 0; Day < std::size(NAMES); ++Day)
        Text += mEvent.mDays[Day] ? NAMES[Day] : "--";
    // Monday and Wednesday alone give "Mo--We--------". The test for a hyphen needs day names,
    // translated ones too, that contain none.
    return !Text.contains('-') ? tr("Every day") : Text.count('-') == Text.size() ? tr("No days") : Text;
}

QString cScheduledEventBackend::Description() const
{
    const int Number = mEvent.mNumber;
    switch (mEvent.mType) {
    case cScheduledEvent::eSceneRecall: {
        const QString Preset = tr("Preset %1").arg(Number + 1);
        const QString Name = mContext.mPresets.sceneNameForIndex(Number);
        // Both texts go in with one call, so a "%1" within a preset's name stays as it is.
        return Name.isEmpty() ? Preset : QString("%1 (%2)").arg(Preset, Name);
    }
    case cScheduledEvent::eAudioPlayback:
        return tr("Track %1 (%2)").arg(Number).arg(mContext.mTracks.titleForUniqueIndex(Number));
    case cScheduledEvent::eEmailLogs:
        return tr("Email Logs");
    default:
        return {};
    }
}
