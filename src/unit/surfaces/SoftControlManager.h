#pragma once

#include "SoftControlBank.h"

#include "unit/objects/UnitFollower.h"
#include "unit/objects/UnitObject.h"

/// A unit object that is one bank of keys and LEDs, which scenes hold and which follows the mixer's configuration.
/// Whoever derives calls Start at the end of its constructor.
class cSoftControlManager : public cUnitObject, public cUnitFollower {
public:
    /// What a surface is made in.
    struct sUnit {
        cNonVolatileStorageManager &mStorage;
        const cMixerConfigurationBase &mConfiguration;
        sUnitFollowers &mFollowers;

        const bool &Recalled(sOtherSceneSafeRecallFilter::eEntry Entry) const
        {
            return mFollowers.mRecall.mFilter.mOther[Entry];
        }
    };

    struct sSentinels {
        UWORD mBegin;
        UWORD mEnd;
    };

    ~cSoftControlManager() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void NewMixerConfiguration(const cMixerConfigurationBase &) override { mBank.CreateControls(); }

protected:
    cSoftControlManager(const sObject &Object, const sUnit &Unit, sSentinels Sentinels,
                        cSoftControlBank::sOptions Options, bool Scan = false);

    /// StoreDefaults is called when stored memory held nothing.
    void Start(const std::function<void()> &StoreDefaults = {});

    void GetStatus(cFieldWriter &Status) const override { mBank.GetStatus(Status); }
    void SetStatus(const cZuNetMessage &Status, bool Recall) override { mBank.SetStatus(Status, Recall); }

    /// Open until Start: whoever derives may take more from it.
    cStoredBlock mBlock;
    cSoftControlBank mBank;
};
