#pragma once

#include "Crosspoint.h"

#include "ui/lists/QQmlObjectListModel.h"

class cAssignsHub;

/// One of the unit's three matrices of sends into the zones. All its switches are followed; a crosspoint has a backend
/// from when it is assigned or asked for.
class cSends : public QObject {
    Q_OBJECT

public:
    struct sSenders {
        cStripBackend::eKind mKind;
        int mCount;
        /// Their cPairedChannels, if they are channels.
        const QQmlObjectListModelBase *mBackends = nullptr;
    };

    cSends(cPageContext &Context, const cAssignsHub &Assigns, cParamHub &Hub, const sSendParameters &Parameters,
           const sSenders &Senders);

    cStripBackend::eKind Kind() const { return mSenders.mKind; }
    int NumberOfSenders() const { return mSenders.mCount; }
    bool Contains(int Sender, int Zone) const;
    /// Both ends exist, and neither is the right half of a pair.
    bool IsInUse(int Sender, int Zone) const;
    /// Whether a crosspoint that it contains is assigned.
    cParamHubBoolDriver &Switch(int Sender, int Zone) const { return *mHub.Driver(mParameters.mOn[Sender][Zone]); }
    /// Null outside the matrix.
    cCrosspoint *Crosspoint(int Sender, int Zone);
    /// Null also while nobody has needed it.
    cCrosspoint *MadeCrosspoint(int Sender, int Zone) const;

    const cAssignsHub &mAssigns;
    cParamHub &mHub;
    const sSendParameters &mParameters;

signals:
    /// A crosspoint was assigned, and has its level and mute by now, or was taken away.
    void Switched(int Sender, int Zone);

private:
    cPairedChannel *Source(int Sender) const;
    int NumberOfMixes() const { return mContext.mChannels.mZones.Size(); }
    void Fetch(int Sender, int Zone);

    cPageContext &mContext;
    const sSenders mSenders;
    std::vector<std::unique_ptr<cCrosspoint>> mCrosspoints;
};
