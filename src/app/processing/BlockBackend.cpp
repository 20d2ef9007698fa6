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
    return mChannel.HasBlocks() && (mPlace.mKind != sPlace::WAY || mPlace.mWay < mChannel.Ways()) &&
           (mWhere == eEverywhere || mChannel.IsLeft());
}

void cBlockHub::Relink()
{
    TargetReplaced(IsThere() ? mContext.Path(mBlock.Intermediate(mPlace)) : std::string());
    emit Relinked();
}

void cBlockHub::Reset()
{
    if (!IsThere())
        return;
    sPlace Place = mPlace;
    Place.mWays = mChannel.Ways();
    mContext.mCommands.Send(mContext.Path(mBlock.Name(Place)), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
    if (mChannel.IsLeft())
        mContext.mCommands.Send(mContext.Path(mBlock.Name(Place.Right())), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
}

cParamHubSWORDDriver *cBlockHub::Meter(const nMetering::tMeters &Meters) const
{
    return IsThere() ? MeterAt(Meters, mPlace) : nullptr;
}

cParamHubSWORDDriver *cBlockHub::RightMeter(const nMetering::tMeters &Meters) const
{
    return IsThere() && mChannel.IsLeft() ? MeterAt(Meters, mPlace.Right()) : nullptr;
}

cParamHubSWORDDriver *cBlockHub::MeterAt(const nMetering::tMeters &Meters, sPlace Place) const
{
    if (Place.mKind != sPlace::WAY)
        return mContext.mMeters.Driver(Meters[Place.mChannel]);
    const int Mix = mContext.mConfiguration.GetMixNumberForXOver(Place.mChannel, Place.mWay);
    return Mix < mContext.mUnit.mNumberOfMixes ? mContext.mMeters.Driver(Meters[Mix]) : nullptr;
}
