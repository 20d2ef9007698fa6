#pragma once

#include "CrossThreadMembers.h"

#include "unit/dsp/FPGAAudioProc.h"
#include "unit/metering/MeteringDriver.h"

/// Decides on every tick of the hardware, by the inputs' meters, how far each microphone is open, and turns that and
/// the settings into words for the DSP.
class cAutoMicMixerDriver {
public:
    cAutoMicMixerDriver(const sCrossThreadMembers &Settings, cFPGAInputProc &InputProc,
                        const cMeteringDriverBase::tMeterData &Meters);

    /// All settings are new: forgets who has spoken, and closes what the AMMs control.
    void Restart();
    /// The input was switched on or off: it is closed when an AMM controls it now, else it passes.
    void InputSwitched(int Input);
    void BypassChanged(int AMM);
    void WriteSideChainFilter();
    /// What the AMMs hear of each input depends on its mute and, if they follow it, its fader.
    void WriteInputGains();
    /// Both return whether that is a change.
    bool SetMute(int Input, bool Mute);
    bool SetFaderGain(int Input, GAIN Gain);
    bool IsMuted(int Input) const { return mInputs[Input].mMuted; }

    /// True when there are new output gains. It allocates nothing, and writes only the words that change.
    bool TickEvent();
    /// The output gains of the last such tick, for pages to show.
    std::span<const GAIN> GetOutputGains() const { return {mOutputGains, mSettings.mNumberOfInputs}; }

private:
    using tInputs = sCrossThreadMembers::tInputs;

    struct sInput {
        bool mMuted = false;
        GAIN mFaderGain = 0;

        // Of this tick.
        GAIN mLevel = 0;
        GAIN mGateLevel = 0;

        bool mGateOpen = false;
        /// Ticks until the gate closes; from 0 they are 256.
        UBYTE mHoldCounter = 0;
        /// The input's part of the AMM's whole level.
        GAIN mShare = GAIN_OFF;

        GAIN mSendGain = 0;
        GAIN mPrevSendGain = 0;
        /// The gain has to be written also when it is as before.
        bool mMustBeWritten = false;
    };

    struct sAMM {
        int mBestMic = 0;
        /// Stays open while nobody speaks.
        std::optional<int> mLastOpen;
    };

    struct sOpenMics {
        int mAll = 0;
        int mChairs = 0;
    };

    void Gate(int AMM, const tInputs &Inputs);
    void UpdateLastOpen(int AMM, const tInputs &Inputs);
    void FindBestMic(int AMM, const tInputs &Inputs);
    bool IsSpokenInto(int AMM, int Input) const;
    sOpenMics MoveGates(int AMM, const tInputs &Inputs);
    GAIN AttenuationFor(int OpenMics);
    void ShareGain(int AMM, const tInputs &Inputs);
    void WriteInputGain(int Input);
    void WriteOutputGains();

    const sCrossThreadMembers &mSettings;
    cFPGAInputProc &mInputProc;
    const cMeteringDriverBase::tMeterData &mMeters;
    sInput mInputs[nMixer::MOST_INPUTS];
    sAMM mAMMs[nAutoMicMixer::MOST_AMMS];
    GAIN mOutputGains[nMixer::MOST_INPUTS] = {};
    /// A setting without a meaning is traced once, not on every tick.
    SLONG mTracedAttenuation = 0;
};
