#pragma once

#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/UnitSettings.h"

/// An input's direct output: its trim, and on request the input's fader, mute and groups. It is silent until "Global
/// Direct Outputs" has told it what to follow.
class cDirectOutput : public cUnitSettings {
public:
    enum eSetting { eTrim };

    cDirectOutput(UBYTE Input, bool Stereo, cNonVolatileStorageManager &Storage, cFPGAInputProc &Processor);
    ~cDirectOutput() override;

    /// Both outputs of a pair follow its left input.
    void SetStereo(bool Stereo);
    /// Writes this gain to the DSP, whatever the output follows. Nothing is stored: the next change replaces it.
    void SetTrim(GAIN Trim);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void Apply(int) override { SetTrim(Gain()); }

private:
    void LinkMixer(bool Remove);
    GAIN Gain() const;

    const UBYTE mInput;
    bool mStereo;
    cFPGAInputProc &mProcessor;
    /// What the global settings and the mixer have told it.
    std::vector<SLONG> mTold;
    bool mActive = false;
};

/// "Global Direct Outputs": where all direct outputs take their signal, and what they follow.
class cDirectOutputGlobal : public cUnitSettings {
public:
    cDirectOutputGlobal(cNonVolatileStorageManager &Storage, UBYTE NumberOfInputs);
    ~cDirectOutputGlobal() override;

protected:
    void Apply(int) override { }
};
