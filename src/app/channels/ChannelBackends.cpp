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
        });
    }
}
