#pragma once

#include "AutoMicMixerDriver.h"

#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitFollower.h"
#include "unit/objects/UnitObject.h"

/// "Automatic Mic Mixer": the settings of the unit's AMMs, and which input takes part in which.
class cAutoMicMixer : public cUnitObject, private cUnitFollower {
public:
    cAutoMicMixer(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                  cFPGAInputProc &InputProc, cMeteringDriverBase &Metering, sUnitFollowers &Followers);
    ~cAutoMicMixer() override { Unregister(); }

    /// The hardware's tick.
    void TickEvent() { mOutputGainsReady |= mDriver.TickEvent(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

private:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    void InputStereoChanged(UBYTE Pair) override;

    sCrossThreadMembers &LoadSettings(cNonVolatileStorageManager &Storage) const;
    /// False for settings that can't be used. Inputs of stereo pairs leave them.
    bool Validate(sCrossThreadMembers &Settings) const;
    /// None when the method is another one, or that of an input which the unit does not have.
    std::optional<int> InputOf(const auto &Parameters, UWORD Method) const;

    // Each is true when the other subscribers are to get the message; what is refused, it tells by itself.
    bool SetPlainSetting(UWORD Method, SLONG Value);
    bool SetNumberOfAMMs(int Number);
    bool SetActive(int Input, bool On);
    bool SetSolo(int Input, bool Solo);
    bool SetChair(int Input, bool Chair);
    bool SetPriorityLevel(int Input, SLONG Level);
    bool SetFaderGain(int Input, SLONG Gain);
    bool SetMixerMute(int Input, bool Mute);
    bool SetOtherMute(int Input, bool Mute);
    bool SetBestMic(int AMM, bool On);
    bool SetBypass(int AMM, bool Bypass);

    void SetSlots(const cZuNetMessage &Message);
    void Assign(int Input, int Slot);
    /// False when it was in no slot.
    bool Unassign(int Input);
    void Switch(int Input, bool On);
    void UpdateMute(int Input);

    /// Puts the parameter's present value into mSendMessage; false for one that is not told.
    bool Pack(UWORD Method);
    void Inform(const auto &Parameter);
    /// Tells everybody, the sender too, what holds.
    bool Refuse(const auto &Parameter);

    const cMixerConfigurationBase &mConfiguration;
    sCrossThreadMembers &mSettings;
    cAutoMicMixerDriver mDriver;
    bool mOutputGainsReady = true;
    bool mMixerMute[nMixer::MOST_INPUTS] = {};
    bool mOtherMute[nMixer::MOST_INPUTS] = {};
};
