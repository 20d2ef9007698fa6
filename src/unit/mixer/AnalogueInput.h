#pragma once

#include "MIDIReports.h"

#include "model/protocol/MicPre.h"
#include "unit/objects/UnitSettings.h"

class cAnalogueInput;

/// What drives a row of inputs: gains, pads, phantom power.
class cInputDriverBase {
public:
    virtual ~cInputDriverBase() = default;
    virtual void SetGain(UWORD Input, GAIN Gain) = 0;
    virtual void SetPad(UWORD Input, bool On) = 0;
    virtual void SetPhPwr(UWORD Input, bool On) = 0;
    /// Silences a preamp behind its converter, until it is unmuted or given a gain. Its settings stay.
    virtual void MuteInput(UWORD Input) = 0;
    virtual void UnMuteInput(UWORD Input) = 0;
    /// Null where there is none.
    virtual cAnalogueInput *GetAnalogueInput(UWORD Input) const = 0;
    virtual cUnitSettings *GetDigitalInput(UWORD /*Pair*/) { return nullptr; }

    /// From now on MIDI hears of the preamps' changes, as those of such sockets.
    void ReportTo(cMIDIReports &Reports, eAudioSourceType Sockets);
    void SendMIDI(UWORD Input, eMIDIValue Which);

private:
    cMIDIReports *mMIDI = nullptr;
    eAudioSourceType mSockets = eAudioSourceType::eNoSource;
};

/// A mic preamp: keeps its settings and pushes them to its driver.
class cAnalogueInput : public cUnitSettings {
public:
    enum eSetting { eGain, ePhantomPower, ePad };
    static const sSettingsTable TABLE;

    cAnalogueInput(const std::string &Name, cNonVolatileStorageManager &Storage, cInputDriverBase &Driver, UWORD Input);
    ~cAnalogueInput() override;

protected:
    void Apply(int Setting) override;

private:
    cInputDriverBase &mDriver;
    const UWORD mInput;
};
