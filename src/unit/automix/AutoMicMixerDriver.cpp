/*
 * Computes the gain of each input from the meters and writes it to the FPGA as a coefficient.
 * TickEvent reads the levels AMM by AMM, lets Gate or ShareGain set mSendGain by the mode, and has
 * WriteOutputGains write what is new. Mutes and faders reach the input coefficient at once,
 * without waiting for a tick. The settings are only read here, so whoever changes one that is
 * reflected in mInputs or in a coefficient must call the matching method, or Restart after
 * replacing them all.
 */
#include "AutoMicMixerDriver.h"

#include "unit/dsp/CoeffLookup.h"
#include "unit/metering/MeterLevelTodBConvertLookup.h"
#include "unit/processing/FilterBand.h"

namespace {

constexpr GAIN SHUT = GainOf(nAutoMicMixer::dB_SHUT);
/// What is not louder is silence.
constexpr GAIN SILENCE = GainOf(-64);
/// A fader below this is off.
constexpr GAIN LOWEST_FADER = -26603;

/// What another mic must have over the best one to take its place.
constexpr GAIN BEST_MIC_MARGIN = GainOf(2);
/// Above these a gate meter opens the best mic, or without that any mic.
constexpr GAIN BEST_MIC_THRESHOLD = GainOf(-72);
constexpr GAIN ADAPTIVE_THRESHOLD = GainOf(-10);
/// By the sensitivity, which counts from 1.
constexpr double CHAIR_THRESHOLDS[] = {-20, -25, -30, -34, -40, -45, -50, -60, -64, -72};
constexpr UBYTE CHAIR_HOLD_TIME = 50;
constexpr double dB_PER_DOUBLING[] = {-3, -4.5, -6};

/// A share that falls by less stays as it is.
constexpr GAIN LEAST_FALL = GainOf(6);

constexpr UWORD SC_HPF_BASE_ADDRESS = 10;
constexpr UWORD SC_LPF_BASE_ADDRESS = 19;

// The reading sits above the six lowest bits of the word. GAIN_OFF becomes SHUT, so that the
// callers can compare and add with one lowest level.
GAIN LevelOf(ULONG MeterWord)
{
    constexpr int UNUSED_BITS = 6;
    const GAIN Level = gMeterTodBLookup.GetdBFromMeter(MeterWord >> UNUSED_BITS);
    return Level == GAIN_OFF ? SHUT : Level;
}

} // namespace

cAutoMicMixerDriver::cAutoMicMixerDriver(const sCrossThreadMembers &Settings, cFPGAInputProc &InputProc,
                                         const cMeteringDriverBase::tMeterData &Meters)
    : mSettings(Settings), mInputProc(InputProc), mMeters(Meters)
{
    for (UBYTE Input = 0; Input < Settings.mNumberOfInputs; ++Input) {
        InputProc.WriteCoefficientMemory(InputProc.GetAddress(Input, INPUT_MIC_MIXER_OUTPUT), InputProc.UNITY);
        mOutputGains[Input] = Settings.IsControlled(Input) ? GAIN_OFF : 0;
    }
    Restart();
}

// Forgets the last open and the best mic and closes the gates. Mutes and fader gains stay, as they
// are no part of the settings.
void cAutoMicMixerDriver::Restart()
{
    std::ranges::fill(mAMMs, sAMM());
    for (int Input = 0; Input < mSettings.mNumberOfInputs; ++Input)
        InputSwitched(Input);
    WriteSideChainFilter();
    WriteInputGains();
}

void cAutoMicMixerDriver::InputSwitched(int Number)
{
    sInput &Input = mInputs[Number];
    const bool Controlled = mSettings.IsControlled(Number);
    Input.mGateOpen = false;
    Input.mSendGain = Controlled ? GAIN_OFF : 0;
    Input.mPrevSendGain = Controlled ? 0 : GAIN_OFF;
    // Makes the next tick write the coefficient even if the gain then equals the last one written.
    Input.mMustBeWritten = true;
}

void cAutoMicMixerDriver::BypassChanged(int AMM)
{
    for (const int Number : mSettings.InputsOf(AMM)) {
        // Set once here, because Gate and ShareGain compute no new gains for a bypassed AMM.
        if (mSettings.mBypass[AMM] && mSettings.mInputActive[Number])
            mInputs[Number].mSendGain = 0;
        mInputs[Number].mMustBeWritten = true;
    }
}

