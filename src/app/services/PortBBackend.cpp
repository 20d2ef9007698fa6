/*
 * Finds out which card is in the I/O port and builds what that card needs. A new card ID from the
 * unit makes CardFound() drop the former card's objects, create those for the new kind and signal
 * the change. Changes of sockets or coil state are gathered in one coalescer, which tells the
 * channel status, and its signal in turn leads to a new look at the missing sockets.
 */
#include "PortBBackend.h"

cPortBBackend::cPortBBackend(cPageContext &Context)
    : mContext(Context),
      mDiscovery("SM PORTB BACKEND", Context.Path(nOptionCard::OBJECT.mName), nOptionCard::OBJECT.mParameters)
{
    mDiscovery.Follow(
        nOptionCard::ID, [this](UBYTE Id) { CardFound(Id); }, cUnitMirror::eFromUnit);
    connect(&Context.mChannelMapper, &cChannelMapperManager::combinedChanged, this,
            &cPortBBackend::missingSocketsChanged);
    connect(&Context.mChannelStatus, &cChannelStatusBackend::combinedStatusChanged, this,
            &cPortBBackend::missingSocketsChanged);
    Context.mChannelStatus.SetIOPort(this);
    Context.mShown.portBBackend = this;
}

void cPortBBackend::CardFound(int Id)
{
    // The same card reported again must not tear down and rebuild its connections.
    if (Id == mType.mId)
        return;
    mType = OptionCardTypeOf(Id);
    // Both pointers were obtained from the network card's hub, so they are cleared before the hub
    // goes.
    mBridging = nullptr;
    mVersion = nullptr;
    mNetworkCard.reset();
    mLink.reset();
    mMADI.reset();
    mSockets.reset();
    // The former card's types must not show for the new one. Zero is also what the next reports
    // are compared with.
    mSocketTypes = {};

    if (waves3CardPresent()) {
        FollowNetworkCard(nWaves::OBJECT, nWaves::BRIDGING);
    } else if (danteCardPresent()) {
        FollowNetworkCard(nDante::OBJECT, nDante::BRIDGING);
        mVersion = mNetworkCard->Driver(nDante::VERSION);
        connect(mVersion, &cParamHubStringDriver::valueChanged, this, &cPortBBackend::optionCardVersionChanged);
    } else if (tetherCardPresent()) {
        mLink = std::make_unique<cCoilStatusBackend>("SM COIL BACKEND PORTB", mContext, cCoilStatusBackend::IO_PORT);
        connect(mLink.get(), &cCoilStatusBackend::statusChanged, this, [this] { mChannelsChanged.Schedule(); });
    } else if (madiCardPresent()) {
        mMADI = std::make_unique<cMADIBackend>(mContext.Path(nMADI::OBJECT.mName));
    }
    if (optionCardPresent())
        FollowSocketTypes();

    // Signalled only now that the new objects are in place, since listeners read the properties at
    // once.
    emit optionCardIDChanged();
    emit bridgingActiveChanged();
    emit optionCardVersionChanged();
    mChannelsChanged.Schedule();
}

void cPortBBackend::FollowNetworkCard(const sObject &Card, const sFlagParameter &Bridging)
{
    mNetworkCard = std::make_unique<cParamHub>("SM PortB Card", mContext.Path(Card.mName), Card.mParameters);
    mBridging = mNetworkCard->Driver(Bridging);
    connect(mBridging, &cParamHubBoolDriver::valueChanged, this, &cPortBBackend::bridgingActiveChanged);
}

void cPortBBackend::FollowSocketTypes()
{
    mSockets = std::make_unique<cUnitMirror>("SM PortB Socket Type", mContext.Path(nSocketTypes::OBJECT.mName),
                                             nSocketTypes::OBJECT.mParameters);
    for (int Channel = 0; Channel < nSocketTypes::TYPE.mCount; ++Channel) {
        // Channel is captured by value, as each handler needs its own number after the loop has
        // ended. A type that is reported unchanged schedules nothing.
        const auto Receive = [this, Channel](UBYTE Type) {
            if (std::exchange(mSocketTypes[std::size_t(Channel)], Type) != Type)
                mChannelsChanged.Schedule();
        };
        mSockets->Follow(nSocketTypes::TYPE[Channel], Receive, cUnitMirror::eFromUnit);
    }
}

void cPortBBackend::setBridgingActive(bool Active)
{
    // Without a network card there is nothing to set. Listeners hear of a change through the
    // driver's signal, not from here.
    if (mBridging)
        mBridging->setValue(Active);
}

bool cPortBBackend::IsInputConnected(int Channel) const
{
    // A coil link knows its channels one by one. With other cards the channel count decides: of 32
    // channels, 0 to 31 are connected and 32 is not.
    return mLink ? mLink->IsInputConnected(Channel) : Channel < mType.mChannels;
}

int cPortBBackend::InputType(int Channel) const
{
    // Channels beyond those that have a socket type get 0, the same as one whose type isn't known
    // yet.
    return Channel < nSocketTypes::TYPE.mCount ? mSocketTypes[std::size_t(Channel)] : 0;
}

bool cPortBBackend::IsOutputConnected(int Channel) const
{
    return mLink ? mLink->IsOutputConnected(Channel) : Channel < mType.mChannels;
}
