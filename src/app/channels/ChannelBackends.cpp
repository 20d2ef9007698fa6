/*
 * Passes changes of the patch, the control groups and the sends on to the channel backends they
 * concern. The constructor makes all the connections, after the member lists have been built, and
 * gives the assigns hub to the routing of the inputs and zones. One patch signal carries a point,
 * its new source and its prior one: PointChanged handles the point, and SourceMoved handles both
 * sources in turn.
 */
#include "ChannelBackends.h"

#include "app/context/PatchLabels.h"

namespace {

/// The channel emits the signal, and so does the left half of its pair.
template <class tBackend, class fSignal>
void Notify(cChannelList<tBackend> &Channels, int Number, fSignal Signal)
{
    // Nothing is emitted for a number for which the list gives no channel.
    tBackend *Channel = Channels.itemAt(Number);
    if (!Channel)
        return;
    (Channel->*Signal)();
    // cChannelList pairs 0 with 1, 2 with 3 and so on, so the left half is one number lower: a
    // change on right half 5 is also emitted by 4.
    if (Channel->isStereoRHS())
        (Channels.itemAt(Number - 1)->*Signal)();
}

} // namespace

// This struct is no QObject, so its lists serve as receivers: a connection ends with its list, and
// the captured pointer is not used after that.
sChannelBackends::sChannelBackends(cPageContext &Context) : mContext(Context)
{
    // One connection for all channels: a patch bay tells hundreds of points.
    QObject::connect(&Context.mChannelMapper, &cChannelMapperManager::PatchSourceChanged, &mInputs,
                     [this](int Type, int Index, int SourceType, int Number, int PriorType, int PriorNumber) {
                         PointChanged({cChannelMapperBase::ePatchType(Type), Index});
                         // The new source has gained a point and the prior one has lost it, so the
                         // displays of both are out of date.
                         SourceMoved({eAudioSourceType(SourceType), UWORD(Number)});
                         SourceMoved({eAudioSourceType(PriorType), UWORD(PriorNumber)});
                     });
    for (int Group = 0; Group < mGroups.count(); ++Group) {
        QObject::connect(mGroups.itemAt(Group), &cGroupBackend::SummaryChanged, &mGroups, [this, Group] {
            for (int Input = 0; Input < mInputs.count(); ++Input)
                mInputs.itemAt(Input)->GroupChanged(Group);
            for (int Zone = 0; Zone < mZones.count(); ++Zone)
                mZones.itemAt(Zone)->GroupChanged(Group);
            mAssigns.GroupChanged(Group);
        });
    }

    // The routing gets the hub only now because mAssigns is itself built from the finished lists
    // of inputs and zones.
    for (int Input = 0; Input < mInputs.count(); ++Input)
        mInputs.itemAt(Input)->mRouting.SetAssigns(mAssigns);
    for (int Zone = 0; Zone < mZones.count(); ++Zone)
        mZones.itemAt(Zone)->mRouting.SetAssigns(mAssigns);
    QObject::connect(&mAssigns.mFromInputs, &cSends::Switched, &mInputs,
                     [this](int Input) { mInputs.itemAt(Input)->mRouting.ScheduleUpdate(); });
    // A zone can receive from all three kinds of sender, but only in mFromInputs is the first
    // number an input.
    for (const cSends *Sends : {&mAssigns.mFromInputs, &mAssigns.mFromZones, &mAssigns.mFromReturns})
        QObject::connect(Sends, &cSends::Switched, &mZones,
                         [this](int, int Zone) { mZones.itemAt(Zone)->mRouting.ScheduleUpdate(); });
}

void sChannelBackends::PointChanged(sPatchPoint Point)
{
    using enum cChannelMapperBase::ePatchType;
    // An input needs no Notify here, since a left half relays its right half's sourceStringChanged
    // itself.
    if (Point.mType == eInputChannel)
        mInputs.itemAt(Point.mIndex)->SourceChanged();
    else if (Point.mType == eInputInsertReturn1 || Point.mType == eInputInsertReturn2)
        Notify(mInputs, Point.mIndex, &cPairedChannel::insertsChanged);
    else if (Point.mType == eZoneInsertReturn)
        Notify(mZones, Point.mIndex, &cPairedChannel::insertsChanged);
}

void sChannelBackends::SourceMoved(const sAudioSource &Source)
{
    using enum eAudioSourceType;
    if (Source.mSourceType == eInputInsertASend || Source.mSourceType == eInputInsertBSend)
        Notify(mInputs, Source.mSourceNumber, &cPairedChannel::insertsChanged);
    else if (Source.mSourceType == eZoneInsertSend)
        Notify(mZones, Source.mSourceNumber, &cPairedChannel::insertsChanged);
    else
        Notify(mZones, sZoneOutput::Of(Source).mZone, &cZoneChannelBackend::outputChangedSignal);
}
