/*
 * Represents the unit's I/O port for pages and, as a channel link, for the channel status. The
 * card type decides nearly everything: which of the optional objects exist, what the presence
 * properties say and how many channels count as connected. The optional objects are made anew when
 * the type changes, so the pointers to them hold only until the next change of the card ID.
 */
#pragma once

#include "CoilStatusBackend.h"
#include "MADIBackend.h"

#include "app/context/PageContext.h"
#include "model/expansion/OptionCardTypes.h"

/// The I/O port: which card is in it, what that card has to show, and which channels it brings.
class cPortBBackend : public cQObjectCppOwned, public cChannelLink {
    Q_OBJECT
    Q_PROPERTY(int optionCardID READ optionCardID NOTIFY optionCardIDChanged)
    Q_PROPERTY(QString optionCardText READ optionCardText NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool optionCardPresent READ optionCardPresent NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool madiCardPresent READ madiCardPresent NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool waves3CardPresent READ waves3CardPresent NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool danteCardPresent READ danteCardPresent NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool tetherCardPresent READ tetherCardPresent NOTIFY optionCardIDChanged)
    /// Null unless it is that card.
    Q_PROPERTY(QObject *coilStatusBackend READ coilStatusBackend NOTIFY optionCardIDChanged)
    Q_PROPERTY(QObject *madiBackend READ madiBackend NOTIFY optionCardIDChanged)
    Q_PROPERTY(bool bridgingActive READ bridgingActive WRITE setBridgingActive NOTIFY bridgingActiveChanged)
    Q_PROPERTY(QString optionCardVersion READ optionCardVersion NOTIFY optionCardVersionChanged)
    /// Patched, but not there, whichever card they were on.
    Q_PROPERTY(QString missingSockets READ missingSockets NOTIFY missingSocketsChanged)

public:
    explicit cPortBBackend(cPageContext &Context);
    // The channel status was given a pointer to this object in the constructor and must not keep
    // it any longer than the object lives.
    ~cPortBBackend() override { mContext.mChannelStatus.SetIOPort(nullptr); }

    int optionCardID() const { return mType.mId; }
    QString optionCardText() const { return QObject::tr(mType.mText); }
    // True for a card of any kind, also for one that has no presence property of its own.
    bool optionCardPresent() const { return mType.mKind != sOptionCardType::NONE; }
    bool madiCardPresent() const { return mType.mKind == sOptionCardType::MADI; }
    bool waves3CardPresent() const { return mType.mKind == sOptionCardType::WAVES; }
    bool danteCardPresent() const { return mType.mKind == sOptionCardType::DANTE; }
    bool tetherCardPresent() const { return mType.mKind == sOptionCardType::TETHER; }
    // Owned by this object and null without such a card. A page has to read it again after
    // optionCardIDChanged.
    cCoilStatusBackend *coilStatusBackend() const { return mLink.get(); }
    cMADIBackend *madiBackend() const { return mMADI.get(); }
    // False without a network card, so false doesn't tell whether the card could bridge at all.
    bool bridgingActive() const { return mBridging && mBridging->value(); }
    void setBridgingActive(bool Active);
    QString optionCardVersion() const { return mVersion ? mVersion->value() : QString(); }
    QString missingSockets() const
    {
        // Worked out anew at each reading, from the present patch and from what this port says
        // about its channels. Nothing is stored, so missingSocketsChanged has to be emitted
        // whenever either may have changed.
        return cCoilStatusBackend::MissingSockets(mContext.mChannelMapper, cCoilStatusBackend::IO_PORT, *this);
    }

    bool IsInputConnected(int Channel) const override;
    int InputType(int Channel) const override;
    bool IsOutputConnected(int Channel) const override;
    // Only a coil link can have digital outputs here; with any other card the answer is false.
    bool IsDigitalOutput(int Channel) const override { return mLink && mLink->IsDigitalOutput(Channel); }

signals:
    void optionCardIDChanged();
    void bridgingActiveChanged();
    void optionCardVersionChanged();
    void missingSocketsChanged();

private:
    void CardFound(int Id);
    void FollowNetworkCard(const sObject &Card, const sFlagParameter &Bridging);
    void FollowSocketTypes();

    cPageContext &mContext;
    // Stands for the port until the unit has reported a card.
    sOptionCardType mType = OptionCardTypeOf(0);
    cUnitMirror mDiscovery;
    /// A card tells of many sockets at once.
    cCoalescer mChannelsChanged{0, [this] { mContext.mChannelStatus.StatusChanged(); }};

    // What only some cards have.
    std::unique_ptr<cParamHub> mNetworkCard;
    // This and the version driver come from mNetworkCard and are not owned here. They are null for
    // cards that lack them, which the getters check.
    cParamHubBoolDriver *mBridging = nullptr;
    cParamHubStringDriver *mVersion = nullptr;
    std::unique_ptr<cCoilStatusBackend> mLink;
    std::unique_ptr<cMADIBackend> mMADI;
    std::unique_ptr<cUnitMirror> mSockets;
    std::array<UBYTE, nSocketTypes::TYPE.mCount> mSocketTypes = {};
};
