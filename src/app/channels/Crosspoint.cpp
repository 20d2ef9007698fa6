/*
 * Presents one send as a strip: name and colour changes of the zone are passed on, and meters are
 * borrowed from the sender's backend. The assign switch is there from the start, while level, mute
 * and total are null until ConfirmAdditionalDrivers finds the send assigned.
 */
#include "Crosspoint.h"

#include "AssignsHub.h"
#include "GroupSummary.h"
#include "PairedChannel.h"

cCrosspoint::cCrosspoint(cPageContext &Context, cSends &Sends, int Sender, int Zone, cPairedChannel *Source)
    : cStripBackend(Context, Sends.Kind(), Source ? Source->mChannel : Context.mChannels.mZones[-1]), mSender(Sender),
      mSends(Sends), mZone(Context.mChannels.mZones[Zone]), mSource(Source)
{
    connect(&mZone, &cKnownChannel::NameChanged, this, &cCrosspoint::zoneNameChanged);
    connect(&mZone, &cKnownChannel::ColourChanged, this, &cCrosspoint::zoneColourChanged);
}

cParamHubBoolDriver *cCrosspoint::assignSwitchDriver() const
{
    return &mSends.Switch(mSender, zoneNumber());
}

void cCrosspoint::ConfirmAdditionalDrivers()
{
    // A set mFader marks the drivers as made, so repeated calls do nothing and the drivers stay
    // when the send is switched off.
    if (mFader || !assignSwitchDriver()->value())
        return;
    mFader = mSends.mHub.Driver(mSends.mParameters.mLevel[mSender][zoneNumber()]);
    mMute = mSends.mHub.Driver(mSends.mParameters.mMute[mSender][zoneNumber()]);
    if (isZoneInputCross())
        mTotal = mSends.mHub.Driver(nMixer::SEND_TOTAL[mSender][zoneNumber()]);
    // Emitted after all three pointers are set, because the fader, mute and total properties are
    // read again on this one signal.
    emit additionalDriversCreated();
}

QString cCrosspoint::groupGainSummary() const
{
    // Other senders have no groups here, and the empty set gives an empty summary.
    const tGroups Groups = isZoneInputCross() ? mSends.mAssigns.GroupsOf(mSender, zoneNumber()) : tGroups();
    return GroupSummary(mContext,
                        {.mHeading = tr("Control Groups Assigned to XPoint:  "),
                         .mSeparator = "; ",
                         .mBeforeOthers = " ",
                         .mMostNamed = 3},
                        [&](int Group) { return Groups[Group]; });
}

QObject *cCrosspoint::meterDriver() const
{
    return mSource ? mSource->meterPostFaderDriver() : nullptr;
}

QObject *cCrosspoint::rhsMeterDriver() const
{
    return mSource ? mSource->rhsMeterDriver() : nullptr;
}
