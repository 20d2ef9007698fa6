#include "ZoneChannelBackend.h"

cZoneChannelBackend::cZoneChannelBackend(cPageContext &Context, int Zone)
    : cPairedChannel(Context, sPlace::Zone(Zone),
                     {.mLevel = nMixer::ZONE_LEVEL,
                      .mMute = nMixer::ZONE_MUTE,
                      .mTotal = nMixer::ZONE_TOTAL,
                      .mInGroup = nMixer::ZONE_IN_GROUP,
                      .mPostFader = nMetering::MIX_POST_FADER})
{
    connect(&mChannel, &cKnownChannel::UseChanged, this, &cZoneChannelBackend::xOversChanged);
    connect(&mChannel, &cKnownChannel::LeftItsPair, this,
            [this] { mContext.mMixer.RefreshLink(balanceDriver->GetId()); });
}

void cZoneChannelBackend::setXOversConfig(int XOvers)
{
    auto &Configuration = mContext.mConfiguration;
    QList<int> Ways = Configuration.GetZonesXOverConfig();
    Ways[mNumber] = XOvers;
    Configuration.SetZonesConfig(Configuration.Get().GetNumberOfZones(), Configuration.GetZonesStereoConfig(), Ways);
}
