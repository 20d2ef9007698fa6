/*
 * Sets up a zone's strip as a paired channel with the mixer and meter tables for zones, and turns
 * news from its channel, crossover, outputs and priority inputs into notifications for its
 * properties. It also words the outputs of a pair and requests another crossover.
 */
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
    connect(crossover(), &cCrossover::DetailsChanged, this, &cZoneChannelBackend::xoverDetailsChanged);
    connect(&mChannel, &cKnownChannel::UseChanged, this, &cZoneChannelBackend::outputChangedSignal);
    connect(&Context.mChannelStatus, &cChannelStatusBackend::combinedStatusChanged, this,
            &cZoneChannelBackend::outputChangedSignal);
    connect(&mPriorityInputs, &cPriorityInputs::Changed, this, &cZoneChannelBackend::priorityInputsChanged);
    connect(&mChannel, &cKnownChannel::LeftItsPair, this,
            [this] { mContext.mMixer.RefreshLink(balanceDriver->GetId()); });
}

QStringList cZoneChannelBackend::stripOutputs() const
{
    const auto *Right = static_cast<const cZoneChannelBackend *>(stereoRHSBackend());
    // Calls itself on the right half, which must therefore have no right half of its own.
    const QStringList Own = mOutputs.TargetsInShort(), OfRight = Right ? Right->stripOutputs() : QStringList();
    // A heading is needed only if just one half has outputs: with "A" on the left and none on the
    // right, the result is "Right: no output", "A".
    if (!Right || Own.isEmpty() == OfRight.isEmpty())
        return Own + OfRight;
    return QStringList(Own.isEmpty() ? tr("Left: no output") : tr("Right: no output")) + Own + OfRight;
}

void cZoneChannelBackend::setXOversConfig(int XOvers)
{
    // All zones travel together: those that others have added meanwhile would be removed.
    const auto Look = [=, this] { return std::pair(numberOfXOvers(), crossover()->missingMixes(XOvers)); };
    mContext.mCatchUp.IfStill(Look, [=, this] {
        auto &Configuration = mContext.mConfiguration;
        // Read when the request is carried out, not when it is made, so a delayed one starts from
        // the latest list and replaces only this zone's entry.
        QList<int> Ways = Configuration.GetZonesXOverConfig();
        Ways[mNumber] = XOvers;
        Configuration.SetZonesConfig(Configuration.Get().GetNumberOfZones(), Configuration.GetZonesStereoConfig(),
                                     Ways);
    });
}
