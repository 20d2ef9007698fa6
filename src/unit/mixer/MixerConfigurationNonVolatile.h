#pragma once

#include "model/mixer/MixerConfiguration.h"
#include "unit/objects/StoredBlock.h"
#include "zunet/objects/NetObject.h"

#include <set>

/// What a changed mixer configuration does to the rest of the unit.
class cMixerConfigurationFollower {
public:
    virtual ~cMixerConfigurationFollower() = default;
    virtual void InputStereoChanged(UBYTE Pair) = 0;
    virtual void ZoneStereoChanged(UBYTE Pair) = 0;
    /// After any of the two.
    virtual void StereosChanged() = 0;
    /// The settings in force are to be kept; CurrentSettingsStored follows when they are.
    virtual void MixerConfigAboutToChange() = 0;
    /// Takes down what hangs on the zones and has the new configuration committed.
    virtual void CurrentSettingsStored(bool AtOnce) = 0;
    /// The new values are in force.
    virtual void MixerConfigChanged(bool AtOnce) = 0;
};

/// "Mixer Configuration": the unit's zones, stereo pairs and crossover ways. A change that is asked for comes into
/// force when the unit can take it without losing settings, and is informed to everybody then.
class cMixerConfigurationNonVolatile : public cNetObject, public cMixerConfigurationBase {
public:
    cMixerConfigurationNonVolatile(cNonVolatileStorageManager &Storage, UBYTE NumberOfInputs, UBYTE NumberOfMixes,
                                   cMixerConfigurationFollower &Follower);
    ~cMixerConfigurationNonVolatile() override;

    /// Puts the wanted zones and crossover ways into force.
    void CommitNewConfiguration(bool AtOnce);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

private:
    void WantZones(const cZuNetMessage &Message);
    bool WantsOtherZones() const;
    /// Makes a parameter's value the data of the next message; false for other parameters.
    bool Pack(UWORD Parameter);
    void InformOfChange(UWORD Parameter);
    void InformParameter(UWORD Parameter);

    cMixerConfigurationFollower &mFollower;
    cStoredBlock mBlock;
    cMixerConfiguration mWanted;
    bool mRequested = false;
    bool mAtOnce = false;
    /// The settings are being kept; the commit is still to come.
    bool mStoring = false;
    /// Parameters whose change everybody is about to hear of, also who subscribes meanwhile.
    std::set<UWORD> mUntold;
};