bool cAutoMicMixerDriver::SetMute(int Input, bool Mute)
{
    if (std::exchange(mInputs[Input].mMuted, Mute) == Mute)
        return false;
    // A mute acts in two places: on the output coefficient with the next tick, and on the input
    // coefficient right away.
    mInputs[Input].mMustBeWritten = true;
    WriteInputGain(Input);
    return true;
}

bool cAutoMicMixerDriver::SetFaderGain(int Input, GAIN Gain)
{
    // The comparison uses the value as it is kept, so a second GAIN_OFF counts as no change.
    const GAIN Kept = Gain == GAIN_OFF ? SHUT : Gain;
    if (std::exchange(mInputs[Input].mFaderGain, Kept) == Kept)
        return false;
    WriteInputGain(Input);
    return true;
}

void cAutoMicMixerDriver::WriteInputGains()
{
    for (int Input = 0; Input < mSettings.mNumberOfInputs; ++Input)
        WriteInputGain(Input);
}

void cAutoMicMixerDriver::WriteInputGain(int Number)
{
    const sInput &Input = mInputs[Number];
    // Mute wins over the fader, and the fader counts only in follow mode; otherwise the gain is 0
    // dB. Below LOWEST_FADER the coefficient is exactly 0.
    const GAIN Gain = Input.mMuted ? SHUT : mSettings.mFollowFaderMode ? Input.mFaderGain : 0;
    mInputProc.WriteCoefficientMemory(mInputProc.GetAddress(UBYTE(Number), INPUT_MIC_MIXER_INPUT),
                                      Gain < LOWEST_FADER ? 0 : COEFF_LOOKUP.GetCoeffS3d24(Gain));
}

void cAutoMicMixerDriver::WriteSideChainFilter()
{
    // One over the square root of two gives the Butterworth response, which has no peak at the
    // corner.
    constexpr double Q = 0.707106781187;
    constexpr double LOWEST_LOW_PASS = 40;

    const auto Write = [this](UWORD Address, const sBiquad &Section) {
        const sBiquadWords Words = CoefficientWords(Section);
        // The five words go to consecutive addresses in this order, so the high pass fills 10 to
        // 14 and the low pass 19 to 23.
        for (const ULONG Word : {Words.mB2, Words.mB1, Words.mB0, Words.mA2, Words.mA1})
            mInputProc.WriteConstantsMemoryAsULONG(Address++, Word);
    };
    Write(SC_HPF_BASE_ADDRESS, cBiquadFunctions::HPF(Q, DesignFrequency(UWORD(mSettings.mHPFFreq))));
    Write(SC_LPF_BASE_ADDRESS,
          cBiquadFunctions::LPF(Q, std::max(DesignFrequency(UWORD(mSettings.mLPFFreq)), LOWEST_LOW_PASS)));
}

bool cAutoMicMixerDriver::TickEvent()
{
    const bool AnyActive = std::ranges::any_of(mSettings.mInputActive, std::identity());
    // With no input on there is still work while a coefficient waits, for instance after the last
    // input was switched off. False means that there are no new gains to tell.
    if (!AnyActive && std::ranges::none_of(mInputs, &sInput::mMustBeWritten))
        return false;

    for (int AMM = 0; AnyActive && AMM < mSettings.mNumberOfAMMs; ++AMM) {
        const tInputs Inputs = mSettings.InputsOf(AMM);
        for (const UBYTE Input : Inputs) {
            // Read anew on each tick, which is why FindBestMic and ShareGain may change the levels
            // in place.
            mInputs[Input].mGateLevel = LevelOf(mMeters[MIC_MIXER_GATE_METERS + Input]);
            mInputs[Input].mLevel = LevelOf(mMeters[MIC_MIXER_LEVEL_METERS + Input]);
        }
        if (mSettings.mMode)
            Gate(AMM, Inputs);
        else
            ShareGain(AMM, Inputs);
    }
    WriteOutputGains();
    return true;
}

