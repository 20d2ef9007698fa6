#include "ChannelBackends.h"

sChannelBackends::sChannelBackends(cPageContext &Context) : mContext(Context)
{
    // One connection for all channels: a patch bay tells hundreds of points.
    QObject::connect(&Context.mChannelMapper, &cChannelMapperManager::PatchSourceChanged, &mInputs,
                     [this](int Type, int Index) {
                         if (Type == cChannelMapperBase::eInputChannel)
                             mInputs.itemAt(Index)->SourceChanged();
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

    for (int Input = 0; Input < mInputs.count(); ++Input)
        mInputs.itemAt(Input)->mRouting.SetAssigns(mAssigns);
    for (int Zone = 0; Zone < mZones.count(); ++Zone)
        mZones.itemAt(Zone)->mRouting.SetAssigns(mAssigns);
    QObject::connect(&mAssigns.mFromInputs, &cSends::Switched, &mInputs,
                     [this](int Input) { mInputs.itemAt(Input)->mRouting.ScheduleUpdate(); });
    for (const cSends *Sends : {&mAssigns.mFromInputs, &mAssigns.mFromZones, &mAssigns.mFromReturns})
        QObject::connect(Sends, &cSends::Switched, &mZones,
                         [this](int, int Zone) { mZones.itemAt(Zone)->mRouting.ScheduleUpdate(); });
}
