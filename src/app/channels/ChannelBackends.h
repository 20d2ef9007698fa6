#pragma once

#include "AECBackend.h"
#include "AMMManagerBackend.h"
#include "AssignsHub.h"
#include "GroupBackend.h"
#include "InputChannelBackend.h"
#include "MixerConfigDraft.h"
#include "ZoneChannelBackend.h"

#include "app/processing/DelaySettingsBackend.h"
#include "app/processing/DirectOutFormBackend.h"
#include "app/processing/XOverGraphBackend.h"
#include "ui/lists/QQmlObjectListModel.h"

/// A backend for each channel of a kind, by number.
template <class tBackend>
class cChannelList : public QQmlObjectListModel<tBackend> {
public:
    cChannelList(cPageContext &Context, const cKnownChannels &Channels, QObject *&Shown)
    {
        QList<tBackend *> Backends;
        for (int Number = 0; Number < Channels.Size(); ++Number)
            Backends.append(new tBackend(Context, Number));
        if constexpr (std::is_base_of_v<cPairedChannel, tBackend>) {
            for (int Number = 0; Number + 1 < Backends.size(); Number += 2)
                Backends[Number]->SetPartner(*Backends[Number + 1]);
        }
        this->append(Backends);
        Shown = this;
    }

    /// The channels that exist; a stereo pair is its left channel.
    QList<QObject *> WithoutRightHalves() const
    {
        QList<QObject *> Backends;
        for (int Number = 0; Number < this->count(); ++Number) {
            if (tBackend *Backend = this->itemAt(Number); Backend->mChannel.Exists() && !Backend->isStereoRHS())
                Backends.append(Backend);
        }
        return Backends;
    }
};

/// The backends of inputs, zones and groups, in the order of making.
struct sChannelBackends {
    explicit sChannelBackends(cPageContext &Context);

    cPageContext &mContext;

    cChannelList<cInputChannelBackend> mInputs{mContext, mContext.mChannels.mInputs,
                                               mContext.mShown.inputChannelBackends};
    cChannelList<cZoneChannelBackend> mZones{mContext, mContext.mChannels.mZones, mContext.mShown.zoneChannelBackends};
    cChannelList<cGroupBackend> mGroups{mContext, mContext.mChannels.mGroups, mContext.mShown.groupBackends};
    cAssignsHub mAssigns{mContext, mInputs, mZones};
    cMixerConfigDraft mConfigDraft{mContext};
    cDelaySettingsBackend mDelaySettings{mContext};
    cDirectOutFormBackend mDirectOutputs{mContext};
    cAMMManagerBackend mMicMixers{mContext, mInputs};
    cAECBackend mEchoCanceller{mContext, mInputs, mAssigns.mFromReturns};
    cXOverGraphBackend mXOverGraph{mContext, [this](int Zone) { return mZones.itemAt(Zone)->crossover(); }};

private:
    /// Tell the channels that it concerns: the point has another source; the source has a point more or less.
    void PointChanged(sPatchPoint Point);
    void SourceMoved(const sAudioSource &Source);
};
