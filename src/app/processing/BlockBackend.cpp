/*
 * Keeps the drivers of one block linked while pairs, zones and ways come and go. BlocksChanged of
 * the channel leads to Relink, which gives the hub the block's path, or an empty one when there is
 * no block, and then tells the listeners.
 */
#include "BlockBackend.h"

cBlockHub::cBlockHub(cPageContext &Context, const sBlock &Block, sPlace Place, eWhere Where)
    : cParamHub("SM " + Block.Intermediate(Place), {}, Block.mParameters), mChannel(Context.mChannels.Of(Place)),
      mContext(Context), mBlock(Block), mPlace(Place), mWhere(Where)
{
    connect(&mChannel, &cKnownChannel::BlocksChanged, this, &cBlockHub::Relink);
    if (IsThere())
        Relink();
}

bool cBlockHub::IsThere() const
{
    // Ways count from 0: of 2 ways, 0 and 1 are there and 2 is not. A place that is the zone
    // itself passes this test without ways, hence eOnlyWithWays.
    return mChannel.HasBlocks() && (mPlace.mKind != sPlace::WAY || mPlace.mWay < mChannel.Ways()) &&
           (mWhere != eOnlyInPairs || mChannel.IsLeft()) && (mWhere != eOnlyWithWays || mChannel.Ways() > 0);
}

void cBlockHub::Relink()
{
    TargetReplaced(IsThere() ? mContext.Path(mBlock.Intermediate(mPlace)) : std::string());
    // Emitted even if the path is the same, since the meters can move alone.
    emit Relinked();
}

void cBlockHub::Reset()
{
    if (!IsThere())
        return;
    // The number of ways in mPlace does not count, so the names are built from a copy with the
    // present one.
    sPlace Place = mPlace;
    Place.mWays = mChannel.Ways();
    mContext.mCommands.Send(mContext.Path(mBlock.Name(Place)), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
    if (mChannel.IsLeft())
        mContext.mCommands.Send(mContext.Path(mBlock.Name(Place.Right())), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
}

cParamHubMeterDriver *cBlockHub::Meter(const nMetering::tMeters &Meters) const
{
    const auto Meter = FindMeter(Meters);
    return Meter ? mContext.mMeters.Driver(*Meter) : nullptr;
}

cParamHubMeterDriver *cBlockHub::RightMeter(const nMetering::tMeters &Meters) const
{
    const auto Meter = FindMeter(Meters, true);
    return Meter ? mContext.mMeters.Driver(*Meter) : nullptr;
}

std::optional<sMeterParameter> cBlockHub::FindMeter(const nMetering::tMeters &Meters, bool OfRightHalf) const
{
    if (!IsThere() || (OfRightHalf && !mChannel.IsLeft()))
        return {};
    const sPlace Place = OfRightHalf ? mPlace.Right() : mPlace;
    if (Place.mKind != sPlace::WAY)
        return Meters[Place.mChannel];
    // A way's meters are indexed by its mix, not by its channel. A number from mNumberOfMixes up
    // stands for no mix and gives no meter.
    const int Mix = mContext.mConfiguration.GetMixNumberForXOver(Place.mChannel, Place.mWay);
    return Mix < mContext.mUnit.mNumberOfMixes ? std::optional(Meters[Mix]) : std::nullopt;
}
