#pragma once

#include "QueueLink.h"

#include "model/controllers/SoftControlSetting.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/SoftControls.h"

/// Sends the colour of an LED to a target parameter. By itself it keeps the colour that it is given.
class cSoftLEDControl : public cNetObject {
public:
    struct sIdentity {
        std::string mName;
        sLinkEnd mTarget;
    };

    explicit cSoftLEDControl(const sIdentity &Identity, UBYTE Colour = LED_OFF);
    ~cSoftLEDControl() override { Unregister(); }

    UBYTE GetLEDState() const { return mColour; }
    /// It shows nothing, and never will.
    virtual bool IsUnused() const { return false; }
    /// Whether it must stay through this change of the mixer, because a new one would not know what it knows.
    virtual bool Outlives(const cMixerConfigurationBase &) const { return false; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void Watch(const sLinkEnd &Value, sLinkManner Manner);
    virtual void WatchedValueChanged(const cZuNetMessage &) { }
    void Show(UBYTE Colour);

private:
    UBYTE mColour;
};

class cUnusedSoftLED : public cSoftLEDControl {
public:
    using cSoftLEDControl::cSoftLEDControl;

    bool IsUnused() const override { return true; }
};

/// Shows one value of the unit: a mute, the layer, the scene, a track's state, paging.
class cWatchingSoftLED : public cSoftLEDControl {
public:
    /// The colour for a value; none when the value does not concern the LED.
    using tRule = std::function<std::optional<UBYTE>(const cZuNetMessage &)>;

    cWatchingSoftLED(const sIdentity &Identity, const sLinkEnd &Value, tRule Rule);

private:
    void WatchedValueChanged(const cZuNetMessage &Value) override;

    const tRule mRule;
};

/// Red from the moment that a meter reaches one threshold until a while after it has fallen below another.
class cLevelSensingSoftLED : public cSoftLEDControl {
public:
    cLevelSensingSoftLED(const sIdentity &Identity, const sLevelSensingData &Sensing,
                         const cMixerConfigurationBase &Configuration);

    bool Outlives(const cMixerConfigurationBase &Configuration) const override;

private:
    bool HasMeter(const cMixerConfigurationBase &Configuration) const;
    void WatchedValueChanged(const cZuNetMessage &Meter) override;

    const sLevelSensingData mSensing;
    const bool mHasMeter;
    bool mDropped = false;
    int mHoldLeft = 0;
};