// The order counts: FindBestMic settles the best mic and the levels by which MoveGates then
// judges. Gates move during a bypass, too, so they are up to date when it ends.
void cAutoMicMixerDriver::Gate(int AMM, const tInputs &Inputs)
{
    UpdateLastOpen(AMM, Inputs);
    FindBestMic(AMM, Inputs);
    const sOpenMics Open = MoveGates(AMM, Inputs);
    if (mSettings.mBypass[AMM])
        return;

    if (const int Solo = mSettings.mSoloChannel[AMM]; Solo != mSettings.NO_SOLO) {
        for (const int Number : Inputs) {
            if (Number == Solo || (mSettings.mInputActive[Number] && !mInputs[Number].mMuted))
                mInputs[Number].mSendGain = Number == Solo ? 0 : SHUT;
        }
        return;
    }
    // With no gate open, the mic that was last open stays at 0 dB and the others keep their gains
    // of the tick before.
    if (const std::optional<int> Last = mAMMs[AMM].mLastOpen; Open.mAll == 0 && Last) {
        mInputs[*Last].mSendGain = mInputs[*Last].mMuted ? SHUT : 0;
        return;
    }

    const GAIN OfChairs = AttenuationFor(Open.mAll);
    // While a chair is open, the others get the override on top. With four open mics at -3 dB per
    // doubling and an override of -12 dB, chairs get about -6 dB and the others -18 dB.
    const GAIN OfOthers = AddGains(OfChairs, Open.mChairs > 0 ? mSettings.mChairOverrideGain : 0);
    for (const int Number : Inputs) {
        sInput &Input = mInputs[Number];
        if (Input.mMuted)
            Input.mSendGain = SHUT;
        else if (Input.mGateOpen)
            Input.mSendGain = mSettings.mChairChannel[Number] ? OfChairs : OfOthers;
        else if (mSettings.mInputActive[Number])
            Input.mSendGain = GAIN(mSettings.mGateDepth);
    }
}

/// When the input that was last open is off or has left the AMM, the lowest one that is on takes its place.
void cAutoMicMixerDriver::UpdateLastOpen(int AMM, const tInputs &Inputs)
{
    std::optional<int> &Last = mAMMs[AMM].mLastOpen;
    if (Last && mSettings.mInputActive[*Last] && Inputs.contains(UBYTE(*Last)))
        return;
    Last.reset();
    for (const int Input : Inputs) {
        // Taking the minimum makes the choice independent of the order of Inputs.
        if (mSettings.mInputActive[Input])
            Last = std::min(Input, Last.value_or(Input));
    }
}

// Keeps the best mic from changing at small differences. With the best one at -30 dB, another at
// -28.5 dB counts as -30.5 and loses, while one at -27 dB counts as -29 and takes over. When
// nobody competes above SHUT, the best mic stays.
void cAutoMicMixerDriver::FindBestMic(int AMM, const tInputs &Inputs)
{
    const int Before = mAMMs[AMM].mBestMic;
    GAIN Loudest = SHUT;
    for (const int Number : Inputs) {
        sInput &Input = mInputs[Number];
        if (Input.mLevel <= SILENCE)
            Input.mGateLevel = SHUT;
        else if (mSettings.mBestMicOn[AMM] && Number != Before)
            Input.mLevel -= BEST_MIC_MARGIN;

        const bool Competes =
            mSettings.mBestMicOn[AMM] && mSettings.mInputActive[Number] && !mSettings.mChairChannel[Number];
        if (Competes && Input.mLevel > Loudest) {
            Loudest = Input.mLevel;
            mAMMs[AMM].mBestMic = Number;
        }
    }
}

// Chairs are judged by their level, even with best mic on, and the others by their gate meter.
// Sensitivity 3 picks the third threshold, -30 dB.
bool cAutoMicMixerDriver::IsSpokenInto(int AMM, int Number) const
{
    const sInput &Input = mInputs[Number];
    const int Sensitivity = nAutoMicMixer::ChairSensitivity(UWORD(mSettings.mChairThreshold));
    if (mSettings.mChairChannel[Number])
        return Input.mLevel > GainOf(CHAIR_THRESHOLDS[Sensitivity - 1]);
    if (mSettings.mBestMicOn[AMM])
        return Number == mAMMs[AMM].mBestMic && Input.mGateLevel > BEST_MIC_THRESHOLD;
    return Input.mGateLevel > ADAPTIVE_THRESHOLD;
}

