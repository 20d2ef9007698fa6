/*
 * Connects a control group with its members, which are held as one switch per channel and group in
 * the mixer hub. Lists of names are built from these switches at each read, and the pickers write
 * to them through gridItemsChanged. No copy of the membership is kept, so the change signals only
 * tell readers to ask again.
 */
#include "GroupBackend.h"

#include "app/context/PickerKit.h"

cGroupBackend::cGroupBackend(cPageContext &Context, int Group)
    : cStripBackend(Context, eGroup, Context.mChannels.mGroups[Group])
{
    connect(faderDriver, &cParamHubDriver::valueChanged, this, &cGroupBackend::SummaryChanged);
    connect(muteSwitchDriver, &cParamHubDriver::valueChanged, this, &cGroupBackend::SummaryChanged);
    connect(this, &cStripBackend::nameChanged, this, &cGroupBackend::SummaryChanged);
    // All candidates are connected, even right halves and channels that do not exist, because
    // either state can change later; Assigned filters them when it is read.
    for (const eMembers Kind : {eInputs, eZones}) {
        for (const cKnownChannel &Channel : Candidates(Kind))
            connect(Membership(Kind, Channel.Number()), &cParamHubDriver::valueChanged, this,
                    &cGroupBackend::membersChanged);
    }
    for (const auto Signal :
         {&cChannelDirectory::AnyChannelChangedNameOrStereoStatus, &cChannelDirectory::ZonesChanged})
        connect(&Context.mChannels, Signal, this, &cGroupBackend::membersChanged);
}

cKnownChannels &cGroupBackend::Candidates(eMembers Kind) const
{
    return Kind == eInputs ? mContext.mChannels.mInputs : mContext.mChannels.mZones;
}

cParamHubBoolDriver *cGroupBackend::Membership(eMembers Kind, int Channel) const
{
    return mContext.mMixer.Driver((Kind == eInputs ? nMixer::INPUT_IN_GROUP : nMixer::ZONE_IN_GROUP)[Channel][mNumber]);
}

QStringList cGroupBackend::Assigned(eMembers Kind) const
{
    QStringList Names;
    for (const cKnownChannel &Channel : Candidates(Kind)) {
        // A pair is listed once, by the switch of its left half.
        if (Channel.Exists() && !Channel.IsRight() && Membership(Kind, Channel.Number())->value())
            Names.append(Channel.NumberedName());
    }
    return Names;
}

QObject *cGroupBackend::CreateAssignGrid(eMembers Kind, const QString &Title)
{
    // The kind doubles as the grid type, which comes back in gridItemsChanged and tells inputs
    // from zones there.
    auto *Picker = NewPicker(
        {.mGridType = Kind, .mSelectionMode = eChangeSeveral, .mTitle = Title.arg(name()), .mResultObject = this});
    AddChannelPage(*Picker, Candidates(Kind), {}, [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
        Item.mSelected = Membership(Kind, Channel.Number())->value();
    });
    return Picker;
}

void cGroupBackend::gridItemsChanged(int GridType, const QList<int> &Channels, const QList<bool> &Members)
{
    // The grid type arrives as a plain int, so it is checked before it is cast to eMembers.
    if (GridType != eInputs && GridType != eZones)
        return;
    for (int i = 0; i < Channels.size(); ++i) {
        const cKnownChannel &Channel = Candidates(eMembers(GridType))[Channels[i]];
        // If Members is shorter than Channels, value(i) gives false and the channel is taken out
        // of the group.
        if (Channel.Exists() && !Channel.IsRight())
            Membership(eMembers(GridType), Channel.Number())->setValue(Members.value(i));
    }
}
