#pragma once

#include "Mixer.h"

#include "unit/objects/UnitFollower.h"
#include "unit/objects/UnitSettings.h"

/// Moves the fader of one zone with the noise in the room. It watches two meters: in the gaps of the zone's programme
/// the ambient level says where the gain belongs.
class cAmbientNoiseCompensator : public cUnitSettings, public cUnitFollower {
public:
    enum eSetting { ePointType, ePointIndex, eReference, eThreshold, eGapTime, eMinimum, eMaximum, eStep, eEnable };

    cAmbientNoiseCompensator(UBYTE Zone, cNonVolatileStorageManager &Storage,
                             const cMixerConfigurationBase &Configuration, cMixer &Mixer, sUnitFollowers &Followers);
    ~cAmbientNoiseCompensator() override;

    /// Whether it is on, and has a zone of its own.
    bool IsActive() const { return mActive; }
    /// Switches off when the ambient meter's channel has gone, and rests while its zone is none of its own.
    void NewMixerConfiguration(const cMixerConfigurationBase &) override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void Apply(int Setting) override;
    SLONG FromParameter(int Setting, SLONG Value) const override;
    SLONG ToParameter(int Setting, SLONG Value) const override;
    std::optional<SLONG> Accept(int Setting, SLONG Value) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    bool IsPointValid() const;
    void ValidatePoint();
    /// Holds the links to the meters while it is on and its zone exists, and none otherwise.
    void UpdateLinks();
    /// In the right half of a pair it takes the settings of the left one, and keeps them when the pair ends.
    void FollowLeft();
    void LinkMeter(UWORD Meter, UWORD Parameter, bool Remove);

    void NewProgrammeLevel(GAIN Level);
    void SetSampling(bool Sampling);
    GAIN WithinLimits(int Gain) const;
    void KeepWithinLimits();
    /// Hands and recalls move the fader, too, so it has no gain of its own.
    GAIN PresentGain() const;
    void SetGain(GAIN Gain);

    const UBYTE mZone;
    const cMixerConfigurationBase &mConfiguration;
    cMixer &mMixer;
    bool mActive = false;
    bool mFollowsLeft = false;
    /// The parameter of the metering repeater that is linked; 0 for none.
    UWORD mAmbientMeter = 0;
    GAIN mAmbientLevel = GAIN_OFF;
    bool mSampling = false;
    int mGapCountdown = 0;
};
