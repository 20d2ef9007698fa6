/*
 * Keeps a matrix of crosspoints, senders by zones, in one flat vector whose places stay null until
 * needed. The constructor follows the switches; a change makes the crosspoint if there is none yet
 * and then tells the listeners. When a sender leaves its pair, the links of its row are refreshed,
 * and when a zone does, those of its column.
 */
#include "Sends.h"

#include "PairedChannel.h"

// The size of mCrosspoints is computed from mSenders and mContext, so both must stay declared
// before it.
cSends::cSends(cPageContext &Context, const cAssignsHub &Assigns, cParamHub &Hub, const sSendParameters &Parameters,
               const sSenders &Senders)
    : mAssigns(Assigns), mHub(Hub), mParameters(Parameters), mContext(Context), mSenders(Senders),
      mCrosspoints(NumberOfSenders() * NumberOfMixes())
{
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Zone = 0; Zone < NumberOfMixes(); ++Zone) {
            connect(&Switch(Sender, Zone), &cParamHubDriver::valueChanged, this, [this, Sender, Zone] {
                Crosspoint(Sender, Zone)->ConfirmAdditionalDrivers();
                emit Switched(Sender, Zone);
            });
        }
        // Senders that are not channels have no backend, and so no pair to leave.
        if (!Source(Sender))
            continue;
        connect(&Source(Sender)->mChannel, &cKnownChannel::LeftItsPair, this, [this, Sender] {
            for (int Zone = 0; Zone < NumberOfMixes(); ++Zone)
                Fetch(Sender, Zone);
        });
    }
    for (const cKnownChannel &Zone : Context.mChannels.mZones) {
        connect(&Zone, &cKnownChannel::LeftItsPair, this, [this, &Zone] {
            for (int Sender = 0; Sender < NumberOfSenders(); ++Sender)
                Fetch(Sender, Zone.Number());
        });
    }
}

cPairedChannel *cSends::Source(int Sender) const
{
    return mSenders.mBackends ? static_cast<cPairedChannel *>(mSenders.mBackends->get(Sender)) : nullptr;
}

bool cSends::Contains(int Sender, int Zone) const
{
    return Sender >= 0 && Sender < NumberOfSenders() && Zone >= 0 && Zone < NumberOfMixes();
}

bool cSends::IsInUse(int Sender, int Zone) const
{
    const auto Speaks = [](const cKnownChannel &Channel) { return Channel.Exists() && !Channel.IsRight(); };
    // Contains() must come first, because the zone is used as an index right after it.
    return Contains(Sender, Zone) && Speaks(mContext.mChannels.mZones[Zone]) &&
           (!Source(Sender) || Speaks(Source(Sender)->mChannel));
}

cCrosspoint *cSends::MadeCrosspoint(int Sender, int Zone) const
{
    // Row by row: with 8 zones, sender 2 and zone 3 are at 2 * 8 + 3 = 19. Without the check, zone
    // 8 of sender 2 would land on zone 0 of sender 3.
    return Contains(Sender, Zone) ? mCrosspoints[Sender * NumberOfMixes() + Zone].get() : nullptr;
}

cCrosspoint *cSends::Crosspoint(int Sender, int Zone)
{
    if (!Contains(Sender, Zone))
        return nullptr;
    // A reference, so that the new crosspoint is stored in the matrix, which owns it; callers get
    // a plain pointer.
    auto &Made = mCrosspoints[Sender * NumberOfMixes() + Zone];
    if (!Made && Source(Sender))
        Made = std::make_unique<cCrosspoint>(mContext, *this, Sender, Zone, Source(Sender));
    else if (!Made)
        Made = std::make_unique<cZoneExpanderCrossBackend>(mContext, *this, Sender, Zone, nullptr);
    return Made.get();
}

void cSends::Fetch(int Sender, int Zone)
{
    mHub.RefreshLink(mParameters.mLevel[Sender][Zone].mId);
    mHub.RefreshLink(mParameters.mMute[Sender][Zone].mId);
    mHub.RefreshLink(mParameters.mOn[Sender][Zone].mId);
}
