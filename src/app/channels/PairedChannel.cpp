/*
 * Turns changes in a channel's drivers, mix routing, inserts and known state into the signals its
 * properties notify with, and builds the text about its control groups. The group memberships are
 * drivers in the mixer. The text reads them, GroupChanged() filters by them, and they are
 * refreshed with the level and the mute when the channel leaves its pair.
 */
#include "PairedChannel.h"

#include "GroupSummary.h"

cPairedChannel::cPairedChannel(cPageContext &Context, sPlace Place, const sParameters &Parameters)
    : cStripBackend(Context, Place.mKind == sPlace::INPUT ? eInput : eZone, Context.mChannels.Of(Place)), mPlace(Place),
      mParameters(Parameters)
{
    for (int Group = 0; Group < nMixer::GROUPS; ++Group)
        connect(Membership(Group), &cParamHubDriver::valueChanged, this, &cPairedChannel::groupGainSummaryChanged);
    connect(&mRouting, &cMixRouting::ActiveChanged, this, &cPairedChannel::activeCrosspointsChanged);
    connect(&mChannel, &cKnownChannel::UseChanged, this, &cPairedChannel::insertsChanged);
    // Nothing here filters by channel, so insertsChanged may come when this channel's inserts are
    // as they were.
    connect(&Context.mChannelStatus, &cChannelStatusBackend::combinedStatusChanged, this,
            &cPairedChannel::insertsChanged);
    connect(&mChannel, &cKnownChannel::LeftItsPair, this, &cPairedChannel::FetchLevels);
    connect(&mChannel, &cKnownChannel::Completed, this, &cPairedChannel::channelConnectionCompletedChanged);
}

void cPairedChannel::FetchLevels()
{
    mContext.mMixer.RefreshLink(faderDriver->GetId());
    mContext.mMixer.RefreshLink(muteSwitchDriver->GetId());
    for (int Group = 0; Group < nMixer::GROUPS; ++Group)
        mContext.mMixer.RefreshLink(Membership(Group)->GetId());
}

QString cPairedChannel::groupGainSummary() const
{
    return GroupSummary(
        mContext,
        {.mHeading = tr("Control Groups Assigned:\n\n"), .mSeparator = "\n", .mBeforeOthers = "\n", .mMostNamed = 5},
        [this](int Group) { return Membership(Group)->value(); });
}

void cPairedChannel::GroupChanged(int Group)
{
    // A change in a group that the channel is not in emits nothing; joining or leaving is reported
    // by the connections made in the constructor.
    if (Membership(Group)->value())
        emit groupGainSummaryChanged();
}