cAutoMicMixerDriver::sOpenMics cAutoMicMixerDriver::MoveGates(int AMM, const tInputs &Inputs)
{
    sOpenMics Open;
    for (const int Number : Inputs) {
        sInput &Input = mInputs[Number];
        const bool IsChair = mSettings.mChairChannel[Number];
        // Closes at once, without hold, and does not make the input the last open one.
        if (!mSettings.mInputActive[Number] || Input.mMuted) {
            Input.mGateOpen = false;
        } else if (IsSpokenInto(AMM, Number)) {
            Input.mGateOpen = true;
            // The hold counts ticks and starts again whenever the mic is spoken into. From 50, the
            // gate closes on the 50th quiet tick in a row.
            Input.mHoldCounter = IsChair ? CHAIR_HOLD_TIME : UBYTE(mSettings.mHoldTime);
        } else if (Input.mGateOpen && --Input.mHoldCounter == 0) {
            Input.mGateOpen = false;
            mAMMs[AMM].mLastOpen = Number;
            // For this one tick a gate that closes also takes one of those before it off the count.
            Open = {std::max(Open.mAll - 1, 0), std::max(Open.mChairs - IsChair, 0)};
        }
        Open.mAll += Input.mGateOpen;
        Open.mChairs += Input.mGateOpen && IsChair;
    }
    return Open;
}

GAIN cAutoMicMixerDriver::AttenuationFor(int OpenMics)
{
    if (OpenMics < 2)
        return 0;
    const SLONG Choice = mSettings.mAttenPerOpenMic;
    // The cast makes a negative choice huge, so it is unknown as well. Unknown choices use -3 dB
    // and are traced once, until the value changes.
    const bool IsKnown = std::size_t(Choice) < std::size(dB_PER_DOUBLING);
    if (!IsKnown && std::exchange(mTracedAttenuation, Choice) != Choice)
        ERR_TRACE("Unhandled mAttenPerOpenMic: %d", Choice);
    // Approximates the doublings: 8 mics give 3.01, which at -3 dB makes about -9 dB.
    const double Doublings = std::log10(OpenMics) * 10 / 3;
    return GainOf(Doublings * dB_PER_DOUBLING[IsKnown ? Choice : 0]);
}

// An input's share is its level, raised by its priority, against the summed power of those that
// are on. Two at -20 dB sum to -17 dB and get -3 dB each; one alone gets 0 dB.
void cAutoMicMixerDriver::ShareGain(int AMM, const tInputs &Inputs)
{
    constexpr double TEN_dB = GainOf(10);

    double Power = 0;
    for (const int Number : Inputs) {
        if (!mSettings.mInputActive[Number])
            continue;
        GAIN &Level = mInputs[Number].mLevel;
        const GAIN Priority = mSettings.mPriorityLevel[Number];
        Level = Level <= SHUT || Priority <= SHUT ? SHUT : AddGains(Level, Priority);
        Power += std::pow(10, Level / TEN_dB);
    }
    // The logarithm needs a power above 0; without one, nothing is subtracted.
    const int Total = Power > 0 ? int(std::log10(Power) * TEN_dB) : 0;

    for (const int Number : Inputs) {
        sInput &Input = mInputs[Number];
        Input.mShare = AddGains(Input.mLevel, -Total);
        if (mSettings.mInputActive[Number] && !Input.mMuted && !mSettings.mBypass[AMM])
            Input.mSendGain = Input.mShare;

        const GAIN Now = Input.mSendGain, Before = Input.mPrevSendGain;
        // A rise is taken at once, a fall only from 6 dB on. After -3 dB, a share of -7 dB leaves
        // the gain at -3, and one of -10 dB is taken. As the comparison is with the gain last
        // written, slow falls add up until they count.
        if ((Now < SILENCE && Before < SILENCE) || (Now < Before && Now > Before - LEAST_FALL))
            Input.mSendGain = Before;
        else if (Input.mMuted)
            Input.mSendGain = SHUT;
    }
}

void cAutoMicMixerDriver::WriteOutputGains()
{
    for (UBYTE Number = 0; Number < mSettings.mNumberOfInputs; ++Number) {
        sInput &Input = mInputs[Number];
        // When gain is shared, the share itself is told, not the gain that may be held or muted.
        mOutputGains[Number] = mSettings.mMode ? Input.mSendGain : Input.mShare;
        // The exchange stands first so that it clears the flag in any case. Behind the comparison
        // it would be skipped whenever the gain differs, and cause another write on the next tick.
        if (!std::exchange(Input.mMustBeWritten, false) && Input.mSendGain == Input.mPrevSendGain)
            continue;
        Input.mPrevSendGain = Input.mSendGain;
        const ULONG Controlled = Input.mMuted ? 0 : COEFF_LOOKUP.GetCoeffS3d24(Input.mSendGain);
        mInputProc.WriteCoefficientMemory(mInputProc.GetAddress(Number, INPUT_MIC_MIXER_OUTPUT),
                                          mSettings.IsControlled(Number) ? Controlled : mInputProc.UNITY);
    }
}
